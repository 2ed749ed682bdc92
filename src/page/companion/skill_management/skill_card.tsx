import type { CompanionSkillManagementLogic } from '../../../logic/companion/companion_skill_management_logic'
import type { CompanionManageSkillItem } from '../../../model/companion/companion_manage_overview_resp'
import { companionSkillReviews } from '../../../model/companion/companion_status'
import { PillSwitch } from '../../common/buttons/pill_switch'
import { LineIcon } from '../../common/icons/line_icon'
import pieces from '../pieces/pieces.module.css'
import css from './skill_card.module.css'
import { CompanionSkillCover } from './skill_cover'

interface CompanionSkillCardProps {
  readonly logic: CompanionSkillManagementLogic
  readonly skill: CompanionManageSkillItem
  readonly index: number
}

/** One of the companion's skills: a way to change it, and a switch that hides it from buyers. */
export function CompanionSkillCard({ logic, skill, index }: CompanionSkillCardProps) {
  const { id, skillName, canToggleVisibility } = skill
  const isShown = skill.visibilityStatus === 'onShelf'
  const { mark = isShown ? shown : hidden, canManage } = companionSkillReviews[skill.contentReviewStatus]
  return (
    <article class={`${pieces.card} ${css.card}`} data-sort={index} data-key={`skill_item_${id}`}>
      <button
        type="button"
        class={css.area}
        data-ink=""
        data-key={`skill_card_tap_area_${id}`}
        onClick={() => void logic.openSkillDetail(skill)}
      >
        <CompanionSkillCover skill={skill} />
        <span class={css.facts}>
          <b data-key={`skill_name_${id}`}>{skillName}</b>
          <small data-key={`skill_service_summary_${id}`}>{skill.managementSummaryText}</small>
          <span class={css.state}>
            {canManage && (
              <span class={css.manage} data-key={`skill_manage_button_${id}`}>
                <LineIcon path={slidersPath} size={14} />
                管理技能
              </span>
            )}
            <span style={{ color: mark.color }}>{mark.label}</span>
          </span>
        </span>
      </button>
      {canToggleVisibility && (
        <PillSwitch
          value={isShown}
          onChanged={
            logic.isVisibilitySubmitting(id)
              ? undefined
              : (visible) => void logic.toggleSkillVisibility(skill, visible)
          }
          width={40}
          height={20}
          thumbSize={14}
          label={`公开${skillName}`}
          dataKey={`skill_visibility_switch_${id}`}
        />
      )}
    </article>
  )
}

const slidersPath =
  'M4 7h8M18 7h2M4 17h2M12 17h8M15 4.5a2.5 2.5 0 1 1 0 5 2.5 2.5 0 0 1 0-5zM9 14.5a2.5 2.5 0 1 1 0 5 2.5 2.5 0 0 1 0-5z'

const shown = { label: '公开', color: '#23c562' }
const hidden = { label: '隐藏', color: '#a9aeb5' }
