import { signal } from '@preact/signals'
import type { ComponentChild } from 'preact'

export interface OverlayEntry {
  readonly id: number
  readonly view: () => ComponentChild
  readonly aboveDialogs: boolean
}

let lastId = 0

/** Views that float above all pages, whichever is on top, and below dialogs and sheets unless they say otherwise. */
export class OverlayLayer {
  readonly #entries = signal<readonly OverlayEntry[]>([])

  get entries(): readonly OverlayEntry[] {
    return this.#entries.value
  }

  /** Puts a view on top of the others. The result takes it away. */
  insert(view: () => ComponentChild, { aboveDialogs = false } = {}): () => void {
    const entry: OverlayEntry = { id: ++lastId, view, aboveDialogs }
    this.#entries.value = [...this.#entries.peek(), entry]
    return () => {
      this.#entries.value = this.#entries.peek().filter((other) => other !== entry)
    }
  }
}
