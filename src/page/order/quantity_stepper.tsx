/*
 * Draws a number between a minus and a plus button. It keeps no count itself: a tap asks for a new
 * one, which shows once the parent passes it back as quantity.
 */
import css from './quantity_stepper.module.css'

interface QuantityStepperProps {
  readonly quantity: number
  /** Without one there is no end. */
  readonly max?: number
  readonly keyPrefix: string
  /**
   * Gets the whole new quantity, not a step. At 3 with a max of 3, plus is disabled and minus asks
   * for 2; at 1, minus is disabled.
   */
  readonly onChange: (wanted: number) => void
}

/** How many units. */
export const QuantityStepper = ({ quantity, max = Infinity, keyPrefix, onChange }: QuantityStepperProps) => (
  <div class={css.stepper}>
    <button
      type="button"
      aria-label="减少数量"
      disabled={quantity <= 1}
      data-key={`${keyPrefix}_minus`}
      onClick={() => onChange(quantity - 1)}
    >
      −
    </button>
    <b data-key={`${keyPrefix}_value`}>{quantity}</b>
    <button
      type="button"
      aria-label="增加数量"
      disabled={quantity >= max}
      data-key={`${keyPrefix}_plus`}
      onClick={() => onChange(quantity + 1)}
    >
      +
    </button>
  </div>
)
