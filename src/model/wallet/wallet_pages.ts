/*
 * Adds the wallet's paths to NamedPages by declaration merging, giving each its argument and
 * result types. It has no effect at run time, so a path also needs an entry that loads its page.
 */
import type { IncomeRecordRouteArgs } from './income_record_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/wallet/diamond': () => void
    '/wallet/diamond/records': () => void
    '/wallet/income': () => void
    '/wallet/income/records': (args?: IncomeRecordRouteArgs) => void
    /** Gives true when something was withdrawn. */
    '/wallet/withdraw': () => boolean
    '/wallet/withdraw/records': () => void
  }
}
