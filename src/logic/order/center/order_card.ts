import { firstText } from '../../../lib_base/util/record_reader'
import type {
  OrderActionViewData,
  OrderCardActionType,
  OrderCardViewData,
} from '../../../model/order/order_card_view_data'
import type { OrderPrimaryTab } from '../../../model/order/order_center_route_args'
import {
  isOver,
  type OrderActionAvailability,
  type OrderListItemResp,
  type OrderSourceType,
  orderStatuses,
} from '../../../model/order/order_list_models'
import type { OrderQuery } from './order_query'

/** What a list shows of an order, while one of its actions may be under way. */
export function cardOf(
  order: OrderListItemResp,
  { tab, filter }: Pick<OrderQuery, 'tab' | 'filter'>,
  running?: OrderCardActionType,
): OrderCardViewData {
  const isBusy = running !== undefined
  return {
    orderId: order.id,
    serviceOrderId: firstText(order.serviceOrderId, order.id),
    canOpenDetail: canOpenDetail(order),
    primaryTab: tab,
    statusFilter: filter,
    sourceType: order.sourceType,
    createTimeText: timeText(order.createTime),
    coverUrl: tab === 'companion' ? order.buyerAvatarUrl : order.companionAvatarUrl,
    skillIconUrl: order.skillIconUrl,
    nickname: nicknameOf(order, tab),
    sourceLabel: sourceLabels[order.sourceType],
    skillId: order.skillId,
    skillSummary:
      [order.skillName, firstText(order.serviceItemName, order.priceDisplayText)]
        .filter(Boolean)
        .join(' / ') || '未配置服务',
    priceText: `${order.payableAmountDiamond} 钻`,
    statusText: statusText(order),
    actions: actionsOf(order, tab, running),
    actionInFlight: isBusy,
    detailEntryLocked: isBusy,
  }
}

const sourceLabels: Readonly<Record<OrderSourceType, string>> = {
  direct: '直接下单',
  invite: '约单发起',
  unknown: '未知来源',
}

const canOpenDetail = ({ id, serviceOrderId, orderStatus }: OrderListItemResp): boolean =>
  firstText(serviceOrderId, id) !== '' && orderStatuses[orderStatus].hasPage

/** "2024-05-01T12:30:00.000+08:00" becomes "2024-05-01 12:30:00". */
const timeText = (time: string): string =>
  time.includes('T') ? (time.replace('T', ' ').split('.')[0] ?? '') : time || '--'

/** The nickname of the other side. */
function nicknameOf(order: OrderListItemResp, tab: OrderPrimaryTab): string {
  if (tab === 'companion') return order.buyerNickname ?? '玩家'
  const isInvite = order.sourceType === 'invite'
  if (isInvite && !order.companionUserId) return '暂无陪玩师接单'
  return order.companionNickname ?? (isInvite ? '陪玩师' : '陪玩师待分配')
}

function statusText({ displayStatus, orderStatus, actions: may }: OrderListItemResp): string {
  if (displayStatus !== '') return displayStatus
  if (may.canApproveRefund || may.canRejectRefund) return '退款待处理'
  if (may.canRequestSupport) return '退款处理中'
  if (may.canViewReview && !may.canWriteReview) return '已评价'
  return orderStatuses[orderStatus].text
}

/** Each button, and what allows it: one of these is enough. */
const buttons: readonly (readonly [
  type: OrderCardActionType,
  label: string,
  ...flags: readonly (keyof OrderActionAvailability & `can${string}`)[],
])[] = [
  ['cancelOrder', '取消订单', 'canCancel'],
  ['acceptOrder', '立即接单', 'canAccept'],
  ['requestComplete', '发起完成', 'canRequestComplete'],
  ['confirmComplete', '确认完成', 'canConfirmComplete'],
  ['requestRefund', '申请退款', 'canRequestRefund'],
  ['refundDetail', '退款详情', 'canApproveRefund', 'canRejectRefund', 'canRequestSupport'],
  ['writeReview', '写评价', 'canWriteReview'],
  ['viewReview', '查看评价', 'canViewReview'],
]

function actionsOf(
  { actions: may, orderStatus }: OrderListItemResp,
  tab: OrderPrimaryTab,
  running: OrderCardActionType | undefined,
): readonly OrderActionViewData[] {
  const actionOf = (type: OrderCardActionType, label: string) => ({
    type,
    label,
    isLoading: running === type,
    isDisabled: running !== undefined && running !== type,
  })
  const offered = buttons
    .filter(
      ([type, , ...flags]) =>
        flags.some((flag) => may[flag]) &&
        (type !== 'cancelOrder' || orderStatuses[orderStatus].isCancellable),
    )
    .map(([type, label]) =>
      actionOf(type, type === 'writeReview' && tab === 'companion' ? '评价玩家' : label),
    )
  return offered.length === 0 && isOver(orderStatus) ? [actionOf('orderAgain', '再次下单')] : offered
}
