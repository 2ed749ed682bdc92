import type { Route } from '../../../lib_base/routers/route'
import type { SkillPromotions } from '../../../logic/companion/skill_promotions'
import type { CompanionSkillDetailResp } from '../../../model/companion/companion_skill_detail_resp'
import pieces from '../pieces/pieces.module.css'
import { SkillTapRow } from '../pieces/skill_tap_row'
import { showCompanionSkillBonusPromotionManageSheet } from '../promotion/bonus_manage_sheet'
import { showCompanionSkillBonusPromotionPickerSheet } from '../promotion/bonus_picker_sheet'
import { showCompanionSkillFirstOrderPromotionPickerSheet } from '../promotion/first_order_sheet'

interface PromotionCardProps {
  readonly promotions: SkillPromotions
  readonly skill: CompanionSkillDetailResp
  readonly route: Route
}

/** What buyers of a skill save. */
export function PromotionCard(props: PromotionCardProps) {
  const { firstOrderDiscountAmount: amount, bonusRules } = props.skill.promotionConfig
  const rules = bonusRules.map(({ reachCount, giftCount }) => `满${reachCount}单赠${giftCount}单`)
  return (
    <div class={pieces.card} data-key="companion_skill_detail_promotion_card">
      <SkillTapRow
        title="首单优惠"
        subtitle="优惠大于50钻，有机会上首页推荐"
        value={amount === undefined ? '' : `立减${amount}钻`}
        dataKey="companion_skill_first_order_promotion_row"
        onTap={() => void pickFirstOrderAmount(props)}
      />
      <SkillTapRow
        title="满赠优惠"
        value={rules.join('，')}
        dataKey="companion_skill_bonus_promotion_row"
        onTap={() => void changeBonusRules(props)}
      />
    </div>
  )
}

async function pickFirstOrderAmount({ promotions, skill, route }: PromotionCardProps): Promise<void> {
  const { promotionOptions, promotionConfig } = skill
  const current = promotionConfig.firstOrderDiscountAmount
  const picked = await showCompanionSkillFirstOrderPromotionPickerSheet(promotionOptions, current, route)
  if (picked) promotions.setFirstOrderAmount(picked.amount)
}

async function changeBonusRules({ promotions, skill, route }: PromotionCardProps): Promise<void> {
  const { promotionOptions: options, promotionConfig } = skill
  const rules = promotionConfig.bonusRules
  const action =
    rules.length === 0
      ? ({ type: 'add' } as const)
      : await showCompanionSkillBonusPromotionManageSheet(options, rules, route)
  if (!action) return
  if (action.type === 'delete') return promotions.removeBonusRule(action.index)
  const index = action.type === 'edit' ? action.index : undefined
  const before = index === undefined ? undefined : rules[index]
  const rule = await showCompanionSkillBonusPromotionPickerSheet(options, before, route)
  if (rule) promotions.upsertBonusRule(rule, index)
}
