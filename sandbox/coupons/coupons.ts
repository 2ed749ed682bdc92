import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

/** Takes diamonds off one order. */
export interface Coupon {
  readonly id: string
  readonly userId: string
  readonly templateId: string
  readonly title: string
  readonly couponType: 'NEW_USER' | 'COMPANION_EXCLUSIVE' | 'THRESHOLD_DISCOUNT'
  readonly discount: number
  /** What the order must cost at least. */
  readonly threshold: number
  /** The one companion that it is for; empty when it is for all. */
  readonly companionId: string
  /** Epoch milliseconds. */
  readonly effectiveAt: number
  readonly expireAt: number
  /** The order that has it; empty while it is free. */
  readonly orderId: string
  /** 0 while the order isn't paid. */
  readonly usedAt: number
  /** Set when it was taken back. */
  readonly revokeReason: string
}

/** In which of its owner's lists a coupon with this status stands. */
export const couponLists = {
  AVAILABLE: 'open',
  LOCKED: 'open',
  USED: 'past',
  EXPIRED: 'past',
  REVOKED: 'past',
} as const
type CouponStatus = keyof typeof couponLists

/** What a coupon would be used for. */
export interface Purchase {
  readonly companionId: string
  readonly amount: number
  /** What a first order costs less. A coupon takes the place of this discount. */
  readonly offer: number
}

const DAY = 86_400_000

/** Who has which coupons. Everybody finds some to begin with. */
export class Coupons {
  readonly #sandbox: Sandbox
  readonly #coupons: Table<Coupon>
  readonly #of

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#coupons = sandbox.world.table('coupons')
    this.#of = this.#coupons.index(({ userId }) => userId)
  }

  /** The newest first. */
  of(userId: string): readonly Coupon[] {
    if (this.#of(userId).length === 0) for (const gift of this.#welcome(userId)) this.issue(userId, gift)
    return this.#of(userId).toReversed()
  }

  issue(
    userId: string,
    gift: Pick<Coupon, 'templateId' | 'title' | 'couponType' | 'discount'> & Partial<Coupon>,
  ): Coupon {
    const now = this.#sandbox.now()
    const coupon: Coupon = {
      threshold: 0,
      companionId: '',
      effectiveAt: now,
      expireAt: now + 30 * DAY,
      orderId: '',
      usedAt: 0,
      revokeReason: '',
      ...gift,
      id: `coupon-${this.#coupons.nextNumber()}`,
      userId,
    }
    this.#coupons.set(coupon.id, coupon)
    return coupon
  }

  statusOf({ orderId, usedAt, revokeReason, expireAt }: Coupon): CouponStatus {
    if (usedAt > 0) return 'USED'
    if (orderId !== '') return 'LOCKED'
    if (revokeReason !== '') return 'REVOKED'
    return expireAt <= this.#sandbox.now() ? 'EXPIRED' : 'AVAILABLE'
  }

  scopeText({ companionId, threshold }: Coupon): string {
    const name = this.#sandbox.service(Accounts).find(companionId)?.nickname
    if (threshold > 0) return `${name ? `预约${name}` : '全部陪玩服务'}满${threshold}钻可用`
    return name ? `仅限预约${name}` : '全部陪玩服务可用'
  }

  /** Why a coupon that is free can't be used for this; undefined when it can. */
  reasonAgainst(
    coupon: Coupon,
    { companionId, amount, offer }: Purchase,
  ): { code: string; text: string } | undefined {
    if (coupon.effectiveAt > this.#sandbox.now()) return { code: 'NOT_EFFECTIVE', text: '还没到使用时间' }
    if (coupon.companionId !== '' && coupon.companionId !== companionId) {
      return { code: 'OUT_OF_SCOPE', text: this.scopeText(coupon) }
    }
    if (amount < coupon.threshold) {
      return { code: 'BELOW_THRESHOLD', text: `还差${coupon.threshold - amount}钻可用` }
    }
    return coupon.discount > offer ? undefined : { code: 'BETTER_OFFER', text: '首单优惠更划算' }
  }

  /** The free ones, in two lists: what can be used for this, the best first, and what can't, with the reason. */
  preview(userId: string, purchase: Purchase): object {
    const free = this.of(userId)
      .filter((coupon) => this.statusOf(coupon) === 'AVAILABLE')
      .map((coupon) => ({ coupon, reason: this.reasonAgainst(coupon, purchase) }))
      .toSorted((a, b) => b.coupon.discount - a.coupon.discount)
    const available = free.filter(({ reason }) => !reason)
    return {
      availableCoupons: available.map(({ coupon }) => this.show(coupon)),
      unavailableCoupons: free.flatMap(({ coupon, reason }) =>
        reason ? [{ ...this.show(coupon), reasonCode: reason.code, reasonText: reason.text }] : [],
      ),
      bestCouponId: available[0]?.coupon.id ?? null,
    }
  }

  /** As the app reads it. */
  show(coupon: Coupon): object {
    const { id, templateId, title, couponType, discount, threshold, usedAt, revokeReason } = coupon
    return {
      id,
      templateId,
      title,
      couponType,
      status: this.statusOf(coupon),
      discountAmountDiamond: discount,
      thresholdAmountDiamond: threshold || null,
      scopeText: this.scopeText(coupon),
      effectiveAt: localTime(coupon.effectiveAt),
      expireAt: localTime(coupon.expireAt),
      usedAt: usedAt > 0 ? localTime(usedAt) : '',
      revokeReason,
    }
  }

  /** The coupon, if the user can use it for this. */
  findUsable(userId: string, id: string, purchase: Purchase): Coupon | undefined {
    const coupon = this.#coupons.get(id)
    const isFree = coupon?.userId === userId && this.statusOf(coupon) === 'AVAILABLE'
    return isFree && !this.reasonAgainst(coupon, purchase) ? coupon : undefined
  }

  /** Keeps the coupon for an invite order while that waits for a companion. */
  lock(id: string, orderId: string): void {
    this.#coupons.update(id, { orderId })
  }

  /** Spends the coupon on an order that is paid. */
  use(id: string, orderId: string): void {
    this.#coupons.update(id, { orderId, usedAt: this.#sandbox.now() })
  }

  /** Frees the coupon when its order has come to nothing. It has as much time left as when it was taken. */
  giveBack(id: string, takenAt: number): void {
    const expireAt = (this.#coupons.get(id)?.expireAt ?? 0) + this.#sandbox.now() - takenAt
    this.#coupons.update(id, { orderId: '', usedAt: 0, expireAt })
  }

  #welcome(userId: string) {
    const [favourite = ''] = residentIds(this.#sandbox.service(Accounts)).filter((id) => id !== userId)
    return [
      {
        templateId: 'favourite',
        title: '人气陪玩专属券',
        couponType: 'COMPANION_EXCLUSIVE',
        discount: 12,
        companionId: favourite,
      },
      {
        templateId: 'threshold',
        title: '畅玩满减券',
        couponType: 'THRESHOLD_DISCOUNT',
        discount: 15,
        threshold: 100,
      },
      { templateId: 'welcome', title: '新人见面礼', couponType: 'NEW_USER', discount: 5 },
    ] as const
  }
}
