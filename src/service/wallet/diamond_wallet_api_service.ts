/*
 * Reads the diamond page, orders a recharge, asks how an order stands and confirms an Apple
 * purchase, each by handing one description of a request to answerOf. An order from prepare is
 * what the later steps go by: its orderId can be asked about with fetchOrderStatus, and
 * confirmApplePurchase takes the order itself together with the purchase. Nothing is remembered
 * between calls, so the caller has to hold on to the order.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import {
  DiamondAppleIapConfirmReq,
  type DiamondAppleIapPurchaseResult,
} from '../../model/wallet/diamond_apple_iap_models'
import {
  DiamondRechargeOrderStatusResp,
  DiamondRechargePrepareReq,
  DiamondRechargePrepareResp,
} from '../../model/wallet/diamond_order'
import { DiamondWalletPageResp } from '../../model/wallet/diamond_wallet_models'

/** What diamonds cost, and buying them. Whether an order is paid is for the back end alone to say. */
export class DiamondWalletApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchPageInfo = (): Promise<DiamondWalletPageResp> =>
    answerOf(this.api, {
      name: '钻石钱包页面信息请求',
      trace: 'diamond_wallet_page',
      path: ApiPaths.wallet.diamondInfo,
      parser: asRecord(DiamondWalletPageResp),
      // Works on the parsed page and gives the number of products, not the products themselves.
      describe: ({ rechargeProducts }) => `productCount=${rechargeProducts.length}`,
      fallback: '钻石页读取失败',
    })

  prepare = (order: DiamondRechargePrepareReq): Promise<DiamondRechargePrepareResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '钻石充值下单请求',
      trace: 'diamond_recharge_prepare',
      about: `productId=${order.productId} routeId=${order.routeId}`,
      path: ApiPaths.wallet.rechargePrepare,
      data: DiamondRechargePrepareReq.toJson(order),
      parser: asRecord(DiamondRechargePrepareResp),
      describe: ({ orderId, payType }) => `orderId=${orderId} payType=${payType}`,
      fallback: '充值下单失败',
    })

  /**
   * The id goes into the path, not into a body. There is no loop here: whoever waits for a payment
   * has to call again.
   */
  fetchOrderStatus = (orderId: string): Promise<DiamondRechargeOrderStatusResp> =>
    answerOf(this.api, {
      name: '钻石充值订单查询请求',
      trace: 'diamond_order_status',
      about: `orderId=${orderId}`,
      path: AppApiConfig.walletDiamondRechargeOrderStatusPath(orderId),
      parser: asRecord(DiamondRechargeOrderStatusResp),
      describe: ({ orderStatus }) => `status=${orderStatus}`,
      fallback: '支付结果查询失败',
    })

  /**
   * Without a parser the answer carries nothing back. That the promise resolves says the
   * confirmation went through; how the order stands is a separate question for fetchOrderStatus.
   */
  confirmApplePurchase = (
    order: DiamondRechargePrepareResp,
    purchase: DiamondAppleIapPurchaseResult,
  ): Promise<void> =>
    answerOf(this.api, {
      method: 'post',
      name: 'Apple IAP 确认请求',
      trace: 'diamond_apple_iap_confirm',
      about: `orderId=${order.orderId} transactionId=${purchase.transactionId}`,
      path: ApiPaths.wallet.rechargeAppleConfirm,
      data: DiamondAppleIapConfirmReq.toJson(order, purchase),
      fallback: 'Apple 支付确认失败',
    })
}
