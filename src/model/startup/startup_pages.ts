export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/': () => void
  }
}
