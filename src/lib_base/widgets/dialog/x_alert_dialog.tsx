/*
 * Fills the shared dialog frame with an optional header, message, free content and a group of
 * buttons. A part with nothing to show is left out together with its wrapper. Closing is up to the
 * caller: onClose is handed on to the frame, and the actions bring their own handlers.
 */
import type { ComponentChild } from 'preact'
import css from './x_alert_dialog.module.css'
import { type XDialogAction, XDialogActionGroup } from './x_dialog_action_group'
import { XDialogGradientIcon } from './x_dialog_gradient_icon'
import { type Constraints, XDialogShell } from './x_dialog_shell'

export interface XAlertDialogProps {
  readonly title?: string
  readonly message?: string
  readonly content?: ComponentChild
  /** In place of the usual icon beside the title. */
  readonly headerIcon?: ComponentChild
  readonly showHeaderIcon?: boolean
  readonly showCloseButton?: boolean
  readonly barrierDismissible?: boolean
  readonly onClose?: () => void
  readonly actions?: readonly XDialogAction[]
  readonly width?: number
  readonly surfaceKey?: string
  readonly constraints?: Constraints
}

/**
 * Missing, empty and whitespace-only text all count as blank, so a title of two spaces gives no
 * heading.
 */
const isBlank = (text: string | undefined): boolean => !text?.trim()

export function XAlertDialog(props: XAlertDialogProps) {
  // The icon is on unless switched off, so an alert with a blank title still has a header; it goes
  // only when showHeaderIcon is false as well.
  const { title, message, content, headerIcon, showHeaderIcon = true, actions = [] } = props
  return (
    <XDialogShell
      class={css.alert}
      surfaceKey={props.surfaceKey ?? 'x_alert_dialog'}
      onClose={props.onClose}
      barrierDismissible={props.barrierDismissible}
      showCloseButton={props.showCloseButton}
      width={props.width}
      constraints={props.constraints}
    >
      <div class={css.text}>
        {(showHeaderIcon || !isBlank(title)) && (
          <header class={css.header}>
            {showHeaderIcon && (headerIcon ?? <XDialogGradientIcon />)}
            {!isBlank(title) && <h2 class={css.title}>{title}</h2>}
          </header>
        )}
        {!isBlank(message) && <p class={css.message}>{message}</p>}
        {content !== undefined && <div class={css.content}>{content}</div>}
      </div>
      {actions.length > 0 && (
        <div class={css.actions}>
          <XDialogActionGroup actions={actions} layout="alert" />
        </div>
      )}
    </XDialogShell>
  )
}
