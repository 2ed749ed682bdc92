import type { DiamondPayType } from '../../model/wallet/diamond_order'
import type {
  DiamondPaymentRouteItem,
  DiamondRechargeProductItem,
  DiamondWalletPageResp,
} from '../../model/wallet/diamond_wallet_models'

/** What somebody is about to buy, and how they pay. */
export interface DiamondChoice {
  readonly productId?: string
  readonly payType?: DiamondPayType
  readonly routeId?: string
}

type Product = DiamondRechargeProductItem

/** What is chosen when the page opens. */
export function defaultChoice(page: DiamondWalletPageResp): DiamondChoice {
  const { defaultPayType, defaultRouteId } = page
  const product = productOr1st(page, page.defaultProductId)
  if (!product) return {}
  const payTypes = product.allPayTypes
  const payType =
    payTypes.find((each) => each === defaultPayType) ??
    product.resolveDefaultRoute(defaultRouteId)?.payType ??
    payTypes[0]
  return choiceOf(product, payType, defaultRouteId)
}

/** What was chosen before, as far as the page still offers it. */
export function restoredChoice(page: DiamondWalletPageResp, before: DiamondChoice): DiamondChoice {
  const product = productOr1st(page, before.productId)
  if (!product) return {}
  const payType =
    before.payType && product.supportsPayType(before.payType)
      ? before.payType
      : product.resolveDefaultRoute(page.defaultRouteId)?.payType
  return choiceOf(product, payType, before.routeId ?? page.defaultRouteId)
}

/** Another tier, paid as before where that is possible. */
export function choiceWithProduct({ payType }: DiamondChoice, product: Product): DiamondChoice {
  const route =
    payType && product.supportsPayType(payType)
      ? product.resolveRouteForPayType(payType)
      : product.resolveDefaultRoute()
  return choiceByRoute(product, route)
}

export const choiceByRoute = (product: Product, route?: DiamondPaymentRouteItem): DiamondChoice => ({
  productId: product.productId,
  payType: route?.payType,
  routeId: route?.routeId,
})

const choiceOf = (product: Product, payType?: DiamondPayType, preferredRouteId?: string): DiamondChoice => ({
  productId: product.productId,
  payType,
  routeId: product.resolveRouteForPayType(payType, preferredRouteId)?.routeId,
})

const productOr1st = ({ rechargeProducts }: DiamondWalletPageResp, id: string | undefined) =>
  rechargeProducts.find(({ productId }) => productId === id) ?? rechargeProducts[0]
