import type { ReportRouteArgs } from './report_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/report': (args: ReportRouteArgs) => void
  }
}
