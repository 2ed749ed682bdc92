export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/settings': () => void
    '/settings/account-security': () => void
    '/settings/notification-settings': () => void
    '/settings/blacklist': () => void
    '/settings/about-us': () => void
    '/settings/customer-service': () => void
    '/settings/youth-mode': () => void
    '/settings/real-name-auth': () => void
  }
}
