import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Coupons, type Purchase } from '../coupons/coupons'
import type { Terms } from '../orders/order'
import type { InviteRules, InviteWish } from './invite_order'
import { type Choice, findChoice } from './menu'

export interface InvitePrice {
  readonly choice: Choice
  readonly terms: Terms
  /** What decides which coupons can be used. */
  readonly purchase: Purchase
}

/** What a wish costs. It is refused where the publisher would get less than was asked for. */
export function priceOfWish(
  sandbox: Sandbox,
  userId: string,
  wish: InviteWish,
  { maxQuantity, maxRemarkLength }: InviteRules,
): InvitePrice {
  const choice = findChoice(wish)
  const { quantity, couponId, remark } = wish
  if (!choice) throw new ApiError(404, '约单选项已更新，请重新选择')
  if (!Number.isInteger(quantity) || quantity < 1 || quantity > maxQuantity)
    throw new ApiError(400, `下单数量为1到${maxQuantity}`)
  if (remark.length > maxRemarkLength) throw new ApiError(400, `备注最多${maxRemarkLength}字`)

  const { skill, service, price } = choice
  const purchase = { companionId: '', amount: price.diamondAmount * quantity, offer: 0 }
  const coupon = sandbox.service(Coupons).findUsable(userId, couponId, purchase)
  if (couponId !== '' && !coupon) throw new ApiError(409, '优惠券已不可用，请重新选择')
  const terms = {
    companionId: '',
    companionSkillId: '',
    skillId: skill.id,
    serviceItemId: service.levelTwoId,
    serviceItemName: service.levelTwoName,
    unitPrice: price.diamondAmount,
    unitName: skill.unit,
    quantity,
    bonusQuantity: 0,
    payable: purchase.amount - Math.min(purchase.amount, coupon?.discount ?? 0),
    couponId,
  }
  return { choice, terms, purchase }
}
