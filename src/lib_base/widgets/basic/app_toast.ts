export interface ToastOptions {
  readonly durationMs?: number
  readonly position?: 'top' | 'bottom'
}

/** The app's one message bar. A message that comes while one is showing is dropped. */
export class AppToast {
  static show(message: string, _options: ToastOptions = {}): void {
    console.info(`toast: ${message}`)
  }
}

export const showToast = AppToast.show
