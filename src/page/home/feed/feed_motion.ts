import { type ReadonlySignal, signal } from '@preact/signals'

/** A scroll that pauses for so long has ended. */
const pauseMs = 150

/** Tells the cards of the feed whether they may move by themselves. */
export class FeedMotion {
  readonly #isShown: ReadonlySignal<boolean>
  readonly #isScrolling = signal(false)
  #pause: ReturnType<typeof setTimeout> | undefined

  constructor(isShown: ReadonlySignal<boolean>) {
    this.#isShown = isShown
  }

  /** Posters don't turn under a finger that scrolls. */
  readonly mayTurn = (): boolean => this.#isShown.value && !this.#isScrolling.value

  readonly scrolled = (): void => {
    this.#isScrolling.value = true
    clearTimeout(this.#pause)
    this.#pause = setTimeout(() => {
      this.#isScrolling.value = false
    }, pauseMs)
  }
}
