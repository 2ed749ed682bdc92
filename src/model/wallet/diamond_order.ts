import { by, int, jsonRecord, text } from '../../lib_base/util/json_record'
import { readMember, readTextMap } from '../../lib_base/util/record_reader'

export const DiamondPayType = {
  wechatApp: 'WECHAT_APP',
  alipayApp: 'ALIPAY_APP',
  appleIap: 'APPLE_IAP',
  unknown: 'UNKNOWN',
} as const
export type DiamondPayType = keyof typeof DiamondPayType

export const DiamondOrderStatus = {
  waitPay: 'WAIT_PAY',
  paid: 'PAID',
  closed: 'CLOSED',
  cancelled: 'CANCELLED',
  refunded: 'REFUNDED',
  unknown: 'UNKNOWN',
} as const
export type DiamondOrderStatus = keyof typeof DiamondOrderStatus

export const readDiamondPayType = (value: unknown): DiamondPayType =>
  readMember(value, DiamondPayType, 'unknown', { byName: true })

/** What each status means for the money. An order with a status that the app doesn't know may still be paid. */
const phases: Readonly<Record<DiamondOrderStatus, 'open' | 'paid' | 'failed'>> = {
  waitPay: 'open',
  paid: 'paid',
  closed: 'failed',
  cancelled: 'failed',
  refunded: 'failed',
  unknown: 'open',
}

const readDiamondOrderStatus = (value: unknown): DiamondOrderStatus =>
  readMember(value, DiamondOrderStatus, 'unknown', { byName: true })

export interface DiamondRechargePrepareReq {
  readonly productId: string
  readonly routeId: string
  /** The same for the repeat of an order whose outcome isn't known yet. */
  readonly clientRequestId: string
}

export const DiamondRechargePrepareReq = {
  toJson: ({ productId, routeId, clientRequestId }: DiamondRechargePrepareReq) => ({
    productId: productId.trim(),
    routeId: routeId.trim(),
    platform: 'ANDROID',
    ...(clientRequestId.trim() !== '' && { clientRequestId: clientRequestId.trim() }),
  }),
}

/** An order that waits for its payment. */
export class DiamondRechargePrepareResp extends jsonRecord({
  orderId: text(),
  payType: by(readDiamondPayType),
  routeId: text(),
  /** What the payment app wants to know. */
  payPayload: by(readTextMap),
}) {}

export class DiamondRechargeOrderStatusResp extends jsonRecord({
  orderStatus: by(readDiamondOrderStatus),
  /** The balance by now; absent when the answer doesn't say. */
  availableDiamonds: int().optional,
  statusMessage: text().optional,
}) {
  get phase() {
    return phases[this.orderStatus]
  }
}
