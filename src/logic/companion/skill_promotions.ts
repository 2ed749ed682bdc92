import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CompanionSkillDetailResp } from '../../model/companion/companion_skill_detail_resp'
import type {
  CompanionSkillBonusRuleDraft,
  CompanionSkillPromotionDraft,
  CompanionSkillPromotionOptions,
} from '../../model/companion/companion_skill_promotion_draft'

/** A skill that is being edited. */
export interface EditedSkill {
  readonly skill: CompanionSkillDetailResp | undefined
  change(changes: Partial<CompanionSkillDetailResp>): void
}

const notOffered = '满赠优惠规则不在可选范围内'

/** The discounts on a skill. What the platform doesn't allow changes nothing, and the companion reads why. */
export class SkillPromotions {
  constructor(private readonly edited: EditedSkill) {}

  /** Without an amount there is no discount. */
  setFirstOrderAmount(amount?: number): void {
    this.#change(({ firstOrderDiscountAmounts }, config) => {
      if (amount === undefined) return config.copyWith({ clearFirstOrderDiscount: true })
      if (amount <= 0) return '请选择正确的首单优惠金额'
      if (!firstOrderDiscountAmounts.includes(amount)) return '首单优惠金额不在可选范围内'
      return config.copyWith({ firstOrderDiscountAmount: amount })
    })
  }

  /** In the place of the rule at the index; without one as a new rule. */
  upsertBonusRule(rule: CompanionSkillBonusRuleDraft, index?: number): void {
    const { reachCount, giftCount } = rule
    this.#change(({ bonusReachCounts, bonusGiftCounts, maxBonusRuleCount }, config) => {
      const others = config.bonusRules.filter((_, at) => at !== index)
      if (!rule.isUsable) return '满赠优惠需满足满单数大于赠送数'
      if (!bonusReachCounts.includes(reachCount) || !bonusGiftCounts.includes(giftCount)) return notOffered
      if (index !== undefined && !config.bonusRules[index]) return '满赠优惠不存在'
      if (index === undefined && others.length >= maxBonusRuleCount)
        return `满赠优惠最多配置${maxBonusRuleCount}条`
      if (others.some((other) => other.reachCount === reachCount)) return '满赠优惠门槛不能重复'
      const bonusRules = [...others, rule].sort((a, b) => a.reachCount - b.reachCount)
      return config.copyWith({ bonusRules })
    })
  }

  removeBonusRule(index: number): void {
    this.#change((_, config) =>
      config.bonusRules[index]
        ? config.copyWith({ bonusRules: config.bonusRules.toSpliced(index, 1) })
        : '满赠优惠不存在',
    )
  }

  #change(
    decide: (
      options: CompanionSkillPromotionOptions,
      config: CompanionSkillPromotionDraft,
    ) => CompanionSkillPromotionDraft | string,
  ): void {
    const { skill } = this.edited
    if (!skill) return
    const decision = decide(skill.promotionOptions, skill.promotionConfig)
    if (typeof decision === 'string') AppToast.show(decision)
    else this.edited.change({ promotionConfig: decision })
  }
}
