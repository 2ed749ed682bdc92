import type { ComponentChild } from 'preact'
import { appNavigator } from '../../routers/navigator'
import type { Route, RouteView } from '../../routers/route'
import { ProgressDialog } from './progress_dialog'
import { XAlertDialog } from './x_alert_dialog'
import type { Constraints } from './x_dialog_shell'

export interface ShowOptions {
  /** Draws the dialog or sheet. Its route closes it: `route.close(result)`. */
  readonly builder: RouteView
  /** The page it belongs to, and goes with; the top one when left out. */
  readonly page?: Route
  /** Whether a tap beside it and the back key close it; true when left out. */
  readonly barrierDismissible?: boolean
  /** What a screen reader says of the area around it. */
  readonly barrierLabel?: string
  /** Whether a sheet follows the finger down and away; true when left out. */
  readonly enableDrag?: boolean
  readonly presentation?: 'center' | 'bottom'
  /**
   * What a dismissal gives: `false` for those that answer a question. A sheet gives it whenever it closes without a
   * result; a dialog only after a tap beside it.
   */
  readonly dismissValue?: unknown
}

export interface AlertOptions {
  readonly title: string
  readonly message: string
  readonly confirmText: string
  /** Without it there is no cancel button; "" gives an empty one. */
  readonly cancelText?: string
  readonly confirmKey?: string
  readonly cancelKey?: string
  readonly content?: ComponentChild
  readonly headerIcon?: ComponentChild
  readonly onConfirm?: () => void
  readonly barrierDismissible?: boolean
  readonly showCloseButton?: boolean
  readonly constraints?: Constraints
  readonly page?: Route
}

/** The one way to open dialogs and sheets. Each result is there when its route is gone. */
export class XDialog {
  static async showCustom<R = unknown>(options: ShowOptions): Promise<R | undefined> {
    const isSheet = options.presentation === 'bottom'
    const { result } = appNavigator.show<R>({
      kind: isSheet ? 'sheet' : 'dialog',
      view: options.builder,
      page: options.page,
      dismissible: options.barrierDismissible,
      barrierLabel: options.barrierLabel,
      enableDrag: options.enableDrag,
      dismissValue: options.dismissValue,
    })
    const value = await result
    return isSheet && value === undefined ? (options.dismissValue as R | undefined) : value
  }

  static showBottomSheet<R = unknown>(
    options: Omit<ShowOptions, 'presentation' | 'barrierDismissible'>,
  ): Promise<R | undefined> {
    return XDialog.showCustom<R>({ ...options, presentation: 'bottom', barrierDismissible: true })
  }

  /** True after the confirm button, false after any other tap, nothing after the back key. */
  static showAlert(options: AlertOptions): Promise<boolean | undefined> {
    const { title, message, content, headerIcon, constraints, showCloseButton = true } = options
    const { barrierDismissible = true, cancelText, confirmText } = options
    return XDialog.showCustom<boolean>({
      page: options.page,
      barrierDismissible,
      dismissValue: false,
      builder: (route) => (
        <XAlertDialog
          {...{ title, message, content, headerIcon, constraints, showCloseButton, barrierDismissible }}
          onClose={() => route.close(false)}
          actions={[
            ...(cancelText === undefined
              ? []
              : [
                  {
                    text: cancelText,
                    dataKey: options.cancelKey,
                    variant: 'dialogSecondary' as const,
                    onPressed: () => route.close(false),
                  },
                ]),
            {
              text: confirmText,
              dataKey: options.confirmKey,
              variant: 'dialogPrimary',
              onPressed: () => {
                route.close(true)
                options.onConfirm?.()
              },
            },
          ]}
        />
      ),
    })
  }

  /** Blocks the page until the route that it gives is closed. */
  static showLoading(message: string, page?: Route): Route | undefined {
    return appNavigator.show({
      kind: 'dialog',
      view: () => <ProgressDialog message={message} />,
      page,
      dismissible: false,
      barrierLabel: '加载中',
    }).route
  }
}
