import type { ReportRouteArgs } from './report_route_args'
import type { ReportSubmitResp } from './report_submit'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    /** Gives what the back end answers, once it has been sent. */
    '/report': (args: ReportRouteArgs) => ReportSubmitResp
  }
}
