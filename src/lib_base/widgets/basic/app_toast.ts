/*
 * Lets one short message at a time onto the shared message bar. A request is checked against the
 * clock, the toast being shown and the last one put away; if it passes, it goes to the bar with
 * defaults filled in. The bar then reports back through onStatus, and 'closed' both frees the gate
 * and settles whether the user put the message away.
 */
import { type Clock, systemClock } from '../../../platform/clock/clock'
import { type BarOptions, type BarStatus, type MessageBar, messageBar } from './message_bar'

export interface ToastOptions {
  readonly durationMs?: number
  readonly position?: 'top' | 'bottom'
  readonly margin?: number
  readonly backgroundColor?: string
  readonly colorText?: string
}

interface ActiveToast {
  readonly message: string
  readonly durationMs: number
  readonly requestedAt: number
  openedAt?: number
  sawClosing: boolean
}

/** Decides which messages show. One that comes while another is on the screen is dropped, never queued. */
export class ToastGate {
  #active: ActiveToast | undefined
  #dismissed: { readonly message: string; readonly at: number } | undefined

  constructor(
    private readonly bar: Pick<MessageBar, 'isShowing' | 'show'> = messageBar,
    private readonly clock: Pick<Clock, 'elapsed'> = systemClock,
  ) {}

  /**
   * An arrow function in a field, so it keeps its gate when taken off the instance, as the tests
   * do.
   */
  readonly show = (message: string, options: ToastOptions = {}): void => {
    const now = this.clock.elapsed()
    if (message.trim() === '' || this.#active || this.bar.isShowing) return
    // Who has just swiped a message away doesn't want it back at once.
    if (this.#dismissed?.message === message && now - this.#dismissed.at < 800) return
    const durationMs = options.durationMs ?? 1500
    const toast: ActiveToast = { message, durationMs, requestedAt: now, sawClosing: false }
    const bar: BarOptions = {
      title: '提示',
      message,
      durationMs,
      animationMs: 220,
      position: options.position ?? 'top',
      margin: options.margin ?? 20,
      backgroundColor: options.backgroundColor ?? '#252525cc',
      colorText: options.colorText ?? '#ffffff',
      onStatus: (status) => this.#follow(toast, status),
    }
    // Set before the bar is called: any later, it would undo a 'closed' that comes while show
    // still runs, and the gate would stay shut.
    this.#active = toast
    try {
      this.bar.show(bar)
    } catch (error) {
      this.#active = undefined
      this.#dismissed = undefined
      throw error
    }
  }

  #follow(toast: ActiveToast, status: BarStatus): void {
    const now = this.clock.elapsed()
    if (status === 'opening' || status === 'open') toast.openedAt ??= now
    else if (status === 'closing') toast.sawClosing = true
    else {
      const shownMs = now - (toast.openedAt ?? toast.requestedAt)
      // Without 'closing' the bar didn't run out by itself. With it, 250 ms of slack are allowed:
      // of 1500 ms, gone after 1200 is by hand, as 1450 < 1500, but gone after 1250 isn't.
      const byHand = !toast.sawClosing || shownMs + 250 < toast.durationMs
      if (byHand) this.#dismissed = { message: toast.message, at: now }
      this.#active = undefined
    }
  }
}

const gate = new ToastGate()

/** The app's one message bar. */
export class AppToast {
  static show(message: string, options?: ToastOptions): void {
    gate.show(message, options)
  }
}
