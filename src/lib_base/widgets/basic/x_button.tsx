import type { ComponentChild, CSSProperties } from 'preact'

export type XButtonVariant =
  'custom' | 'primaryGradient' | 'dialogPrimary' | 'dialogSecondary' | 'plainDisabled'

export interface XButtonProps {
  readonly variant: XButtonVariant
  readonly text?: string
  readonly label?: ComponentChild
  readonly children?: ComponentChild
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
  readonly contentPadding?: string
  readonly borderRadius?: number | string
  readonly border?: string
  readonly dataKey?: string
  readonly onPressed?: () => void
}

export function XButton(props: XButtonProps) {
  const enabled = props.variant !== 'plainDisabled' && !props.disabled && !props.loading && !!props.onPressed
  return (
    <button
      type="button"
      data-key={props.dataKey}
      disabled={!enabled}
      onClick={props.onPressed}
      style={{
        width: props.width,
        height: props.height,
        background: props.gradient ?? props.backgroundColor,
      }}
    >
      {props.children ?? (
        <>
          {props.icon}
          {props.label ?? <span style={props.textStyle}>{props.text}</span>}
        </>
      )}
    </button>
  )
}
