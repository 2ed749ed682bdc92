/*
 * Turns the untyped arguments of the income records route into a filter, with 'all' as the
 * fallback. In the app a filter is the key, such as 'income', and not the upper-case word it maps
 * to.
 */
import { asMap, readMember } from '../../lib_base/util/record_reader'

export const IncomeRecordFilter = { all: 'ALL', income: 'INCOME', withdraw: 'WITHDRAW' } as const
export type IncomeRecordFilter = keyof typeof IncomeRecordFilter

/** What "/wallet/income/records" shows first. */
export interface IncomeRecordRouteArgs {
  readonly initialFilter: IncomeRecordFilter
}

export const IncomeRecordRouteArgs = {
  tryParse: (args: unknown): IncomeRecordRouteArgs => ({
    initialFilter: readMember(asMap(args).initialFilter, IncomeRecordFilter, 'all', { byName: true }),
  }),
}
