import type { ComponentChild } from 'preact'
import { px } from '../../ext/px'
import { useRoute } from '../../routers/route_context'
import css from './x_dialog_shell.module.css'

export interface Constraints {
  readonly minWidth?: number
  readonly maxWidth?: number
  readonly minHeight?: number
  readonly maxHeight?: number
}

export interface XDialogShellProps {
  readonly children: ComponentChild
  /** What the close button does, and a tap beside the dialog; without it the dialog closes with no result. */
  readonly onClose?: () => void
  readonly barrierDismissible?: boolean
  readonly showCloseButton?: boolean
  readonly surfaceKey?: string
  readonly closeButtonKey?: string
  readonly width?: number
  readonly constraints?: Constraints
  readonly contentPadding?: number | string
  readonly backgroundColor?: string
  readonly boxShadow?: string
  readonly class?: string
}

/** The frame of a centred dialog: its surface, and the close button below it. */
export function XDialogShell(props: XDialogShellProps) {
  const route = useRoute()
  const { minWidth, maxWidth, minHeight, maxHeight } = props.constraints ?? {}
  const dismiss = () => {
    // The second tap of two quick ones was meant for what opened the dialog.
    if (route?.phase === 'entering') return
    if (props.onClose) props.onClose()
    else route?.back()
  }
  return (
    <div class={css.shell}>
      {props.barrierDismissible && <div class={css.beside} onClick={dismiss} />}
      <div
        class={`${css.surface} ${props.class ?? ''}`}
        data-key={props.surfaceKey}
        style={{
          width: px(props.width),
          minWidth: px(minWidth),
          maxWidth: px(maxWidth),
          minHeight: px(minHeight),
          maxHeight: px(maxHeight),
          padding: px(props.contentPadding),
          background: props.backgroundColor,
          boxShadow: props.boxShadow,
        }}
      >
        {props.children}
      </div>
      {props.showCloseButton && (
        <button
          type="button"
          class={css.close}
          data-ink=""
          data-key={props.closeButtonKey ?? 'x_dialog_close_button'}
          aria-label="关闭"
          onClick={() => props.onClose?.()}
        >
          <svg width="18" height="18" viewBox="0 0 18 18" aria-hidden="true">
            <path d="M4.5 4.5l9 9m0-9l-9 9" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" />
          </svg>
        </button>
      )}
    </div>
  )
}
