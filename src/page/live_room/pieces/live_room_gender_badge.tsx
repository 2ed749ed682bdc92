/*
 * Turns a gender into a small badge, either the word or a drawn sign. Both come from one table,
 * and the gender that picks the entry also names the CSS class.
 */
import type { Gender } from '../../../model/user/user_enums'
import { LineIcon } from '../../common/icons/line_icon'
import css from './live_room_gender_badge.module.css'

const signs = {
  male: { text: '男', path: 'M14.5 9.5 20 4M14.5 4H20v5.5M10 20a6 6 0 1 0 0-12 6 6 0 0 0 0 12z' },
  female: { text: '女', path: 'M12 15v6M9 18.5h6M12 15a6 6 0 1 0 0-12 6 6 0 0 0 0 12z' },
}

interface LiveRoomGenderBadgeProps {
  readonly gender: Gender
  /** Shows the sign in place of the word. */
  readonly isIcon?: boolean
}

/** Draws nothing for a person who hasn't said. */
export function LiveRoomGenderBadge({ gender, isIcon = false }: LiveRoomGenderBadgeProps) {
  if (gender === 'unknown') return null
  // The return above leaves only genders that `signs` holds. The drawn sign has no text, so the
  // word becomes its label.
  const { text, path } = signs[gender]
  if (!isIcon) return <span class={`${css.word} ${css[gender]}`}>{text}</span>
  return (
    <span
      class={`${css.icon} ${css[gender]}`}
      data-key="live_room_profile_gender_badge"
      role="img"
      aria-label={text}
    >
      <LineIcon path={path} size={13} />
    </span>
  )
}
