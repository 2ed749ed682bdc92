import type { OrderPrimaryTab, OrderStatusFilter } from './order_center_route_args'
import type { OrderSourceType } from './order_list_models'

/** What a button on an order's card does. */
export type OrderCardActionType =
  | 'cancelOrder'
  | 'requestRefund'
  | 'approveRefund'
  | 'refundDetail'
  | 'acceptOrder'
  | 'requestComplete'
  | 'confirmComplete'
  | 'writeReview'
  | 'viewReview'
  | 'orderAgain'

export interface OrderActionViewData {
  readonly type: OrderCardActionType
  readonly label: string
  /** The action of this button is under way. */
  readonly isLoading: boolean
  /** Another action of the same card is under way. */
  readonly isDisabled: boolean
}

/** All that a card of the order center shows. */
export interface OrderCardViewData {
  readonly orderId: string
  readonly serviceOrderId: string
  readonly canOpenDetail: boolean
  readonly primaryTab: OrderPrimaryTab
  readonly statusFilter: OrderStatusFilter
  readonly sourceType: OrderSourceType
  readonly createTimeText: string
  readonly coverUrl: string
  readonly skillIconUrl: string
  readonly nickname: string
  readonly sourceLabel: string
  readonly skillId: string
  readonly skillSummary: string
  readonly priceText: string
  readonly statusText: string
  readonly actions: readonly OrderActionViewData[]
  /** One of the card's actions is under way: until that ends, the card takes no taps. */
  readonly actionInFlight: boolean
  readonly detailEntryLocked: boolean
}
