import { LineIcon } from '../icons/line_icon'
import css from './explain_button.module.css'

interface ExplainButtonProps {
  readonly dataKey: string
  readonly onTap: () => void
}

/** Explains, from a page's bar, how that page is meant. */
export const ExplainButton = ({ dataKey, onTap }: ExplainButtonProps) => (
  <button type="button" class={css.button} data-key={dataKey} onClick={() => onTap()}>
    <LineIcon path="M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 7.5v5.5M12 16.5v.1" size={18} />
    说明
  </button>
)
