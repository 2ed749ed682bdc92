/**
 * Adds the member level page, opened without arguments, to NamedPages; the empty export makes this
 * a module, so the declaration extends the existing interface.
 */
export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/member/level': () => void
  }
}
