/*
 * Draws one skill as a button that spans its icon, name, keywords and a forward arrow. It holds no
 * state and reports a tap through its callback, so the caller decides what opens.
 */
import type { InterestCategoryOption } from '../../model/companion/skill_catalogue'
import { forwardPath, LineIcon } from '../common/icons/line_icon'
import { HomeNetworkImage } from '../common/images/home_network_image'
import css from './search_skill_row.module.css'

interface SearchSkillRowProps {
  readonly skill: InterestCategoryOption
  readonly onTap: () => void
}

/**
 * Keywords are joined into one line, so ['A', 'B'] reads "A / B", and without keywords the line is
 * left out. The click event isn't passed on to onTap.
 */
export const SearchSkillRow = ({ skill, onTap }: SearchSkillRowProps) => (
  <button
    type="button"
    class={css.row}
    data-ink=""
    data-key={`search_skill_item_${skill.id}`}
    onClick={() => onTap()}
  >
    <HomeNetworkImage
      url={skill.iconUrl}
      width={56}
      height={56}
      borderRadius={12}
      placeholderStyle="poster"
      placeholderLabel={skill.name}
      placeholderForBlank
      errorKeySuffix={`search_skill_${skill.id}`}
    />
    <span class={css.words}>
      <b>{skill.name}</b>
      {skill.keywords.length > 0 && <span>{skill.keywords.join(' / ')}</span>}
    </span>
    <span class={css.forward}>
      <LineIcon path={forwardPath} size={18} />
    </span>
  </button>
)
