/*
 * Draws a small button that reports a tap and, while loading, shows a spinner beside its text.
 */
import { Spinner } from '../../lib_base/widgets/basic/spinner'
import css from './order_pill.module.css'

interface OrderPillProps {
  readonly text: string
  /** Grey when left out. */
  readonly look?: 'filled' | 'outlined'
  /**
   * Also disables the button, whatever disabled says, so a second tap can't start the action
   * again.
   */
  readonly isLoading?: boolean
  readonly disabled?: boolean
  readonly dataKey: string
  /**
   * Goes on the spinner, so it matters only while isLoading is set.
   */
  readonly loadingKey?: string
  readonly onTap: () => void
}

/** A button for something that can be done with an order. */
export const OrderPill = ({ text, look, isLoading, disabled, onTap, ...keys }: OrderPillProps) => (
  <button
    type="button"
    class={css.pill}
    data-look={look}
    data-ink=""
    data-key={keys.dataKey}
    aria-busy={isLoading}
    disabled={isLoading || disabled}
    onClick={() => onTap()}
  >
    {isLoading && <Spinner size={12} dataKey={keys.loadingKey} />}
    {text}
  </button>
)
