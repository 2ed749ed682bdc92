import type { DynamicDetailRouteArgs, DynamicDetailRouteResult } from './dynamic_detail_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/dynamics/plaza': () => void
    '/dynamics/publish': () => void
    '/dynamics/detail': (args: DynamicDetailRouteArgs) => DynamicDetailRouteResult
  }
}
