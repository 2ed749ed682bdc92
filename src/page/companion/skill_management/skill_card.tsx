import type { CompanionSkillManagementLogic } from '../../../logic/companion/companion_skill_management_logic'
import type { CompanionManageSkillItem } from '../../../model/companion/companion_manage_overview_resp'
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
  const { id, skillName, visibilityStatus, canToggleVisibility } = skill
  const { label, color, showManageAction = true } = statusMetaOf(skill)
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
            {showManageAction && (
              <span class={css.manage} data-key={`skill_manage_button_${id}`}>
                <LineIcon path={slidersPath} size={14} />
                管理技能
              </span>
            )}
            <span style={{ color }}>{label}</span>
          </span>
        </span>
      </button>
      {canToggleVisibility && (
        <PillSwitch
          value={visibilityStatus === 'onShelf'}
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

interface StatusMeta {
  readonly label: string
  readonly color: string
  readonly showManageAction?: boolean
}

const shown: StatusMeta = { label: '公开', color: '#23c562' }
const hidden: StatusMeta = { label: '隐藏', color: '#a9aeb5' }
const inReview: Readonly<Record<string, StatusMeta>> = {
  pendingApproval: { label: '审核中', color: '#ffbb00', showManageAction: false },
  rejected: { label: '未通过', color: '#e25b5b' },
  draft: { label: '待完善', color: '#a9aeb5' },
}

const statusMetaOf = ({ contentReviewStatus, visibilityStatus }: CompanionManageSkillItem): StatusMeta =>
  inReview[contentReviewStatus] ?? (visibilityStatus === 'onShelf' ? shown : hidden)
