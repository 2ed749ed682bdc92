import { readText } from '../../src/lib_base/util/record_reader'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Diamonds } from './diamonds'
import { type Channel, channels, type Offer, type Recharge, Recharges, whyClosed } from './recharges'

const ways = Object.entries(channels) as [Channel, (typeof channels)[Channel]][]

/** Buying diamonds, from the price list to the order's end. */
export function offerRecharging(sandbox: Sandbox): void {
  const { api } = sandbox
  const recharges = sandbox.service(Recharges)
  const diamonds = sandbox.service(Diamonds)

  api.user('GET', '/api/v1/wallet/diamond/info', ({ userId }) => ({
    availableDiamonds: diamonds.balance(userId),
    rechargeProducts: recharges.offersFor(userId).map(productOf),
    paymentMethods: Object.values(channels),
    defaultPayType: channels.wechat.payType,
    agreementUrl: '/rechargeAgreement',
    rechargeLimit: { enabled: true, ...recharges.limitOf(userId) },
    recordEntryEnabled: true,
  }))

  api.user('POST', '/api/v1/wallet/diamond/recharge/prepare', ({ userId, body }) => {
    const routeId = readText(body.routeId)
    const productId = readText(body.productId)
    const channel = ways.find(([name]) => routeId === routeIdOf(productId, name))?.[0]
    if (!channel) throw new ApiError(400, '支付方式已变更，请刷新后重试')
    const order = recharges.prepare(userId, productId, channel, readText(body.clientRequestId))
    return { ...statusOf(order), payPayload: payloadOf(order, sandbox.now()) }
  })

  api.user('GET', '/api/v1/wallet/diamond/recharge/order/:id', ({ userId, params }) => ({
    ...statusOf(recharges.of(userId, params.id ?? '')),
    availableDiamonds: diamonds.balance(userId),
  }))

  api.user('POST', '/api/v1/wallet/diamond/recharge/apple/confirm', () => {
    throw new ApiError(400, 'Apple 支付仅支持 iOS 设备')
  })
}

const routeIdOf = (productId: string, channel: Channel) => `${productId}-${channel}`

const productOf = ({ id, diamonds, gift, fen, isFirst }: Offer) => ({
  productId: id,
  name: `${diamonds}钻石`,
  diamondAmount: diamonds,
  giftDiamondAmount: gift,
  priceFen: fen,
  isFirstRechargeOffer: isFirst,
  payTypes: ways.map(([, { payType }]) => payType),
  paymentRoutes: ways.map(([name, way]) => ({
    ...way,
    routeId: routeIdOf(id, name),
    isDefault: name === 'wechat',
  })),
})

const statusOf = ({ id, status, offer, channel }: Recharge) => ({
  orderId: id,
  outTradeNo: id,
  orderStatus: status,
  payType: channels[channel].payType,
  routeId: routeIdOf(offer.id, channel),
  amountFen: offer.fen,
  diamondAmount: offer.diamonds,
  giftDiamondAmount: offer.gift,
  statusMessage: whyClosed[status],
})

/** What the payment app is told. */
function payloadOf({ id, sign, channel }: Recharge, now: number) {
  if (channel === 'alipay') {
    return { orderString: `${new URLSearchParams({ app_id: 'local-alipay', out_trade_no: id, sign })}` }
  }
  return {
    appId: 'local-wechat',
    partnerId: 'local-merchant',
    prepayId: id,
    packageValue: 'Sign=WXPay',
    nonceStr: sign.slice(0, 16),
    timestamp: Math.floor(now / 1000),
    sign,
  }
}
