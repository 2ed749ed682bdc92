import type { Clock } from '../../platform/clock/clock'

/** How long listeners may keep the app busy before it gets to draw. */
const sliceMs = 8

/**
 * Hands events on in later tasks, in the order in which they came. So a listener finds the session's state as the
 * event has left it, and a burst of events doesn't freeze the screen.
 */
export class ImEventQueue {
  #waiting: (() => void)[] = []
  #cancel: (() => void) | undefined

  constructor(private readonly clock: Clock) {}

  add(deliver: () => void): void {
    this.#waiting.push(deliver)
    this.#schedule()
  }

  close(): void {
    this.#cancel?.()
    this.#waiting = []
  }

  #schedule(): void {
    this.#cancel ??= this.clock.after(0, () => {
      this.#cancel = undefined
      this.#work()
    })
  }

  #work(): void {
    const end = this.clock.elapsed() + sliceMs
    let done = 0
    while (done < this.#waiting.length && (done === 0 || this.clock.elapsed() < end))
      this.#waiting[done++]?.()
    this.#waiting = this.#waiting.slice(done)
    if (this.#waiting.length > 0) this.#schedule()
  }
}
