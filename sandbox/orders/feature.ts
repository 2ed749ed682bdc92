import { readText, readTextList } from '../../src/lib_base/util/record_reader'
import { ApiError, type UserCall } from '../core/api'
import { localTime } from '../core/local_time'
import { isOwnFile } from '../core/own_files'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Coupons } from '../coupons/coupons'
import { asOrder } from '../invite_orders/invite_order'
import { InviteOrders } from '../invite_orders/invite_orders'
import { findSkill } from '../skills/catalogue'
import { Diamonds } from '../wallet/diamonds'
import { Checkout } from './checkout'
import { type Order, placedAt, type RefundReasons } from './order'
import { Orders } from './orders'
import { bonusRuleFor, type Price, type Wish } from './pricing'
import { addRefundDesk } from './refund_desk'
import { reviewTags } from './review_tags'
import { showDetail, showOrder } from './show'
import { isOpen } from './stages'

const root = '/api/v1/service-orders'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const orders = sandbox.service(Orders)
  const invites = sandbox.service(InviteOrders)
  const checkout = sandbox.service(Checkout)
  const diamonds = sandbox.service(Diamonds)
  addRefundDesk(sandbox)
  sandbox.every(1000, () => orders.keepTime())

  api.user('POST', `${root}/quote`, ({ userId, body }) =>
    showQuote(sandbox, userId, checkout.quote(userId, readWish(body))),
  )

  api.user('POST', root, ({ userId, body }) => {
    const order = checkout.place(userId, readWish(body), text(body.clientRequestId))
    return {
      orderId: order.id,
      orderNo: order.orderNo,
      payableAmountDiamond: order.payable,
      balanceAfterDiamond: diamonds.balance(userId),
      orderStatus: order.status,
      payStatus: 'PAID',
      message: '下单成功',
      createTime: localTime(placedAt(order)),
    }
  })

  /** The user's orders, with the invite orders for which no companion was chosen. The newest first. */
  const ordersOf = (userId: string) => {
    const alone = invites.of(userId).filter(({ status }) => status !== 'SELECTED')
    return [...orders.of(userId, 'buyer'), ...alone.map(asOrder)].toSorted(
      (a, b) => placedAt(b) - placedAt(a),
    )
  }

  api.user('GET', root, ({ userId, query }) => {
    const filter = query.statusFilter ?? ''
    const isWanted = Object.hasOwn(filters, filter) ? filters[filter]! : () => true
    const list = query.primaryTab === 'COMPANION' ? orders.of(userId, 'companion') : ordersOf(userId)
    const page = numberedPage(list.filter(isWanted), query.page, query.pageSize, 50)
    return { ...page, items: page.items.map((order) => showOrder(sandbox, order, userId)) }
  })

  api.user('GET', `${root}/review-tag-options`, () => reviewTags)

  /** Whatever is done to an order answers with all of it. */
  const onOrder = (
    method: 'GET' | 'POST' | 'PUT',
    path: string,
    run: (id: string, call: UserCall, refundId: string) => Order,
  ) =>
    api.user(method, `${root}/:id${path}`, (call) => {
      const { id = '', refundId = '' } = call.params
      return showDetail(sandbox, run(id, call, refundId), call.userId)
    })

  onOrder('GET', '', (id, { userId }) => {
    const invite = invites.find(id)
    if (invite?.userId !== userId) return orders.find(id, userId)
    return invite.status === 'SELECTED' ? orders.find(invite.serviceOrderId, userId) : asOrder(invite)
  })
  onOrder('POST', '/accept', (id, { userId }) => orders.accept(id, userId))
  onOrder('POST', '/cancel', (id, { userId, body }) =>
    invites.find(id) ? asOrder(invites.withdraw(id, userId)) : orders.cancel(id, userId, text(body.reason)),
  )
  onOrder('POST', '/complete-request', (id, { userId }) => orders.requestComplete(id, userId))
  onOrder('POST', '/confirm-complete', (id, { userId }) => orders.confirmComplete(id, userId))

  onOrder('POST', '/refunds', (id, { userId, body }) =>
    orders.requestRefund(id, userId, { units: Number(body.quantity), ...readReasons(body) }),
  )
  onOrder('POST', '/refunds/:refundId/approve', (id, { userId }, refundId) =>
    orders.approveRefund(id, refundId, userId),
  )
  onOrder('POST', '/refunds/:refundId/reject', (id, { userId, body }, refundId) =>
    orders.rejectRefund(id, refundId, userId, readReasons(body)),
  )
  onOrder('POST', '/refunds/:refundId/support', (id, { userId }, refundId) =>
    orders.requestSupport(id, refundId, userId),
  )

  onOrder('POST', '/reviews', (id, { userId, body }) => orders.review(id, userId, readOpinion(body)))
  onOrder('PUT', '/reviews/buyer', (id, { userId, body }) =>
    orders.editBuyerReview(id, userId, readOpinion(body)),
  )
}

const filters: Readonly<Record<string, (order: Order) => boolean>> = {
  ONGOING: isOpen,
  COMPLETED: ({ status }) => status === 'COMPLETED',
}

// What the app sends

type Body = Readonly<Record<string, unknown>>

const text = (value: unknown): string => readText(value).slice(0, 1000)
const texts = (value: unknown): readonly string[] => readTextList(value).slice(0, 3)
const positive = (value: unknown, fallback: number): number =>
  Math.max(1, Math.trunc(Number(value)) || fallback)

const readWish = (body: Body): Wish => ({
  companionSkillId: text(body.companionSkillId),
  serviceItemId: text(body.serviceItemId),
  quantity: Number(body.quantity),
  couponId: text(body.selectedCouponId),
})

function readReasons(body: Body): RefundReasons {
  const reason = text(body.reason)
  if (reason === '') throw new ApiError(400, '请选择理由')
  const evidenceUrls = texts(body.evidenceUrls)
  if (!evidenceUrls.every(isOwnFile)) throw new ApiError(400, '图片地址不正确，请重新上传')
  return { reason, description: text(body.description), evidenceUrls }
}

function readOpinion(body: Body) {
  return {
    rating: Math.min(5, positive(body.rating, 5)),
    liked: typeof body.liked === 'boolean' ? body.liked : undefined,
    content: text(body.content),
    tags: texts(body.tags),
  }
}

// What it reads

function showQuote(sandbox: Sandbox, buyerId: string, price: Price): object {
  const { terms, item, offer, purchase, firstOrderDiscount, couponDiscount } = price
  const balance = sandbox.service(Diamonds).balance(buyerId)
  const skill = findSkill(terms.skillId)
  return {
    companionUserId: terms.companionId,
    companionSkillId: terms.companionSkillId,
    catalogSkillId: terms.skillId,
    skillName: skill?.name,
    skillIconUrl: skill?.iconUrl,
    serviceItemId: item.id,
    serviceItemName: item.name,
    serviceItemDescription: item.description,
    unitPriceDiamond: item.unitPrice,
    unitTemplateId: item.unitId,
    unitTemplateName: terms.unitName,
    quantity: terms.quantity,
    bonusQuantity: terms.bonusQuantity,
    totalServiceQuantity: terms.quantity + terms.bonusQuantity,
    bonusRules: offer.bonusRules,
    appliedBonusRule: bonusRuleFor(offer, terms.quantity) ?? null,
    originAmountDiamond: purchase.amount,
    firstOrderDiscountAmountDiamond: firstOrderDiscount,
    couponDiscountAmountDiamond: couponDiscount,
    discountType: couponDiscount > 0 ? 'COUPON' : firstOrderDiscount > 0 ? 'FIRST_ORDER' : 'NONE',
    discountAmountDiamond: firstOrderDiscount + couponDiscount,
    payableAmountDiamond: terms.payable,
    balanceDiamond: balance,
    balanceEnough: balance >= terms.payable,
    appliedCouponId: terms.couponId || null,
    couponPreview: sandbox.service(Coupons).preview(buyerId, purchase),
    orderConfirmTips: [
      '下单后等待陪玩师接单；24小时内未接单，订单自动失效，钻石原路退回。',
      '为保障你的权益，请勿私下交易。',
    ],
  }
}
