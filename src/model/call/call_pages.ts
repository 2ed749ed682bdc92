/*
 * Adds the call page and its required arguments to `NamedPages`.
 */
import type { CallRouteArgs } from './call_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/call/session': (args: CallRouteArgs) => void
  }
}
