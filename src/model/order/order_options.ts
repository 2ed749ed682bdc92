import type { CompanionSpaceProfileResp } from '../companion_space/companion_space_profile_resp'
import { OrderConfirmServiceOption } from './order_confirm_route_args'
import type { OrderQuoteResp } from './order_quote_models'

/** What can be ordered in a space, as the page that confirms an order offers it. */
export const orderOptionsOf = (space: CompanionSpaceProfileResp): readonly OrderConfirmServiceOption[] =>
  space.orderableServiceItems.map((item) => {
    const { companionSkillId, priceText, promotionText, canOrder } = item
    const skill = space.skillById(companionSkillId)
    return new OrderConfirmServiceOption({
      companionSkillId,
      skillName: skill?.skillName ?? '',
      skillIconUrl: skill?.iconUrl ?? '',
      serviceItemId: item.id,
      serviceItemName: item.name,
      serviceItemDescription: item.description,
      unitPriceDiamond: item.unitPriceDiamond,
      unitTemplateId: item.unitTemplateId,
      unitTemplateName: item.unitTemplateName,
      priceText,
      promotionText,
      canOrder,
    })
  })

/** The service that a quote is for. */
export const optionOfQuote = (quote: OrderQuoteResp): OrderConfirmServiceOption =>
  new OrderConfirmServiceOption({ ...quote, priceText: '', promotionText: '', canOrder: true })

/** One option a service: a newer one takes the place of the older. What can't be ordered is left out. */
export function mergeOptions(
  ...options: readonly OrderConfirmServiceOption[]
): readonly OrderConfirmServiceOption[] {
  const orderable = options.filter(({ isOrderable }) => isOrderable)
  return [...new Map(orderable.map((option) => [option.serviceItemId.trim(), option])).values()]
}
