import { reactive } from './reactive'

/** Where the reader of a `ReversedList` stands: a list whose newest row is its last. */
export class ReversedListController {
  /** The reader is at the newest row, and the list follows it. */
  @reactive accessor isAtEnd = true
  /** How many rows have come since the reader went up. */
  @reactive accessor newRowCount = 0
  #scrollToEnd: ((glides: boolean) => void) | undefined

  /** Back to the newest row, or to the one that is added now. */
  toEnd({ glides = true } = {}): void {
    this.reached(true)
    this.#scrollToEnd?.(glides)
  }

  /** For the view: whether the end is in sight now. */
  reached(isAtEnd: boolean): void {
    this.isAtEnd = isAtEnd
    if (isAtEnd) this.newRowCount = 0
  }

  /** For the view: how it scrolls. The result lets go of it. */
  attach(scrollToEnd: (glides: boolean) => void): () => void {
    this.#scrollToEnd = scrollToEnd
    return () => {
      if (this.#scrollToEnd === scrollToEnd) this.#scrollToEnd = undefined
    }
  }
}
