import type { LeaderboardRouteArgs } from './leaderboard_models'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    /** With a tab, that one shows first. */
    '/home': (args?: { readonly initialTab: number }) => void
    /** The home's tabs, but for the first. */
    '/home/orders': () => void
    '/home/rooms': () => void
    '/home/mine': () => void
    '/home/all-skills': () => void
    /** Shows the boards of the whole app, unless the arguments name others. */
    '/home/leaderboard': (args?: Partial<LeaderboardRouteArgs>) => void
  }
}
