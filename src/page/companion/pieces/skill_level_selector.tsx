/*
 * Draws a skill's levels as a group of radios, or a line of text in a card when there are none.
 * The choice is held by the parent: a click only hands the level's id to `onSelect`, and the mark
 * moves once the parent renders again with a new `selectedId`.
 */
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import type { CompanionSkillLevelOption } from '../../../model/companion/companion_skill_content_draft'
import pieces from './pieces.module.css'
import css from './skill_level_selector.module.css'

interface SkillLevelSelectorProps {
  readonly options: readonly CompanionSkillLevelOption[]
  /**
   * An id that matches none of the options leaves all the radios unmarked.
   */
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
    <Radios
      class={`${pieces.card} ${css.levels}`}
      aria-label="技能等级"
      data-key="companion_skill_level_selector"
    >
      {options.map(({ id, name }) => (
        <Radio
          key={id}
          class={css.level}
          isSelected={id === selectedId}
          data-ink=""
          data-key={`companion_skill_level_option_${id}`}
          onClick={() => onSelect(id)}
        >
          {name}
        </Radio>
      ))}
    </Radios>
  )
