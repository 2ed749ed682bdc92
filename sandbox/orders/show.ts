import { Accounts } from '../accounts/accounts'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import { findSkill } from '../skills/catalogue'
import {
  type Order,
  type OrderReview,
  placedAt,
  refundableUnits,
  refundedUnits,
  type StepCode,
  totalUnits,
} from './order'
import { Orders } from './orders'
import { actions, actionsOf, deadlineOf, stageOf, wordsFor } from './stages'

/** An order as the lists of one of its two people show it. */
export function showOrder(sandbox: Sandbox, order: Order, viewerId: string) {
  const accounts = sandbox.service(Accounts)
  const [buyer, companion] = [accounts.find(order.buyerId), accounts.find(order.companionId)]
  const skill = findSkill(order.skillId)
  const expireAt = deadlineOf(order, sandbox.service(Orders).deadlines)
  return {
    id: order.id,
    serviceOrderId: order.id,
    orderNo: order.orderNo,
    sourceType: order.invite ? 'INVITE' : 'DIRECT',
    sourceInviteOrderId: order.invite?.id,
    inviteLevelOneId: order.invite?.levelOneId,
    inviteLevelTwoId: order.invite?.levelTwoId,
    orderStatus: order.status,
    payStatus: stageOf(order).phase === 'paidBack' ? 'REFUNDED' : 'PAID',
    displayStatus: wordsFor(order, viewerId),
    buyerUserId: order.buyerId,
    buyerNickname: buyer?.nickname,
    buyerAvatarUrl: buyer?.avatar,
    companionUserId: order.companionId,
    companionNickname: companion?.nickname,
    companionAvatarUrl: companion?.avatar,
    skillId: order.skillId,
    skillName: skill?.name,
    skillIconUrl: skill?.iconUrl,
    companionSkillId: order.companionSkillId,
    serviceItemId: order.serviceItemId,
    serviceItemName: order.serviceItemName,
    priceDisplayText: `${order.unitPrice}钻/${order.unitName}`,
    quantity: order.quantity,
    totalServiceQuantity: totalUnits(order),
    refundedQuantity: refundedUnits(order),
    remainingRefundQuantity: refundableUnits(order, viewerId),
    payableAmountDiamond: order.payable,
    remark: order.remark,
    createTime: localTime(placedAt(order)),
    expireAt: expireAt === undefined ? '' : localTime(expireAt),
    actions: showActions(order, viewerId),
  }
}

/** All there is to know of an order, for one of its two people. */
export function showDetail(sandbox: Sandbox, order: Order, viewerId: string): object {
  const { orderStatus, displayStatus, actions, ...row } = showOrder(sandbox, order, viewerId)
  return {
    order: { ...row, orderStatus, displayStatus, actions },
    orderStatus,
    displayStatus,
    actions,
    timeline: timelineOf(order),
    refund: showRefund(order, sandbox.service(Orders).deadlines.refund),
    buyerReview: order.buyerReview && {
      ...showReview(order.buyerReview, order.buyerId, order.companionId),
      canEditOnce: actionsOf(order, viewerId).includes('editBuyerReview'),
    },
    companionReview:
      order.companionReview && showReview(order.companionReview, order.companionId, order.buyerId),
  }
}

/** "accept" becomes "canAccept". */
function showActions(order: Order, viewerId: string): Readonly<Record<string, boolean>> {
  const allowed = actionsOf(order, viewerId)
  return Object.fromEntries(
    actions.map((action) => [`can${action[0]?.toUpperCase()}${action.slice(1)}`, allowed.includes(action)]),
  )
}

const titles: Readonly<Record<StepCode, string>> = {
  PUBLISHED: '发布约单',
  CHOSEN: '选中陪玩师',
  PLACED: '下单成功',
  ACCEPTED: '陪玩师已接单',
  REFUSED: '陪玩师未接单',
  CANCELED: '订单已取消',
  EXPIRED: '超时未接单',
  COMPLETE_REQUESTED: '陪玩师发起完成',
  COMPLETED: '订单已完成',
  BUYER_REVIEWED: '买家已评价',
  COMPANION_REVIEWED: '陪玩师已评价',
  REFUND_REQUESTED: '申请退款',
  REFUND_REJECTED: '陪玩师拒绝退款',
  REFUND_SUPPORT: '申请客服介入',
  REFUND_CLOSED: '客服维持原决定',
  REFUNDED: '退款成功',
}

/** What has happened, what is awaited now, and what comes after it. */
function timelineOf(order: Order): readonly object[] {
  const done = order.steps.map(({ code, at, detail }, place) => ({
    code: `${code}_${place}`,
    title: titles[code],
    description: detail,
    time: localTime(at),
    state: 'DONE',
  }))
  const [current, ...later] = stageOf(order).coming.map((title, place) => ({
    code: `NEXT_${place}`,
    title,
    description: '',
    time: '',
    state: place === 0 ? 'CURRENT' : 'PENDING',
  }))
  return [...done, ...(current ? [current] : []), ...later]
}

function showRefund(order: Order, deadline: number): object {
  const refund = order.refunds.at(-1)
  if (!refund) return { refundStatus: 'NONE', processStatus: 'NONE' }
  const isWhole = order.status === 'REFUNDED'
  return {
    refundStatus: isWhole ? 'FULL' : refundedUnits(order) > 0 ? 'PARTIAL' : 'NONE',
    processStatus: refund.status,
    refundId: refund.id,
    quantity: refund.units,
    amountDiamond: refund.amount,
    reason: refund.reason,
    description: refund.description,
    evidenceUrls: refund.evidenceUrls,
    rejectReason: refund.rejection?.reason,
    rejectDescription: refund.rejection?.description,
    rejectEvidenceUrls: refund.rejection?.evidenceUrls,
    applyUserId: refund.applicantId,
    applyTime: localTime(refund.appliedAt),
    timeoutAt: localTime(refund.appliedAt + deadline),
    supportRequested: refund.supportRequested,
  }
}

const showReview = (
  { rating, liked, content, tags, at }: OrderReview,
  reviewerUserId: string,
  reviewedUserId: string,
) => ({ rating, liked, content, tags, reviewerUserId, reviewedUserId, createTime: localTime(at) })
