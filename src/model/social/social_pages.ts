import type { FollowRelationRouteArgs } from './follow_relation_route_args'
import type { VisitRecordRouteArgs } from './visit_record_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/social/follows': (args?: FollowRelationRouteArgs) => void
    '/social/visit-records': (args?: VisitRecordRouteArgs) => void
  }
}
