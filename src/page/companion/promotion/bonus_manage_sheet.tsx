/*
 * Lists a skill's bonus rules in a bottom sheet and reports what the companion wants done, without
 * changing a rule itself. Each button closes the sheet's route with an action, and that action
 * settles the promise the caller holds; applying it is up to the caller. A rule is named by its
 * position in the `rules` array that was passed in, so an index means something only against that
 * same array.
 */
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type {
  CompanionSkillBonusRuleDraft,
  CompanionSkillPromotionOptions,
} from '../../../model/companion/companion_skill_promotion_draft'
import { binPath, LineIcon } from '../../common/icons/line_icon'
import { PickerHeader } from '../../common/picker/picker_header'
import css from './bonus_sheets.module.css'

/** What a companion wants to do with their rules. */
export type CompanionSkillBonusPromotionManageAction =
  { readonly type: 'add' } | { readonly type: 'edit' | 'delete'; readonly index: number }

interface BonusManageProps {
  readonly options: CompanionSkillPromotionOptions
  readonly rules: readonly CompanionSkillBonusRuleDraft[]
}

/** Shows the rules of a skill. Nothing when the companion leaves them as they are. */
export const showCompanionSkillBonusPromotionManageSheet = (
  options: CompanionSkillPromotionOptions,
  rules: readonly CompanionSkillBonusRuleDraft[],
  page?: Route,
): Promise<CompanionSkillBonusPromotionManageAction | undefined> =>
  XDialog.showBottomSheet<CompanionSkillBonusPromotionManageAction>({
    page,
    // Options and rules are captured when the sheet is asked for. A list that the caller replaces
    // afterwards doesn't reach a sheet that is already open.
    builder: () => <BonusManageSheet options={options} rules={rules} />,
  })

/**
 * Adding is offered only while there is room: with a maximum of 3, two rules still show 新增 and
 * three don't. Changing and deleting stay possible at the limit, so a companion can always make
 * room again.
 */
function BonusManageSheet({ options, rules }: BonusManageProps) {
  const route = useRoute()
  // Without a route around the sheet a tap does nothing, as there is nobody to answer.
  const answer = (action: CompanionSkillBonusPromotionManageAction) => route?.close(action)
  return (
    <XBottomDialogSheet
      surfaceKey="companion_skill_bonus_manage_sheet"
      headerPadding={{ left: 8, top: 20, right: 8 }}
      header={
        <PickerHeader
          title="满赠优惠"
          confirmKey="companion_skill_bonus_manage_add"
          confirmText={rules.length < options.maxBonusRuleCount ? '新增' : ''}
          onConfirm={() => answer({ type: 'add' })}
        />
      }
    >
      {rules.length === 0 && <p class={css.nothing}>暂未设置满赠优惠</p>}
      <ul class={css.rules}>
        {rules.map(({ reachCount, giftCount }, index) => (
          <li key={index} class={css.rule}>
            <button
              type="button"
              class={css.edit}
              data-ink=""
              data-key={`companion_skill_bonus_manage_rule_${index}`}
              onClick={() => answer({ type: 'edit', index })}
            >
              满{reachCount}单赠{giftCount}单
            </button>
            <button
              type="button"
              class={css.delete}
              aria-label={`删除满${reachCount}单赠${giftCount}单`}
              data-key={`companion_skill_bonus_manage_delete_${index}`}
              onClick={() => answer({ type: 'delete', index })}
            >
              <LineIcon path={binPath} size={20} />
            </button>
          </li>
        ))}
      </ul>
    </XBottomDialogSheet>
  )
}
