import { px } from '../../../lib_base/ext/px'
import css from './pill_switch.module.css'

interface PillSwitchProps {
  readonly value: boolean
  /** Called with the opposite value. Without it the switch can't be used. */
  readonly onChanged?: (value: boolean) => void
  readonly width: number
  readonly height: number
  readonly thumbSize: number
  /** What stands beside the thumb. */
  readonly onLabel?: string
  readonly offLabel?: string
  /** For who can't see the text before it. */
  readonly label: string
  readonly dataKey: string
  readonly labelKey?: string
}

/** A switch that shows what it is told to: it moves when its owner has changed the value. */
export function PillSwitch({ value, onChanged, onLabel, offLabel, ...props }: PillSwitchProps) {
  const text = value ? onLabel : offLabel
  return (
    <button
      type="button"
      class={css.switch}
      role="switch"
      aria-checked={value}
      aria-label={[props.label, text].filter(Boolean).join('，')}
      disabled={!onChanged}
      data-key={props.dataKey}
      style={{ width: px(props.width), height: px(props.height), '--thumb': px(props.thumbSize) }}
      onClick={() => onChanged?.(!value)}
    >
      <i data-key={`${props.dataKey}_thumb`} />
      {text && <span data-key={props.labelKey}>{text}</span>}
    </button>
  )
}
