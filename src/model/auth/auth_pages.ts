export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/auth': () => void
    '/auth/mobile-login': () => void
    '/auth/profile-setup': () => void
    /** True when something was saved. */
    '/auth/profile-edit': () => boolean
  }
}
