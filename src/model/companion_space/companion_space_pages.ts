/*
 * Registers "/companion/space" with its arguments in NamedPages, by declaration merging.
 */
import type { CompanionSpaceRouteArgs } from './companion_space_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/companion/space': (args: CompanionSpaceRouteArgs) => void
  }
}
