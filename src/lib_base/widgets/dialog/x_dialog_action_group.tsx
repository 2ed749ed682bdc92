import { px } from '../../ext/px'
import { XButton, type XButtonVariant } from '../basic/x_button'
import css from './x_dialog_action_group.module.css'

/** One button of a dialog or sheet. */
export interface XDialogAction {
  readonly text: string
  readonly variant: XButtonVariant
  readonly onPressed?: () => void
  readonly dataKey?: string
  readonly disabled?: boolean
  readonly loading?: boolean
  readonly height?: number
}

interface XDialogActionGroupProps {
  readonly actions: readonly XDialogAction[]
  readonly layout: 'alert' | 'bottomSheet'
  /** Caps a sheet's only button. */
  readonly maxWidth?: number
}

/** Two buttons share a row. Three or more are stacked in an alert and stay in one row in a sheet. */
export function XDialogActionGroup({ actions, layout, maxWidth }: XDialogActionGroupProps) {
  if (actions.length === 0) return null
  const isStack = layout === 'alert' && actions.length > 2
  const cap = layout === 'bottomSheet' && actions.length === 1 ? px(maxWidth) : undefined
  return (
    <div class={isStack ? css.stack : css.row}>
      {actions.map(({ height = 56, ...action }, index) => (
        <div key={action.dataKey ?? index} class={css.action} style={{ maxWidth: cap }}>
          <XButton {...action} height={height} width="100%" />
        </div>
      ))}
    </div>
  )
}
