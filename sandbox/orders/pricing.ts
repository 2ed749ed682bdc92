import { Companions, type ServiceItem, type SkillOffer, unitName } from '../companions/companions'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Coupons, type Purchase } from '../coupons/coupons'
import type { Terms } from './order'

/** What a buyer asks for. There is no price in it. */
export interface Wish {
  readonly companionSkillId: string
  readonly serviceItemId: string
  readonly quantity: number
  readonly couponId: string
}

export interface Price {
  readonly terms: Terms
  readonly item: ServiceItem
  readonly offer: SkillOffer
  /** What decides which coupons can be used. */
  readonly purchase: Purchase
  readonly firstOrderDiscount: number
  readonly couponDiscount: number
}

/**
 * The one place where an order gets its price: the companion's own, less the coupon that was chosen or, without one,
 * the offer for a first order. A coupon that can't be used, or takes off less than the offer, counts as none.
 */
export function priceOf(
  sandbox: Sandbox,
  buyerId: string,
  wish: Wish,
  isFirstOrder: (companionId: string) => boolean,
): Price {
  const skill = sandbox.service(Companions).findPublishedSkill(wish.companionSkillId)
  const item = skill?.published.serviceItems.find(({ id }) => id === wish.serviceItemId)
  if (!skill || !item) throw new ApiError(404, '该服务已下架，请选择其他服务')
  const { userId: companionId, published: offer } = skill
  const { quantity } = wish
  const origin = item.unitPrice * quantity

  const isOffered = offer.firstOrderDiscount > 0 && isFirstOrder(companionId)
  const purchase = {
    companionId,
    amount: origin,
    offer: isOffered ? Math.min(origin, offer.firstOrderDiscount) : 0,
  }
  const coupon = sandbox.service(Coupons).findUsable(buyerId, wish.couponId, purchase)
  const couponDiscount = Math.min(origin, coupon?.discount ?? 0)
  const firstOrderDiscount = coupon ? 0 : purchase.offer
  const terms = {
    companionId,
    companionSkillId: skill.id,
    skillId: skill.skillId,
    serviceItemId: item.id,
    serviceItemName: item.name,
    unitPrice: item.unitPrice,
    unitName: unitName(item),
    quantity,
    bonusQuantity: bonusRuleFor(offer, quantity)?.giftCount ?? 0,
    payable: origin - couponDiscount - firstOrderDiscount,
    couponId: coupon?.id ?? '',
  }
  return { terms, item, offer, purchase, firstOrderDiscount, couponDiscount }
}

/** The rule with the highest count that the order reaches. */
export const bonusRuleFor = ({ bonusRules }: SkillOffer, quantity: number) =>
  bonusRules
    .filter(({ reachCount }) => reachCount <= quantity)
    .toSorted((a, b) => a.reachCount - b.reachCount)
    .at(-1)
