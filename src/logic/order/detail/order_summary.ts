import { firstText } from '../../../lib_base/util/record_reader'
import type { OrderDetailResp } from '../../../model/order/order_detail_models'
import { orderStatuses } from '../../../model/order/order_list_models'

/** An order in the words for one who looks at it. */
export interface OrderSummary {
  readonly peerName: string
  readonly peerAvatarUrl: string
  readonly serviceText: string
  readonly priceText: string
  readonly statusText: string
}

export function summaryOf(
  { order, displayStatus, orderStatus }: OrderDetailResp,
  userId: string,
): OrderSummary {
  const buyer = [order.buyerNickname, order.buyerAvatarUrl] as const
  const companion = [order.companionNickname, order.companionAvatarUrl] as const
  const isThis = (id: string | undefined) => userId !== '' && id === userId
  const peers = isThis(order.companionUserId)
    ? [buyer]
    : isThis(order.buyerUserId)
      ? [companion]
      : [companion, buyer]
  const pricePerUnit = Math.trunc(order.payableAmountDiamond / Math.max(1, order.quantity))
  return {
    peerName: firstText(...peers.map(([name]) => name), order.skillName, '陪玩服务'),
    peerAvatarUrl: firstText(...peers.map(([, avatarUrl]) => avatarUrl)),
    serviceText: [order.skillName, order.serviceItemName].filter(Boolean).join('、'),
    priceText: order.priceDisplayText || `${pricePerUnit}钻/单`,
    statusText: displayStatus || orderStatuses[orderStatus].text,
  }
}

/** "2024-05-01T12:30:00.000Z" becomes "2024-05-01 12:30:00"; a shorter text stays as it is. */
export const timelineTimeText = (time: string): string =>
  time.length < 19 ? time : time.slice(0, 19).replace('T', ' ')
