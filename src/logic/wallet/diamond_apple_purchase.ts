import { logger } from '../../lib_base/log/x_log'
import { firstText } from '../../lib_base/util/record_reader'
import type { DiamondAppleIapPurchaseResult } from '../../model/wallet/diamond_apple_iap_models'
import type { DiamondRechargePrepareResp } from '../../model/wallet/diamond_order'
import type { DiamondPaymentResult } from '../../service/payment/diamond_payment_gateway'
import type { DiamondAppleIapPaymentGateway } from '../../service/wallet/diamond_apple_iap_gateway'
import type { DiamondWalletApiService } from '../../service/wallet/diamond_wallet_api_service'
import type { DiamondPurchase } from './diamond_recharge'

const confirmAttempts = 2
const confirmRetryDelay = 600

/** How a purchase went, and what remains to be done around the question whether it is paid. */
export interface DiamondPayment {
  /** Pending: the store will tell some other time. */
  readonly status: DiamondPaymentResult['status'] | 'pending'
  readonly message: string
  readonly confirm?: () => Promise<void>
  readonly complete?: () => Promise<void>
}

interface Tools {
  readonly gateway: DiamondAppleIapPaymentGateway | undefined
  readonly service: DiamondWalletApiService
  readonly pause: (ms: number) => Promise<void>
}

/** Pays an order in the App Store, which only devices with one have. */
export async function payInAppStore(
  { gateway, service, pause }: Tools,
  order: DiamondRechargePrepareResp,
  { product, route }: DiamondPurchase,
  clientRequestId: string,
): Promise<DiamondPayment> {
  const { orderId, payPayload: told } = order
  const facts = `orderId=${orderId} routeId=${order.routeId}`
  if (!gateway) {
    logger.warning(`Apple IAP 支付已拦截: 网关未接入 ${facts}`)
    return { status: 'failed', message: 'Apple 支付暂未接入' }
  }
  const productId = firstText(
    told.appleProductId,
    told.apple_product_id,
    told.productId,
    told.product_id,
    route.appleProductId,
    product.appleProductId,
  )
  if (productId === '') {
    logger.warning(`Apple IAP 支付已拦截: 商品 ID 为空 ${facts}`)
    return { status: 'failed', message: 'Apple 商品未配置，暂不可购买' }
  }
  const appAccountToken = firstText(
    told.appAccountToken,
    told.app_account_token,
    told.orderToken,
    told.order_token,
    clientRequestId,
    orderId,
  )
  logger.info(`Apple IAP 支付开始: ${facts} appleProductId=${productId}`)
  const purchase = await gateway.purchase(productId, appAccountToken)
  const { status, message } = purchase
  switch (status) {
    case 'pending':
      logger.info(`Apple IAP 支付处理中: ${facts}`)
      return { status, message: message || 'Apple 支付结果确认中，请稍后在充值记录查看' }
    case 'cancelled':
      return { status, message: message || '已取消 Apple 支付' }
    case 'failed':
      return { status, message: message || 'Apple 支付发起失败，请稍后重试' }
  }
  return {
    status: 'success',
    message: '',
    confirm: () => confirm(service, order, purchase, pause),
    complete: () => gateway.completePurchase(purchase),
  }
}

async function confirm(
  service: DiamondWalletApiService,
  order: DiamondRechargePrepareResp,
  purchase: DiamondAppleIapPurchaseResult,
  pause: Tools['pause'],
): Promise<void> {
  if (firstText(purchase.signedTransactionInfo, purchase.receiptData) === '') {
    throw new Error('Apple 支付凭证缺失，请稍后重试')
  }
  for (let attempt = 1; ; attempt++) {
    try {
      return await service.confirmApplePurchase(order, purchase)
    } catch (error) {
      logger.warning(
        `Apple IAP 交易确认失败: orderId=${order.orderId} attempt=${attempt}/${confirmAttempts} error=${error}`,
      )
      if (attempt === confirmAttempts) throw error
      await pause(confirmRetryDelay)
    }
  }
}
