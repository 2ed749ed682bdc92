/** Why an order is cancelled, in the words that the back end gets. */
export const OrderCancelReason = {
  noNeedOrder: '不想下单了',
  accidentalTap: '不小心按到了',
  reorderAfterEdit: '修改订单信息后重新下单',
  companionNoReply: '陪玩师没有回复',
  companionUnavailable: '陪玩师目前没空接单',
  other: '其他原因',
} as const
export type OrderCancelReason = keyof typeof OrderCancelReason

/** The reasons that are offered. */
export const cancelReasons: readonly string[] = Object.values(OrderCancelReason).filter(
  (reason) => reason !== OrderCancelReason.other,
)

export interface OrderCancelFormData {
  readonly reason: OrderCancelReason
  readonly customText: string
}

export function submitReason({ reason, customText }: OrderCancelFormData): string {
  const label = OrderCancelReason[reason]
  return reason === 'other' && customText.trim() !== '' ? `${label}：${customText.trim()}` : label
}
