import type { CompanionSkillLevelOption } from '../../../model/companion/companion_skill_content_draft'
import pieces from './pieces.module.css'
import css from './skill_level_selector.module.css'

interface SkillLevelSelectorProps {
  readonly options: readonly CompanionSkillLevelOption[]
  readonly selectedId: string
  readonly onSelect: (id: string) => void
}

/** The levels that a companion may claim. */
export const SkillLevelSelector = ({ options, selectedId, onSelect }: SkillLevelSelectorProps) =>
  options.length === 0 ? (
    <p class={`${pieces.card} ${css.nothing}`} data-key="companion_skill_level_empty_card">
      暂无可选等级
    </p>
  ) : (
    <div class={`${pieces.card} ${css.levels}`} data-key="companion_skill_level_selector">
      {options.map(({ id, name }) => (
        <button
          key={id}
          type="button"
          class={css.level}
          aria-pressed={id === selectedId}
          data-ink=""
          data-key={`companion_skill_level_option_${id}`}
          onClick={() => onSelect(id)}
        >
          {name}
        </button>
      ))}
    </div>
  )
