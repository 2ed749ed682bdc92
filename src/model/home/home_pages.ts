export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    /** With a tab, that one shows first. */
    '/home': (args?: { readonly initialTab: number }) => void
    /** The home's tabs, but for the first. */
    '/home/orders': () => void
    '/home/rooms': () => void
    '/home/mine': () => void
    '/home/all-skills': () => void
    '/home/leaderboard': () => void
  }
}
