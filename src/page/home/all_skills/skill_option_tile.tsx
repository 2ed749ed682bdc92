/*
 * Draws one skill as a button: its icon or the first character of its name, a tag if it has one,
 * and a badge in edit mode. It reads the mode and the selection straight from AllSkillsLogic and
 * keeps nothing itself. Taps go to `tapSkill` in either mode.
 */
import { firstCharacter } from '../../../lib_base/util/characters'
import type { AllSkillsLogic } from '../../../logic/home/all_skills_logic'
import type { InterestCategoryOption } from '../../../model/companion/skill_catalogue'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './skill_option_tile.module.css'

/**
 * `keyPrefix` is put before the skill's name, so one skill can be shown in two places under
 * different data keys.
 */
interface SkillOptionTileProps {
  readonly logic: AllSkillsLogic
  readonly skill: InterestCategoryOption
  readonly keyPrefix: string
}

/** While the user chooses, its badge tells what a tap does. */
export function SkillOptionTile({ logic, skill, keyPrefix }: SkillOptionTileProps) {
  // An empty `iconUrl` leads to the letter, and an empty or absent `tagLabel` to no tag. The tag
  // is orange for `手游` and green for any other text.
  const { id, name, iconUrl, tagLabel } = skill
  const isSelected = logic.isSkillSelected(skill)
  // Outside edit mode `aria-pressed` is left out, so the button isn't announced as a toggle. On
  // the badge, `isSelected || undefined` drops `data-selected` when false; a plain false would be
  // written out as text, and a style that only looks for the attribute would match it.
  return (
    <button
      type="button"
      class={css.tile}
      data-key={keyPrefix + name}
      aria-pressed={logic.isEditing ? isSelected : undefined}
      onClick={() => logic.tapSkill(skill)}
    >
      <span class={css.picture}>
        {iconUrl === '' ? (
          <b class={css.letter}>{firstCharacter(name)}</b>
        ) : (
          <HomeNetworkImage
            url={iconUrl}
            width={58}
            height={58}
            borderRadius={10}
            placeholderStyle="poster"
            placeholderLabel={name}
            errorKeySuffix={`all_skills_${id}`}
          />
        )}
        {tagLabel && (
          <small class={css.tag} style={{ background: tagLabel === '手游' ? '#ec6a00' : '#17a552' }}>
            {tagLabel}
          </small>
        )}
        {logic.isEditing && (
          <svg
            class={css.badge}
            viewBox="0 0 20 20"
            data-selected={isSelected || undefined}
            data-key={`all_skills_badge_${name}`}
            aria-hidden="true"
          >
            <path d={isSelected ? 'M6 10h8' : 'M6 10h8M10 6v8'} />
          </svg>
        )}
      </span>
      <span class={css.name} data-key={`all_skills_option_${name}`}>
        {name}
      </span>
    </button>
  )
}
