/*
 * Shows a number between a minus and a plus button without keeping it: a tap reports the wanted
 * number, and the display changes only when the parent passes that back as `quantity`.
 */
import css from './quantity_stepper.module.css'

interface QuantityStepperProps {
  readonly quantity: number
  /**
   * Minus is disabled at this number and below it, so with the default of 1 a tap at 2 still gives
   * 1.
   */
  readonly min?: number
  /** Without one there is no end. */
  readonly max?: number
  readonly keyPrefix: string
  /** What the prefix is followed by: "order_confirm_quantity" gives "order_confirm_quantity_minus". */
  readonly keyNames?: readonly [less: string, count: string, more: string]
  /**
   * Gets the new total and not the step: from 3, plus gives 4 and minus gives 2.
   */
  readonly onChange: (wanted: number) => void
}

/** How many units. */
export const QuantityStepper = ({
  quantity,
  min = 1,
  max = Infinity,
  keyPrefix,
  keyNames: [less, count, more] = ['minus', 'value', 'plus'],
  onChange,
}: QuantityStepperProps) => (
  <div class={css.stepper} data-key={`${keyPrefix}_stepper`}>
    <button
      type="button"
      aria-label="减少数量"
      disabled={quantity <= min}
      data-key={`${keyPrefix}_${less}`}
      onClick={() => onChange(quantity - 1)}
    >
      −
    </button>
    <b data-key={`${keyPrefix}_${count}`}>{quantity}</b>
    <button
      type="button"
      aria-label="增加数量"
      disabled={quantity >= max}
      data-key={`${keyPrefix}_${more}`}
      onClick={() => onChange(quantity + 1)}
    >
      +
    </button>
  </div>
)
