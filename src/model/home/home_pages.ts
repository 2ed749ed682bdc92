export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    /** With a tab, that one shows first. */
    '/home': (args?: { readonly initialTab: number }) => void
    '/home/all-skills': () => void
    '/home/leaderboard': () => void
  }
}
