/**
 * Adds two coupon pages without parameters to `NamedPages`; the empty export makes the declaration
 * an augmentation.
 */
export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/coupon': () => void
    '/coupon/history': () => void
  }
}
