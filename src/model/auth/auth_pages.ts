export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/auth': () => void
    '/auth/mobile-login': () => void
    '/auth/profile-setup': () => void
    '/auth/profile-edit': () => void
  }
}
