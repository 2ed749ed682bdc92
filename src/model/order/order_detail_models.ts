import {
  child,
  from,
  int,
  jsonRecord,
  member,
  records,
  text,
  texts,
  truthBy,
} from '../../lib_base/util/json_record'
import { plainTruth } from '../../lib_base/util/record_reader'
import { OrderActionAvailability, OrderListItemResp, UnifiedOrderStatus } from './order_list_models'
import { OrderReviewInfoResp } from './order_review_models'

/** How much of the order was refunded. */
export const OrderRefundStatus = {
  none: 'NONE',
  partial: 'PARTIAL',
  full: 'FULL',
  unknown: 'UNKNOWN',
} as const
export type OrderRefundStatus = keyof typeof OrderRefundStatus

/** Where an application for a refund stands. */
export const OrderRefundProcessStatus = {
  none: 'NONE',
  pending: 'PENDING',
  approved: 'APPROVED',
  rejected: 'REJECTED',
  closed: 'CLOSED',
  unknown: 'UNKNOWN',
} as const
export type OrderRefundProcessStatus = keyof typeof OrderRefundProcessStatus

export class OrderRefundInfoResp extends jsonRecord({
  refundStatus: member(OrderRefundStatus, 'unknown'),
  processStatus: member(OrderRefundProcessStatus, 'unknown'),
  refundId: text(),
  quantity: int(),
  amountDiamond: int(),
  reason: text(),
  description: text(),
  evidenceUrls: texts(),
  rejectReason: text(),
  rejectDescription: text(),
  rejectEvidenceUrls: texts(),
  applyUserId: text(),
  applyTime: text(),
  /** When an unanswered refund takes effect. */
  timeoutAt: text(),
  /** Customer service has been asked to step in. */
  supportRequested: truthBy(plainTruth),
}) {
  /** What stands in where no order is loaded. */
  static readonly empty = OrderRefundInfoResp.fromJson({ refundStatus: 'NONE', processStatus: 'NONE' })
}

export const OrderTimelineNodeState = {
  done: 'DONE',
  current: 'CURRENT',
  pending: 'PENDING',
  unknown: 'UNKNOWN',
} as const
export type OrderTimelineNodeState = keyof typeof OrderTimelineNodeState

export class OrderTimelineNodeResp extends jsonRecord({
  code: text(),
  title: text(),
  description: text(),
  time: text(),
  state: member(OrderTimelineNodeState, 'unknown'),
}) {}

/** A whole service order: what the detail request answers, and everything that changes an order. */
export class OrderDetailResp extends jsonRecord({
  order: from(({ order }) => OrderListItemResp.fromJson(order)),
  actions: from(({ actions }) => OrderActionAvailability.fromJson(actions)),
  orderStatus: member(UnifiedOrderStatus, 'unknown'),
  displayStatus: text(),
  timeline: records(OrderTimelineNodeResp),
  refund: from(({ refund }) => OrderRefundInfoResp.fromJson(refund)),
  buyerReview: child(OrderReviewInfoResp).optional,
  companionReview: child(OrderReviewInfoResp).optional,
}) {
  /** The buyer may change a review once. */
  canEditBuyerReview(userId: string): boolean {
    const isBuyer = userId.trim() !== '' && userId.trim() === this.order.buyerUserId
    return isBuyer && this.buyerReview?.canEditOnce === true
  }
}
