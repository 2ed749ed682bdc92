import { from, int, jsonRecord, member, records, text, truthBy } from '../../lib_base/util/json_record'
import { plainTruth, readOptionalInt } from '../../lib_base/util/record_reader'

export const UnifiedOrderStatus = {
  published: 'PUBLISHED',
  waitAccept: 'WAIT_ACCEPT',
  selected: 'SELECTED',
  serving: 'SERVING',
  completed: 'COMPLETED',
  canceled: 'CANCELED',
  expired: 'EXPIRED',
  refunded: 'REFUNDED',
  unknown: 'UNKNOWN',
} as const
export type UnifiedOrderStatus = keyof typeof UnifiedOrderStatus

interface OrderStatusMeaning {
  /** For an order without a status in the server's own words. */
  readonly text: string
  /** Whether more will be done for it. Of a status that the app doesn't know nobody can say. */
  readonly phase: 'ongoing' | 'over' | 'unknown'
  /** Its card leads to a page about it. */
  readonly hasPage: boolean
  /** Its card offers to cancel it, where the back end allows that. */
  readonly isCancellable: boolean
}

/** What each status means: whatever depends on an order's status is read from here. */
export const orderStatuses: Readonly<Record<UnifiedOrderStatus, OrderStatusMeaning>> = {
  published: { text: '待抢单', phase: 'ongoing', hasPage: false, isCancellable: true },
  waitAccept: { text: '待接单', phase: 'ongoing', hasPage: true, isCancellable: true },
  selected: { text: '已选人', phase: 'ongoing', hasPage: false, isCancellable: false },
  serving: { text: '服务中', phase: 'ongoing', hasPage: true, isCancellable: false },
  completed: { text: '已完成', phase: 'over', hasPage: true, isCancellable: false },
  canceled: { text: '已取消', phase: 'over', hasPage: true, isCancellable: false },
  expired: { text: '已失效', phase: 'over', hasPage: true, isCancellable: false },
  refunded: { text: '已退款', phase: 'over', hasPage: true, isCancellable: false },
  unknown: { text: '未知状态', phase: 'unknown', hasPage: false, isCancellable: false },
}

export const isOngoing = (status: UnifiedOrderStatus): boolean => orderStatuses[status].phase === 'ongoing'

/** Nothing more will be done for it. */
export const isOver = (status: UnifiedOrderStatus): boolean => orderStatuses[status].phase === 'over'

/** Ordered from a companion, or come of an invite order that companions answered. */
export const OrderSourceType = { direct: 'DIRECT', invite: 'INVITE', unknown: 'UNKNOWN' } as const
export type OrderSourceType = keyof typeof OrderSourceType

const may = (...keys: readonly string[]) => truthBy(plainTruth, ...keys)

/** What the back end lets the signed-in user do with an order. */
export class OrderActionAvailability extends jsonRecord({
  canAccept: may(),
  canCancel: may(),
  canRequestComplete: may(),
  canConfirmComplete: may(),
  canRequestRefund: may(),
  canApproveRefund: may(),
  canRejectRefund: may(),
  canWriteReview: from((json) =>
    ['canWriteReview', 'canWriteBuyerReview', 'canWriteCompanionReview'].some((key) =>
      may(key).read(json, key),
    ),
  ),
  canWriteBuyerReview: may(),
  canWriteCompanionReview: may(),
  canViewReview: may(),
  canRequestSupport: may(),
}) {}

/** A service order as the lists show it. Amounts are diamonds, times those of the server. */
export class OrderListItemResp extends jsonRecord({
  id: text('id', 'serviceOrderId', 'orderId'),
  orderNo: text(),
  sourceType: member(OrderSourceType, 'unknown'),
  orderStatus: member(UnifiedOrderStatus, 'unknown'),
  payStatus: text(),
  buyerUserId: text(),
  buyerNickname: text().optional,
  buyerAvatarUrl: text(),
  companionUserId: text().optional,
  companionNickname: text().optional,
  companionAvatarUrl: text(),
  skillId: text(),
  skillIconUrl: text(),
  companionSkillId: text(),
  serviceItemId: text(),
  serviceOrderId: text('serviceOrderId', 'id'),
  sourceInviteOrderId: text('sourceInviteOrderId', 'inviteOrderId', 'inviteOrderRecordId'),
  inviteLevelOneId: text(),
  inviteLevelTwoId: text(),
  skillName: text(),
  serviceItemName: text(),
  priceDisplayText: text(),
  /** A status in the server's own words; mostly blank. */
  displayStatus: text(),
  quantity: int().or(1),
  refundedQuantity: int(),
  remainingRefundQuantity: from((json) => {
    const [quantity, refunded] = [readOptionalInt(json.quantity) ?? 1, readOptionalInt(json.refundedQuantity)]
    return readOptionalInt(json.remainingRefundQuantity) ?? Math.max(0, quantity - (refunded ?? 0))
  }),
  /** Those that can be given back: a refund is reckoned by them. */
  totalServiceQuantity: from(
    (json) => readOptionalInt(json.totalServiceQuantity) ?? readOptionalInt(json.quantity) ?? 1,
  ),
  payableAmountDiamond: int(),
  remark: text(),
  createTime: text(),
  expireAt: text(),
  actions: from(({ actions }) => OrderActionAvailability.fromJson(actions)),
}) {}

export class OrderListResp extends jsonRecord({
  items: records(OrderListItemResp, 'items', 'list'),
  page: int().or(1),
  pageSize: int('size', 'pageSize').or(20),
  total: int(),
}) {}
