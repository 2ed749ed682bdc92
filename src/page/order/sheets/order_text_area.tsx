/*
 * Gives the shared text field one look and a limit of 140 for the order sheets; both stand after
 * the spread, so they win over whatever is passed in.
 */
import type { TextController } from '../../../lib_base/controller/text_controller'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import css from './order_text_area.module.css'

interface OrderTextAreaProps {
  readonly controller: TextController
  readonly placeholder: string
  readonly lines: number
  readonly dataKey: string
  readonly counterKey: string
}

/** Room for a few sentences about an order. */
export const OrderTextArea = (props: OrderTextAreaProps) => (
  <XTextField {...props} class={css.area} maxLength={140} />
)
