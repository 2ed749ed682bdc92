import { signal } from '@preact/signals'

/** What a bar goes through: it slides in, stays, slides out, is gone. */
export type BarStatus = 'opening' | 'open' | 'closing' | 'closed'

export interface BarOptions {
  readonly title: string
  readonly message: string
  readonly durationMs: number
  readonly animationMs: number
  readonly position: 'top' | 'bottom'
  readonly margin: number
  readonly backgroundColor: string
  readonly colorText: string
  readonly onStatus?: (status: BarStatus) => void
}

export interface ShownBar extends BarOptions {
  readonly id: number
}

let lastId = 0

/** The one place at the edge of the screen where a short message shows, whoever sends it. */
export class MessageBar {
  readonly #shown = signal<ShownBar | undefined>(undefined)

  get shown(): ShownBar | undefined {
    return this.#shown.value
  }

  get isShowing(): boolean {
    return this.#shown.peek() !== undefined
  }

  show(options: BarOptions): void {
    this.closeAll()
    this.#shown.value = { ...options, id: ++lastId }
  }

  /** Told by the view when the bar is out of sight. */
  closed(bar: ShownBar): void {
    if (this.#shown.peek()?.id !== bar.id) return
    this.#shown.value = undefined
    bar.onStatus?.('closed')
  }

  closeAll(): void {
    const bar = this.#shown.peek()
    if (bar) this.closed(bar)
  }
}

export const messageBar = new MessageBar()
