import type { ComponentChild } from 'preact'
import { navigator } from '../../routers/navigator'
import type { Route, RouteView } from '../../routers/route'

export interface ShowOptions {
  readonly builder: RouteView
  /** The page it belongs to; the top one when left out. */
  readonly page?: Route
  readonly barrierDismissible?: boolean
  readonly barrierLabel?: string
  readonly enableDrag?: boolean
  readonly presentation?: 'center' | 'bottom'
  /** What a dismissal without a value gives; false for dialogs that answer a question. */
  readonly dismissValue?: unknown
}

export interface AlertOptions {
  readonly title: string
  readonly message: string
  readonly confirmText: string
  readonly cancelText?: string
  readonly content?: ComponentChild
  readonly headerIcon?: ComponentChild
  readonly onConfirm?: () => void
  readonly barrierDismissible?: boolean
  readonly showCloseButton?: boolean
  readonly page?: Route
}

/** The one way to open dialogs and sheets. Each result is there when its route is gone. */
export class XDialog {
  static showCustom<R = unknown>(options: ShowOptions): Promise<R | undefined> {
    const kind = options.presentation === 'bottom' ? 'sheet' : 'dialog'
    return navigator.show<R>({
      kind,
      view: options.builder,
      page: options.page,
      closesOnBack: options.barrierDismissible,
    }).result
  }

  static showBottomSheet<R = unknown>(options: Omit<ShowOptions, 'presentation' | 'barrierDismissible'>) {
    return XDialog.showCustom<R>({ ...options, presentation: 'bottom', barrierDismissible: true })
  }

  /** True after the confirm button, false after any other tap, nothing after the back key. */
  static showAlert(options: AlertOptions): Promise<boolean | undefined> {
    return XDialog.showCustom<boolean>({
      page: options.page,
      barrierDismissible: options.barrierDismissible,
      dismissValue: false,
      builder: (route) => (
        <div data-key="x_alert_dialog">
          <h2>{options.title}</h2>
          <p>{options.message}</p>
          {options.content}
          {options.cancelText !== undefined && (
            <button type="button" onClick={() => route.close(false)}>
              {options.cancelText}
            </button>
          )}
          <button
            type="button"
            onClick={() => {
              route.close(true)
              options.onConfirm?.()
            }}
          >
            {options.confirmText}
          </button>
        </div>
      ),
    })
  }

  /** Blocks the page until the result is closed. */
  static showLoading(message: string, page?: Route): Route | undefined {
    return navigator.show({ kind: 'dialog', view: () => <p>{message}</p>, page, closesOnBack: false }).route
  }
}
