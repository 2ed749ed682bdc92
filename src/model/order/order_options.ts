import type { CompanionSpaceProfileResp } from '../companion_space/companion_space_profile_resp'
import { OrderConfirmServiceOption } from './order_confirm_route_args'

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
