/*
 * Draws a row as one button with icon, label, value and chevron. It keeps no state: the owner
 * supplies the text and reacts to taps. Until a value is there, the placeholder stands in and
 * data-missing marks it for the style sheet.
 */
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import css from './profile_birth_date_field_card.module.css'

interface ProfileBirthDateFieldCardProps {
  readonly dataKey: string
  readonly label: string
  /** Undefined until a day is chosen. */
  readonly value?: string
  readonly placeholder: string
  /**
   * Called without the click event.
   */
  readonly onTap: () => void
}

/** The row that shows the birthday and opens its sheet. */
export const ProfileBirthDateFieldCard = ({
  dataKey,
  label,
  value,
  placeholder,
  onTap,
}: ProfileBirthDateFieldCardProps) => (
  <button type="button" class={css.card} data-key={dataKey} data-ink="" onClick={() => onTap()}>
    <LoadImage url="assets/auth/profile_setup/birthday_icon.png" width={24} height={24} />
    <span class={css.label}>{label}</span>
    <span class={css.value} data-missing={!value || undefined}>
      {value ?? placeholder}
    </span>
    <svg class={css.chevron} viewBox="0 0 16 16" aria-hidden="true">
      <path d="M6 3.5 10.5 8 6 12.5" />
    </svg>
  </button>
)
