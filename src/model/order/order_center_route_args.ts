/*
 * Turns whatever the order center was opened with into a tab and a filter. The constants pair the
 * app's names with the upper-case words, and the types of the same name are the app's names.
 */
import { asMap, readMember } from '../../lib_base/util/record_reader'

/** The orders that the user serves, and those that the user has placed. */
export const OrderPrimaryTab = { companion: 'COMPANION', mine: 'MINE' } as const
export type OrderPrimaryTab = keyof typeof OrderPrimaryTab

export const OrderStatusFilter = { all: 'ALL', ongoing: 'ONGOING', completed: 'COMPLETED' } as const
export type OrderStatusFilter = keyof typeof OrderStatusFilter

/** What "/orders/center" shows first. */
export interface OrderCenterRouteArgs {
  readonly initialTab?: OrderPrimaryTab
  readonly initialFilter?: OrderStatusFilter
}

export const OrderCenterRouteArgs = {
  // Callers may leave out either field, but the result has both: 'mine' and 'all' stand in for
  // what is missing or unknown.
  tryParse(args: unknown): Required<OrderCenterRouteArgs> {
    const map = asMap(args)
    return {
      initialTab: readMember(map.initialTab, OrderPrimaryTab, 'mine', { byName: true }),
      initialFilter: readMember(map.initialFilter, OrderStatusFilter, 'all', { byName: true }),
    }
  },
}
