import { EventStream } from '../../src/lib_base/util/event_stream'
import { Companions } from '../companions/companions'
import { Reviews } from '../companions/reviews'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Coupons } from '../coupons/coupons'
import { Diamonds } from '../wallet/diamonds'
import { Income } from '../wallet/income'
import { tellPeople } from './notices'
import {
  amountFor,
  earningsOf,
  type InviteSource,
  isDisputed,
  leastRefund,
  type Order,
  type OrderReview,
  orderNoOf,
  placedAt,
  type Refund,
  type RefundReasons,
  refundableUnits,
  type StepCode,
  type Terms,
  totalUnits,
  unitsLeft,
} from './order'
import { type Action, actionsOf, type Deadlines, deadlineOf, isOpen, stageOf, usualDeadlines } from './stages'

type Opinion = Pick<OrderReview, 'rating' | 'liked' | 'content' | 'tags'>

/** Who ordered what from whom, and how far it is. Money, coupon and status of an order change together. */
export class Orders {
  /** Tests shorten them. */
  deadlines = usualDeadlines
  /** Another step was done. */
  readonly stepped = new EventStream<Order>()
  readonly #sandbox: Sandbox
  readonly #orders: Table<Order>
  readonly #boughtBy
  readonly #servedBy
  readonly #open

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#orders = sandbox.world.table('service_orders')
    this.#boughtBy = this.#orders.index(({ buyerId }) => buyerId)
    this.#servedBy = this.#orders.index(({ companionId }) => companionId)
    this.#open = this.#orders.index((order) => (isOpen(order) ? 'open' : []))
  }

  /** An order comes to be by being paid. A companion who has bid for it begins at once, others are asked. */
  open(
    buyerId: string,
    terms: Terms,
    clientRequestId: string,
    invite?: InviteSource & Pick<Order, 'remark'>,
  ): Order {
    const number = this.#orders.nextNumber()
    const order: Order = {
      ...terms,
      id: `order-${number}`,
      orderNo: orderNoOf(this.#sandbox.now(), number),
      buyerId,
      clientRequestId,
      remark: invite?.remark ?? '',
      status: invite ? 'SERVING' : 'WAIT_ACCEPT',
      steps: [],
      refunds: [],
      invite: invite && { id: invite.id, levelOneId: invite.levelOneId, levelTwoId: invite.levelTwoId },
    }
    this.#diamonds.spend(buyerId, terms.payable, purpose(order, '预约陪玩'))
    if (terms.couponId !== '') this.#sandbox.service(Coupons).use(terms.couponId, order.id)
    // The app has no other place where both read of it.
    const bonus = terms.bonusQuantity > 0 ? `满赠：另送${terms.bonusQuantity}单` : ''
    return this.#step(order, invite ? 'CHOSEN' : 'PLACED', buyerId, bonus)
  }

  // Looking

  /** The newest first. */
  of(userId: string, side: 'buyer' | 'companion'): readonly Order[] {
    this.keepTime()
    return (side === 'buyer' ? this.#boughtBy(userId) : this.#servedBy(userId)).toReversed()
  }

  /** Orders that were paid back don't count. */
  isFirst(buyerId: string, companionId: string): boolean {
    return this.of(buyerId, 'buyer').every(
      (order) => order.companionId !== companionId || stageOf(order).phase === 'paidBack',
    )
  }

  /** Everybody's, from one moment to another, in epoch milliseconds. */
  completedBetween(start: number, end: number): readonly Order[] {
    this.keepTime()
    return this.#orders
      .all()
      .filter(({ steps }) => steps.some(({ code, at }) => code === 'COMPLETED' && at >= start && at <= end))
  }

  /** Throws for whoever is neither the buyer nor the companion. */
  find(id: string, viewerId: string): Order {
    this.keepTime()
    const order = this.#orders.get(id)
    if (!order || ![order.buyerId, order.companionId].includes(viewerId))
      throw new ApiError(404, '订单不存在')
    return order
  }

  // Serving

  accept = (id: string, userId: string): Order =>
    this.#step(this.#allow(id, userId, 'accept'), 'ACCEPTED', userId, '', { status: 'SERVING' })

  /** By the buyer, or by the companion who doesn't want the order. */
  cancel(id: string, userId: string, reason: string): Order {
    const order = this.#allow(id, userId, 'cancel')
    return this.#callOff(order, 'CANCELED', order.buyerId === userId ? 'CANCELED' : 'REFUSED', userId, reason)
  }

  requestComplete = (id: string, userId: string): Order =>
    this.#step(this.#allow(id, userId, 'requestComplete'), 'COMPLETE_REQUESTED', userId)

  confirmComplete = (id: string, userId: string): Order =>
    this.#complete(this.#allow(id, userId, 'confirmComplete'), userId)

  /** Ends what orders have waited for too long. That stays even when the request at hand is refused. */
  keepTime(): void {
    const now = this.#sandbox.now()
    const due = this.#open('open').filter((order) => (deadlineOf(order, this.deadlines) ?? Infinity) <= now)
    for (const order of due) this.#sandbox.world.apart(() => this.#endInTime(order))
  }

  #endInTime(order: Order): void {
    const ends: Readonly<Record<keyof Deadlines, () => Order>> = {
      accept: () => this.#callOff(order, 'EXPIRED', 'EXPIRED', '', ''),
      refund: () => this.#grantRefund(order, ''),
      complete: () => this.#complete(order, ''),
    }
    const { deadline } = stageOf(order)
    if (deadline) ends[deadline]()
  }

  #callOff(
    order: Order,
    status: 'CANCELED' | 'EXPIRED',
    code: StepCode,
    userId: string,
    reason: string,
  ): Order {
    this.#diamonds.refund(order.buyerId, order.payable, purpose(order, '退回'))
    this.#freeCoupon(order)
    return this.#step(order, code, userId, reason, { status })
  }

  #complete(order: Order, userId: string): Order {
    const companions = this.#sandbox.service(Companions)
    const skill = companions.findSkill(order.companionSkillId)
    if (skill) companions.setSkill({ ...skill, orderCount: skill.orderCount + 1 })
    this.#sandbox.service(Income).earn(order.companionId, earningsOf(order), purpose(order, '完成'))
    return this.#step(order, 'COMPLETED', userId, '', { status: 'COMPLETED' })
  }

  // Refunds

  /** A companion's refund takes effect at once, a buyer's when the companion agrees or says nothing. */
  requestRefund(
    id: string,
    userId: string,
    { units, ...reasons }: RefundReasons & { readonly units: number },
  ): Order {
    const order = this.#allow(id, userId, 'requestRefund')
    const [least, most] = [leastRefund(order), refundableUnits(order, userId)]
    if (!Number.isInteger(units) || units > most) throw new ApiError(400, `最多可退${most}单`)
    if (units < least) throw new ApiError(400, `至少退${least}单`)
    const refund: Refund = {
      ...reasons,
      id: `${order.id}-refund-${order.refunds.length + 1}`,
      applicantId: userId,
      units,
      ofUnits: totalUnits(order),
      amount: amountFor(order, units),
      appliedAt: this.#sandbox.now(),
      status: 'PENDING',
      supportRequested: false,
    }
    const asked = { ...order, refunds: [...order.refunds, refund] }
    if (userId === order.companionId) return this.#grantRefund(asked, userId)
    return this.#step(asked, 'REFUND_REQUESTED', userId, reasons.reason)
  }

  approveRefund = (id: string, refundId: string, userId: string): Order =>
    this.#grantRefund(this.#allow(id, userId, 'approveRefund', refundId), userId)

  rejectRefund(id: string, refundId: string, userId: string, rejection: RefundReasons): Order {
    const order = this.#allow(id, userId, 'rejectRefund', refundId)
    const refunds = withLast(order, { status: 'REJECTED', rejection })
    return this.#step(order, 'REFUND_REJECTED', userId, rejection.reason, { refunds })
  }

  requestSupport(id: string, refundId: string, userId: string): Order {
    const order = this.#allow(id, userId, 'requestSupport', refundId)
    const refunds = withLast(order, { supportRequested: true })
    return this.#step(order, 'REFUND_SUPPORT', userId, '', { refunds })
  }

  /** Where customer service has to decide. */
  disputes(): readonly Order[] {
    return this.#open('open').filter(isDisputed)
  }

  settleDispute(id: string, isGranted: boolean): void {
    const order = this.disputes().find((each) => each.id === id)
    if (!order) throw new ApiError(409, '这笔退款已经处理')
    if (isGranted) this.#grantRefund(order, '')
    else this.#step(order, 'REFUND_CLOSED', '', '', { refunds: withLast(order, { status: 'CLOSED' }) })
  }

  #grantRefund(asked: Order, userId: string): Order {
    const order = { ...asked, refunds: withLast(asked, { status: 'APPROVED' }) }
    const isWhole = unitsLeft(order) === 0
    const amount = order.refunds.at(-1)?.amount ?? 0
    this.#diamonds.refund(order.buyerId, amount, purpose(order, '退款'))
    if (isWhole) this.#freeCoupon(order)
    return this.#step(order, 'REFUNDED', userId, `${amount}钻`, isWhole ? { status: 'REFUNDED' } : {})
  }

  // Reviews

  review(id: string, userId: string, opinion: Opinion): Order {
    const isBuyer = this.find(id, userId).buyerId === userId
    const order = this.#allow(id, userId, isBuyer ? 'writeBuyerReview' : 'writeCompanionReview')
    const review = { ...opinion, at: this.#sandbox.now(), isEdited: false }
    if (!isBuyer) return this.#step(order, 'COMPANION_REVIEWED', userId, '', { companionReview: review })
    this.#showInSpace(order, review)
    return this.#step(order, 'BUYER_REVIEWED', userId, '', { buyerReview: review })
  }

  editBuyerReview(id: string, userId: string, opinion: Opinion): Order {
    const order = this.#allow(id, userId, 'editBuyerReview')
    const buyerReview = { ...opinion, at: this.#sandbox.now(), isEdited: true }
    this.#showInSpace(order, buyerReview)
    return this.#orders.update(id, { buyerReview })
  }

  #showInSpace(
    { id, buyerId, companionId, companionSkillId }: Order,
    { rating, content, tags, at }: OrderReview,
  ): void {
    this.#sandbox.service(Reviews).write({
      orderId: id,
      companionId,
      companionSkillId,
      reviewerId: buyerId,
      score: rating,
      content,
      tags,
      createdAt: at,
    })
  }

  // Every change

  /** The order, if the user may do this with it now. */
  #allow(id: string, userId: string, action: Action, refundId?: string): Order {
    const order = this.find(id, userId)
    const isThatRefund = refundId === undefined || order.refunds.at(-1)?.id === refundId
    if (!isThatRefund || !actionsOf(order, userId).includes(action))
      throw new ApiError(409, '订单状态已更新，请刷新后再试')
    return order
  }

  #step(order: Order, code: StepCode, userId: string, detail = '', changes: Partial<Order> = {}): Order {
    const step = { code, at: this.#sandbox.now(), userId, detail }
    const next = { ...order, ...changes, steps: [...order.steps, step] }
    this.#orders.set(order.id, next)
    tellPeople(this.#sandbox, next, this.deadlines)
    this.stepped.emit(next)
    return next
  }

  #freeCoupon(order: Order): void {
    if (order.couponId !== '') this.#sandbox.service(Coupons).giveBack(order.couponId, placedAt(order))
  }

  get #diamonds(): Diamonds {
    return this.#sandbox.service(Diamonds)
  }
}

const purpose = ({ id, serviceItemName }: Order, what: string) => ({
  scene: 'SERVICE_ORDER',
  title: `${what}：${serviceItemName}`,
  bizId: id,
})

const withLast = ({ refunds }: Order, changes: Partial<Refund>): readonly Refund[] =>
  refunds.map((refund, at) => (at === refunds.length - 1 ? { ...refund, ...changes } : refund))
