/*
 * Opens the promotion sheets and the help dialog with fixed data, so that they can be tried by
 * hand. Each entry gives its promise to `tell`, which shows the answer in a toast once the dialog
 * has closed.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import {
  CompanionSkillPromotionDraft,
  CompanionSkillPromotionOptions,
} from '../../../model/companion/companion_skill_promotion_draft'
import { showCompanionSkillBonusPromotionManageSheet } from './bonus_manage_sheet'
import { showCompanionSkillBonusPromotionPickerSheet } from './bonus_picker_sheet'
import { showCompanionSkillFirstOrderHelpDialog } from './first_order_help_dialog'
import { showCompanionSkillFirstOrderPromotionPickerSheet } from './first_order_sheet'

/**
 * An empty object leaves the choices to the defaults of `fromJson`.
 */
const options = CompanionSkillPromotionOptions.fromJson({})
const { bonusRules } = CompanionSkillPromotionDraft.fromJson({
  bonusRules: [
    { reachCount: 3, giftCount: 1 },
    { reachCount: 6, giftCount: 4 },
  ],
})
/**
 * An undefined answer, as from a sheet left without a choice, shows as 结果：undefined.
 */
const tell = async (result: Promise<unknown>) => AppToast.show(`结果：${JSON.stringify(await result)}`)

export const samples: SampleGroup = {
  title: '技能优惠',
  samples: [
    { name: '首单优惠', open: () => tell(showCompanionSkillFirstOrderPromotionPickerSheet(options, 20)) },
    { name: '首单优惠说明', open: () => tell(showCompanionSkillFirstOrderHelpDialog()) },
    {
      name: '满赠优惠',
      // Starts the wheels from the second rule, 6 orders with 4 free.
      open: () => tell(showCompanionSkillBonusPromotionPickerSheet(options, bonusRules[1])),
    },
    {
      name: '满赠优惠列表',
      open: () => tell(showCompanionSkillBonusPromotionManageSheet(options, bonusRules)),
    },
    {
      name: '还没有满赠优惠',
      // With no rules the empty text stands above the empty list.
      open: () => tell(showCompanionSkillBonusPromotionManageSheet(options, [])),
    },
  ],
}
