import type { SearchRouteArgs } from './search_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/search': (args?: SearchRouteArgs) => void
  }
}
