import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { Gender } from '../../../model/user/user_enums'
import css from './gender_cards.module.css'

const genders = {
  male: { label: '男生', selected: 'male_selected_icon', unselected: 'male_icon' },
  female: { label: '女生', selected: 'female_icon', unselected: 'female_unselected_icon' },
}

interface GenderCardsProps {
  readonly selected: Gender | undefined
  readonly onSelect: (gender: 'male' | 'female') => void
  /** "profile_setup" gives "profile_setup_gender_card_male". */
  readonly keyPrefix: string
  /** The name first, and a smaller picture below it. */
  readonly isSmall?: boolean
}

/** The two cards between which one says who one is. */
export const GenderCards = ({ selected, onSelect, keyPrefix, isSmall }: GenderCardsProps) => (
  <Radios class={css.genders} aria-label="性别" data-small={isSmall || undefined}>
    {(['male', 'female'] as const).map((gender) => (
      <Radio
        key={gender}
        class={css.gender}
        data-key={`${keyPrefix}_gender_card_${gender}`}
        data-gender={gender}
        isSelected={gender === selected}
        onClick={() => onSelect(gender)}
      >
        {/* Both looks of the picture are loaded, so that the other one is there at once. */}
        <span class={css.picture}>
          <LoadImage url={`assets/auth/profile_setup/${genders[gender].unselected}.webp`} />
          <LoadImage url={`assets/auth/profile_setup/${genders[gender].selected}.webp`} class={css.colour} />
        </span>
        {genders[gender].label}
      </Radio>
    ))}
  </Radios>
)
