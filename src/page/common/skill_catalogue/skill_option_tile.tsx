import { firstCharacter } from '../../../lib_base/util/characters'
import type { InterestCategoryOption } from '../../../model/companion/skill_catalogue'
import { HomeNetworkImage } from '../images/home_network_image'
import css from './skill_option_tile.module.css'

interface SkillOptionTileProps {
  readonly skill: InterestCategoryOption
  readonly dataKey: string
  /** Starts the keys of its parts: "all_skills" gives "all_skills_option_…". */
  readonly pageKey: string
  /** While something is being chosen: whether it is this one. */
  readonly isSelected?: boolean
  /** It stands out from the others. */
  readonly isFramed?: boolean
  /** Tells what a tap does, or that the skill is chosen. */
  readonly badge?: SkillOptionBadge
  readonly onTap: () => void
}

interface SkillOptionBadge {
  /** Drawn on 20 by 20 points. */
  readonly path: string
  readonly color: string
  readonly dataKey?: string
}

/** A skill of the catalogue that can be tapped. */
export function SkillOptionTile({ skill, pageKey, isSelected, badge, ...props }: SkillOptionTileProps) {
  const { id, name, iconUrl, tagLabel } = skill
  return (
    <button
      type="button"
      class={css.tile}
      data-key={props.dataKey}
      aria-pressed={isSelected}
      data-framed={props.isFramed || undefined}
      onClick={() => props.onTap()}
    >
      <span class={css.picture}>
        {iconUrl === '' ? (
          <b class={css.letter}>{firstCharacter(name) || '技'}</b>
        ) : (
          <HomeNetworkImage
            url={iconUrl}
            width={58}
            height={58}
            borderRadius={10}
            placeholderStyle="poster"
            placeholderLabel={name}
            errorKeySuffix={`${pageKey}_${id}`}
          />
        )}
        {tagLabel && (
          <small class={css.tag} style={{ background: tagLabel === '手游' ? '#ec6a00' : '#17a552' }}>
            {tagLabel}
          </small>
        )}
        {badge && (
          <svg
            class={css.badge}
            viewBox="0 0 20 20"
            style={{ background: badge.color }}
            data-key={badge.dataKey}
            aria-hidden="true"
          >
            <path d={badge.path} />
          </svg>
        )}
      </span>
      <span class={css.name} data-key={`${pageKey}_option_${name}`}>
        {name}
      </span>
    </button>
  )
}
