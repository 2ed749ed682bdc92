/*
 * Gets a quote for an order and places it, both from the same `OrderQuoteReq`. The two requests
 * share their JSON, except that ordering adds a `clientRequestId`, and `told` sums up the request
 * for both.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asPriced, asRecord } from '../../lib_base/util/json_record'
import { OrderCreateResp, OrderQuoteReq, OrderQuoteResp } from '../../model/order/order_quote_models'

/** What an order costs, and ordering. The price is the back end's: none is ever sent. */
export class OrderConfirmApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * The parser is told which field holds the price, `payableAmountDiamond`.
   */
  fetchQuote(order: OrderQuoteReq): Promise<OrderQuoteResp> {
    return answerOf(this.api, {
      method: 'post',
      name: '订单计价',
      about: told(order),
      path: ApiPaths.orders.quote,
      data: OrderQuoteReq.toJson(order),
      parser: asPriced(OrderQuoteResp, 'payableAmountDiamond'),
      describe: ({ payableAmountDiamond, balanceEnough, appliedCouponId }) =>
        `payable=${payableAmountDiamond} balanceEnough=${balanceEnough} appliedCouponId=${appliedCouponId ?? ''}`,
      level: 'error',
      fallback: '订单计价失败',
    })
  }

  /**
   * The id comes from the caller and is sent unchanged, so it is up to the caller whether a second
   * try carries the same one.
   */
  createOrder(order: OrderQuoteReq, clientRequestId: string): Promise<OrderCreateResp> {
    return answerOf(this.api, {
      method: 'post',
      name: '订单创建',
      about: `${told(order)} clientRequestId=${clientRequestId}`,
      path: ApiPaths.orders.all,
      data: { ...OrderQuoteReq.toJson(order), clientRequestId },
      parser: asRecord(OrderCreateResp),
      describe: ({ orderId, orderNo, payableAmountDiamond, payStatus }) =>
        `orderId=${orderId} orderNo=${orderNo} payable=${payableAmountDiamond} payStatus=${payStatus}`,
      level: 'error',
      fallback: '下单失败，请重试',
    })
  }
}

/**
 * An order without a coupon shows an empty text here instead of the word undefined.
 */
const told = ({
  companionUserId,
  companionSkillId,
  serviceItemId,
  quantity,
  selectedCouponId = '',
}: OrderQuoteReq) =>
  `companionUserId=${companionUserId} skillId=${companionSkillId} serviceItemId=${serviceItemId} quantity=${quantity} selectedCouponId=${selectedCouponId}`
