import { outsideKit } from '../../lib_base/routers/outside_kit'
import type { DiamondPayType, DiamondRechargePrepareResp } from '../../model/wallet/diamond_order'
import { AlipayDiamondPaymentGateway } from './alipay_diamond_payment_gateway'
import { WechatDiamondPaymentGateway } from './wechat_diamond_payment_gateway'

/** What a payment app said. Whether money came is for the back end to say. */
export interface DiamondPaymentResult {
  readonly status: 'success' | 'cancelled' | 'failed' | 'unavailable' | 'unknown'
  /** For the user; may be empty. */
  readonly message: string
}

/** Hands an order to a payment app. What can be expected to go wrong is a result. */
export interface DiamondPaymentGateway {
  pay(order: DiamondRechargePrepareResp): Promise<DiamondPaymentResult>
  dispose(): void
}

export type DiamondPaymentGateways = ReadonlyMap<DiamondPayType, DiamondPaymentGateway>

export const buildDefaultDiamondPaymentGateways = (): DiamondPaymentGateways =>
  new Map<DiamondPayType, DiamondPaymentGateway>([
    ['wechatApp', new WechatDiamondPaymentGateway(outsideKit('wechat'))],
    ['alipayApp', new AlipayDiamondPaymentGateway(outsideKit('alipay'))],
  ])
