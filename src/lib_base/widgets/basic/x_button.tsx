import type { ComponentChild, CSSProperties } from 'preact'
import { px } from '../../ext/px'
import { Spinner } from './spinner'
import css from './x_button.module.css'

export type XButtonVariant =
  'custom' | 'primaryGradient' | 'dialogPrimary' | 'dialogSecondary' | 'plainDisabled'

export interface XButtonProps {
  readonly variant: XButtonVariant
  readonly text?: string
  /** A ready label in place of `text`. */
  readonly label?: ComponentChild
  /** Replaces the whole content. */
  readonly children?: ComponentChild
  /** Before the label; while loading the spinner takes its place. */
  readonly icon?: ComponentChild
  readonly iconSpacing?: number
  readonly textStyle?: CSSProperties
  readonly backgroundColor?: string
  readonly gradient?: string
  readonly disabledBackgroundColor?: string
  readonly disabledForegroundColor?: string
  readonly height?: number
  readonly width?: number | string
  readonly disabled?: boolean
  readonly showShadow?: boolean
  readonly boxShadow?: string
  readonly loading?: boolean
  readonly loadingIndicator?: ComponentChild
  readonly contentPadding?: number | string
  readonly borderRadius?: number | string
  readonly border?: string
  readonly class?: string
  readonly dataKey?: string
  /** What a screen reader says of a button without text. */
  readonly ariaLabel?: string
  readonly onPressed?: () => void
}

const looks: Readonly<Record<XButtonVariant, string | undefined>> = {
  custom: css.custom,
  primaryGradient: css.primary,
  dialogPrimary: css.primary,
  dialogSecondary: css.secondary,
  plainDisabled: css.secondary,
}

export function XButton(props: XButtonProps) {
  const enabled = props.variant !== 'plainDisabled' && !props.disabled && !props.loading && !!props.onPressed
  const content = props.children ?? props.label ?? (props.text && <span class={css.text}>{props.text}</span>)
  const leading = props.loading
    ? (props.loadingIndicator ?? <Spinner />)
    : props.children === undefined && props.icon
  return (
    <button
      type="button"
      data-ink=""
      data-key={props.dataKey}
      aria-label={props.ariaLabel}
      aria-busy={props.loading || undefined}
      class={[css.button, looks[props.variant], props.showShadow && css.shadow, props.class]
        .filter(Boolean)
        .join(' ')}
      disabled={!enabled}
      // Called without the event, which an action with an argument of its own would take for that.
      onClick={() => props.onPressed?.()}
      style={{
        ...props.textStyle,
        // A disabled label takes one colour, whatever its own style says.
        color: enabled ? props.textStyle?.color : undefined,
        '--gradient': props.gradient,
        '--background': props.backgroundColor,
        '--off-background': props.disabledBackgroundColor,
        '--off-foreground': props.disabledForegroundColor,
        width: px(props.width),
        height: px(props.height),
        gap: px(props.children === undefined ? (props.iconSpacing ?? 8) : 8),
        padding: px(props.contentPadding),
        border: props.border,
        borderRadius: px(props.borderRadius),
        boxShadow: props.boxShadow,
      }}
    >
      {leading}
      {content}
    </button>
  )
}
