import { EventStream } from '../../src/lib_base/util/event_stream'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import { newestFirst } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Coupons } from '../coupons/coupons'
import { refuseUnfit } from '../orders/checkout'
import { orderNoOf } from '../orders/order'
import { Orders } from '../orders/orders'
import { stageOf } from '../orders/stages'
import { Diamonds } from '../wallet/diamonds'
import { blockReasonOf, skillFor } from './bidding'
import { InviteNotices } from './invite_notices'
import {
  type InviteBid,
  type InviteEnding,
  type InviteOrder,
  type InviteWish,
  isOpenInvite,
  usualRules,
} from './invite_order'
import { priceOfWish } from './invite_pricing'

/** What a companion says with a bid. A quick one says nothing: the skill speaks for itself. */
export type BidWords = Pick<InviteBid, 'type' | 'message' | 'voiceUrl' | 'voiceSeconds'>

/**
 * Wishes, and who wants to fulfil them. What an order will cost is frozen while it is open: it comes back whole, or
 * pays the companion who is chosen.
 */
export class InviteOrders {
  /** Tests shorten the time to choose. */
  rules = usualRules
  readonly published = new EventStream<InviteOrder>()
  readonly #sandbox: Sandbox
  readonly #orders: Table<InviteOrder>
  readonly #of
  readonly #open
  readonly #notices: InviteNotices

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#orders = sandbox.world.table('invite_orders')
    this.#of = this.#orders.index(({ userId }) => userId, newestFirst)
    this.#open = this.#orders.index((order) => (isOpenInvite(order) ? 'open' : []), newestFirst)
    this.#notices = new InviteNotices(sandbox)
  }

  // Looking

  /** The newest first. */
  of(userId: string): readonly InviteOrder[] {
    this.keepTime()
    return this.#of(userId)
  }

  /** Everybody's that can still be bid on, the newest first. */
  open(): readonly InviteOrder[] {
    this.keepTime()
    return this.#open('open')
  }

  find(id: string): InviteOrder | undefined {
    this.keepTime()
    return this.#orders.get(id)
  }

  /** What became of it: an order that is fulfilled is completed, one that was paid back counts as withdrawn. */
  statusOf({ status, serviceOrderId, userId }: InviteOrder): InviteOrder['status'] | 'COMPLETED' {
    if (status !== 'SELECTED') return status
    const { phase } = stageOf(this.#sandbox.service(Orders).find(serviceOrderId, userId))
    return ({ ongoing: 'SELECTED', completed: 'COMPLETED', paidBack: 'CANCELED' } as const)[phase]
  }

  // Publishing

  /** Why somebody can't publish now; undefined when they can. */
  blockReasonFor(userId: string): string | undefined {
    if (this.#sandbox.service(Accounts).find(userId)?.banInfo?.banOrder)
      return '账号已被限制下单，如有疑问请联系客服'
    const hasMissedOne = this.of(userId).some(
      ({ status, endedAt }) => status === 'EXPIRED' && this.#isToday(endedAt),
    )
    return this.rules.sameDayForbidden && hasMissedOne ? '今天有约单超时未选人，明天再来发布吧' : undefined
  }

  /** Publishes and freezes, once however often it is asked for. */
  publish(userId: string, wish: InviteWish, clientRequestId: string): InviteOrder {
    const earlier = this.of(userId).find((order) => order.clientRequestId === clientRequestId)
    if (earlier && clientRequestId !== '') return earlier
    const reason = this.blockReasonFor(userId)
    if (reason !== undefined) throw new ApiError(403, reason)

    const { choice, terms } = priceOfWish(this.#sandbox, userId, wish, this.rules)
    const [number, now] = [this.#orders.nextNumber(), this.#sandbox.now()]
    const order: InviteOrder = {
      ...wish,
      id: `invite-${number}`,
      orderNo: orderNoOf(now, number),
      userId,
      clientRequestId,
      levelOneName: choice.level.name,
      terms,
      status: 'PUBLISHED',
      publishedAt: now,
      // A whole second, as phones read it: theirs must not end before this one does.
      expireAt: Math.floor(now / 1000 + this.rules.selectTimeoutSeconds) * 1000,
      endedAt: 0,
      bids: [],
      chosenBidId: '',
      serviceOrderId: '',
      isCountedWithdrawal: false,
    }
    this.#diamonds.freeze(userId, terms.payable, purpose(order))
    if (terms.couponId !== '') this.#sandbox.service(Coupons).lock(terms.couponId, order.id)
    this.#orders.set(order.id, order)
    this.#notices.published(order)
    this.published.emit(order)
    return order
  }

  /** Withdrawing is limited to a few times a day, unless hardly anybody has bid for a long time. */
  withdraw(id: string, userId: string): InviteOrder {
    const order = this.#ownOpen(id, userId)
    const { cancelFreeBidThreshold, cancelFreeWaitSeconds, cancelLimitPerDay } = this.rules
    const hasWaited = this.#sandbox.now() - order.publishedAt > cancelFreeWaitSeconds * 1000
    const isCountedWithdrawal = !hasWaited || order.bids.length >= cancelFreeBidThreshold
    const counted = this.of(userId).filter((each) => each.isCountedWithdrawal && this.#isToday(each.endedAt))
    if (isCountedWithdrawal && counted.length >= cancelLimitPerDay)
      throw new ApiError(409, `每天最多取消${cancelLimitPerDay}次，今天的次数已用完`)
    return this.#end(order, 'CANCELED', isCountedWithdrawal)
  }

  /** Ends the orders whose time is over. They stay ended even when the request at hand is refused. */
  keepTime(): void {
    const due = this.#open('open').filter(({ expireAt }) => expireAt <= this.#sandbox.now())
    for (const order of due) this.#sandbox.world.apart(() => this.#end(order, 'EXPIRED'))
  }

  // Bidding and choosing

  bid(id: string, companionId: string, words: BidWords): InviteBid {
    const order = this.find(id)
    if (!order) throw notFound()
    const skill = skillFor(this.#sandbox, order, companionId)
    const reason = blockReasonOf(this.#sandbox, order, companionId)
    if (reason !== undefined || !skill) throw new ApiError(409, reason ?? '')
    const { introduction, voiceUrl, voiceSeconds } = skill.published
    const bid = {
      ...(words.type === 'QUICK'
        ? { type: words.type, message: introduction, voiceUrl, voiceSeconds }
        : words),
      id: `${id}-bid-${order.bids.length + 1}`,
      companionId,
      companionSkillId: skill.id,
    }
    this.#notices.bidCreated(this.#orders.update(id, { bids: [...order.bids, bid] }), bid)
    return bid
  }

  /** What was frozen pays the companion, who can begin at once. */
  choose(id: string, userId: string, bidId: string): InviteOrder {
    const order = this.#ownOpen(id, userId)
    const bid = order.bids.find((each) => each.id === bidId)
    if (!bid) throw new ApiError(404, '抢单记录不存在')
    const { companionId, companionSkillId } = bid
    const terms = { ...order.terms, companionId, companionSkillId }
    refuseUnfit(this.#sandbox, userId, terms)
    this.#release(order)
    const { id: serviceOrderId } = this.#sandbox
      .service(Orders)
      .open(userId, terms, order.clientRequestId, order)
    const chosen = { status: 'SELECTED', chosenBidId: bidId, serviceOrderId } as const
    const next = this.#orders.update(id, { ...chosen, endedAt: this.#sandbox.now() })
    this.#notices.bidSelected(next, bid)
    return next
  }

  #end(order: InviteOrder, status: InviteEnding, isCountedWithdrawal = false): InviteOrder {
    this.#release(order)
    const endedAt = this.#sandbox.now()
    const next = this.#orders.update(order.id, { status, isCountedWithdrawal, endedAt })
    this.#notices.ended(next, status)
    return next
  }

  /** Gives back all that the order held. */
  #release(order: InviteOrder): void {
    this.#diamonds.unfreeze(order.userId, purpose(order))
    if (order.couponId !== '') this.#sandbox.service(Coupons).giveBack(order.couponId, order.publishedAt)
  }

  #ownOpen(id: string, userId: string): InviteOrder {
    const order = this.find(id)
    if (order?.userId !== userId) throw notFound()
    if (!isOpenInvite(order)) throw new ApiError(409, '约单状态已更新，请刷新后再试')
    return order
  }

  #isToday(time: number): boolean {
    const [day, today] = [time, this.#sandbox.now()].map((each) => localTime(each).slice(0, 10))
    return day === today
  }

  get #diamonds(): Diamonds {
    return this.#sandbox.service(Diamonds)
  }
}

export const notFound = () => new ApiError(404, '约单不存在')

const purpose = ({ id, terms }: InviteOrder) => ({
  scene: 'INVITE_ORDER',
  title: `约单：${terms.serviceItemName}`,
  bizId: id,
})
