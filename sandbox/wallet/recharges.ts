import { randomBytes } from 'node:crypto'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Diamonds, fenPerDiamond } from './diamonds'

const DAILY_LIMIT = 5000
/** A payment app's notice takes its time, and more when the user never came back from there. */
const NOTICE_MS = 2_000
const LATE_NOTICE_MS = 10_000

export const channels = {
  wechat: { payType: 'WECHAT_APP', displayName: '微信支付', icon: 'wechat' },
  alipay: { payType: 'ALIPAY_APP', displayName: '支付宝', icon: 'alipay' },
} as const
export type Channel = keyof typeof channels

const tiers = [
  { diamonds: 60, gift: 0 },
  { diamonds: 300, gift: 0 },
  { diamonds: 680, gift: 20 },
  { diamonds: 1280, gift: 60 },
  { diamonds: 1980, gift: 120 },
  { diamonds: 3280, gift: 260 },
] as const
/** The diamonds that come free with a user's first purchase, if that is the smallest tier. */
const FIRST_GIFT = 30

export interface Offer {
  readonly id: string
  readonly diamonds: number
  readonly gift: number
  readonly fen: number
  readonly isFirst: boolean
}

/** Why an order with this status can't be paid any more; null where it can, or is. */
export const whyClosed = { WAIT_PAY: null, PAID: null, CLOSED: '订单已关闭' } as const

export interface Recharge {
  readonly id: string
  readonly userId: string
  readonly clientRequestId: string
  readonly offer: Offer
  readonly channel: Channel
  /** Who knows it may pay. */
  readonly sign: string
  readonly status: keyof typeof whyClosed
  /** In the payment app; the diamonds come with its notice. */
  readonly paidAt?: number
  readonly noticeAt?: number
}

/** Orders for diamonds. Each payment is credited once, together with the order's new status. */
export class Recharges {
  readonly #sandbox: Sandbox
  readonly #orders: Table<Recharge>
  readonly #ordersOf
  readonly #onTheWay

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#orders = sandbox.world.table('recharges')
    this.#ordersOf = this.#orders.index(({ userId }) => userId)
    this.#onTheWay = this.#orders.index(({ status, noticeAt }) =>
      status === 'WAIT_PAY' && noticeAt !== undefined ? 'yes' : [],
    )
    sandbox.every(500, () => this.takeNotices())
  }

  offersFor(userId: string): readonly Offer[] {
    const isNew = this.#paidBy(userId).length === 0
    return tiers.map(({ diamonds, gift }, at) => {
      const fen = diamonds * fenPerDiamond
      const isFirst = isNew && at === 0
      return { id: `diamond-${diamonds}`, diamonds, gift: isFirst ? FIRST_GIFT : gift, fen, isFirst }
    })
  }

  limitOf(userId: string) {
    const today = localTime(this.#sandbox.now()).slice(0, 10)
    const bought = this.#paidBy(userId)
      .filter(({ paidAt = 0 }) => localTime(paidAt).startsWith(today))
      .reduce((sum, { offer }) => sum + offer.diamonds + offer.gift, 0)
    const left = Math.max(0, DAILY_LIMIT - bought)
    return { dailyLimitDiamond: DAILY_LIMIT, todayRechargedDiamond: bought, remainingDiamond: left }
  }

  /** Asked twice with one request id, it is one order. */
  prepare(userId: string, offerId: string, channel: Channel, clientRequestId: string): Recharge {
    const open = this.#ordersOf(userId).filter(({ status }) => !whyClosed[status])
    const earlier = open.find((order) => order.clientRequestId === clientRequestId)
    if (earlier && clientRequestId !== '') return earlier

    const offer = this.offersFor(userId).find(({ id }) => id === offerId)
    if (!offer) throw new ApiError(400, '充值档位已变更，请刷新后重试')
    if (this.#sandbox.service(Accounts).find(userId)?.banInfo?.banRecharge) {
      throw new ApiError(403, '当前账号暂不可充值')
    }
    if (this.limitOf(userId).remainingDiamond < offer.diamonds + offer.gift) {
      throw new ApiError(409, '已超过今日充值上限')
    }
    // Closes the orders that weren't paid, so that nobody pays for two when they want one.
    for (const { id, paidAt } of open) if (!paidAt) this.#orders.update(id, { status: 'CLOSED' })
    const id = `R${this.#sandbox.now()}${this.#orders.nextNumber()}`
    const sign = randomBytes(20).toString('hex')
    this.#orders.set(id, { id, userId, clientRequestId, offer, channel, sign, status: 'WAIT_PAY' })
    return this.#orders.get(id)!
  }

  of(userId: string, id: string): Recharge {
    const order = this.#orders.get(id)
    if (order?.userId !== userId) throw new ApiError(404, '充值订单不存在')
    return order
  }

  /** For the payment app, which knows the order by its sign. */
  signed(id: string, sign: string): Recharge {
    const order = this.#orders.get(id)
    if (!order || order.sign !== sign) throw new ApiError(404, '支付订单不存在')
    return order
  }

  /** The user pays in the payment app. A second time changes nothing. */
  pay({ id, status, paidAt }: Recharge, isLate = false): void {
    const refusal = whyClosed[status]
    if (refusal) throw new ApiError(409, refusal)
    const now = this.#sandbox.now()
    if (!paidAt)
      this.#orders.update(id, { paidAt: now, noticeAt: now + (isLate ? LATE_NOTICE_MS : NOTICE_MS) })
  }

  #paidBy(userId: string): readonly Recharge[] {
    return this.#ordersOf(userId).filter(({ paidAt }) => paidAt !== undefined)
  }

  /** Credits what was paid. The back end does it by itself, again and again. */
  takeNotices(): void {
    const now = this.#sandbox.now()
    for (const { id, userId, offer, noticeAt = 0 } of this.#onTheWay('yes')) {
      if (noticeAt > now) continue
      this.#orders.update(id, { status: 'PAID' })
      const purpose = { scene: 'RECHARGE', title: '钻石充值', bizId: id }
      this.#sandbox.service(Diamonds).add(userId, offer.diamonds + offer.gift, purpose)
    }
  }
}
