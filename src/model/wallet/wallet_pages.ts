import type { IncomeRecordRouteArgs } from './income_record_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/wallet/diamond': () => void
    '/wallet/diamond/records': () => void
    '/wallet/income': () => void
    '/wallet/income/records': (args?: IncomeRecordRouteArgs) => void
    '/wallet/withdraw': () => void
    '/wallet/withdraw/records': () => void
  }
}
