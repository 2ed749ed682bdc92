import { forwardPath, LineIcon } from '../../common/icons/line_icon'
import css from './pieces.module.css'

interface SkillTapRowProps {
  readonly title: string
  readonly subtitle?: string
  /** '' shows that nothing is set. */
  readonly value: string
  readonly dataKey: string
  readonly valueKey?: string
  readonly onTap: () => void
}

/** A row of a skill's card: what it is about, what is set, and a way to change it. */
export const SkillTapRow = ({ title, subtitle, value, dataKey, valueKey, onTap }: SkillTapRowProps) => (
  <button type="button" class={css.row} data-ink="" data-key={dataKey} onClick={() => onTap()}>
    <span class={css.about}>
      {title}
      {subtitle && <small>{subtitle}</small>}
    </span>
    <span class={css.value} data-missing={value.trim() === '' || undefined} data-key={valueKey}>
      {value.trim() || '未设置'}
    </span>
    <LineIcon path={forwardPath} size={18} />
  </button>
)
