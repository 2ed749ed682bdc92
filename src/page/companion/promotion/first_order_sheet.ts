import type { Route } from '../../../lib_base/routers/route'
import type { CompanionSkillPromotionOptions } from '../../../model/companion/companion_skill_promotion_draft'
import { showCompanionSinglePickerSheet } from '../companion_single_picker_sheet'

/** Without an amount the companion wants no discount. */
export interface CompanionSkillFirstOrderPromotionPickerResult {
  readonly amount?: number
}

/** Asks what a buyer's first order costs less. Nothing when the companion leaves it as it is. */
export const showCompanionSkillFirstOrderPromotionPickerSheet = (
  { firstOrderDiscountAmounts }: CompanionSkillPromotionOptions,
  current: number | undefined,
  page?: Route,
): Promise<CompanionSkillFirstOrderPromotionPickerResult | undefined> =>
  showCompanionSinglePickerSheet<CompanionSkillFirstOrderPromotionPickerResult>({
    title: '首单优惠',
    pickerKey: 'companion_skill_first_order_picker',
    items: [{}, ...firstOrderDiscountAmounts.map((amount) => ({ amount }))],
    isChosen: ({ amount }) => amount === current,
    labelOf: ({ amount }) => (amount === undefined ? '不设置' : `- ${amount}钻`),
    page,
  })
