import type { DynamicDetailRouteArgs, DynamicDetailRouteResult } from './dynamic_detail_route_args'
import type { DynamicPublishResp } from './dynamic_publish'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/dynamics/plaza': () => void
    /** Gives what the back end says of the post. */
    '/dynamics/publish': () => DynamicPublishResp
    '/dynamics/detail': (args: DynamicDetailRouteArgs) => DynamicDetailRouteResult
  }
}
