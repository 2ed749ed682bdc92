import { Attempts } from '../../lib_base/util/attempts'
import type { Clock } from '../../platform/clock/clock'

const delayMs = 100

/** Turns many wishes for a refresh into few refreshes, none of which is older than its wish. */
export class ImUnreadRefreshCoordinator {
  /** What a running refresh has read counts only while this is its attempt. */
  readonly reads = new Attempts(this)
  #cancelTimer: (() => void) | undefined
  #running: Promise<void> | undefined
  #next: Promise<void> | undefined
  #isDisposed = false

  constructor(private readonly clock: Clock) {}

  get isAlive(): boolean {
    return !this.#isDisposed
  }

  /** Refreshes once things have been quiet for a moment. */
  schedule(task: () => Promise<void>): void {
    if (this.#isDisposed) return
    this.cancelPending()
    this.#cancelTimer = this.clock.after(delayMs, () => void this.refreshNow(task))
  }

  /** A refresh that runs already may have read before the change that this call is about: then one more follows. */
  refreshNow(task: () => Promise<void>): Promise<void> {
    if (this.#isDisposed) return Promise.resolve()
    if (!this.#running) return this.#start(task)
    this.#next ??= this.#running
      .catch(() => {})
      .then(() => {
        this.#next = undefined
        return this.refreshNow(task)
      })
    return this.#next
  }

  #start(task: () => Promise<void>): Promise<void> {
    const running = task().finally(() => {
      this.#running = undefined
    })
    this.#running = running
    return running
  }

  cancelPending(): void {
    this.reads.cancel()
    this.#cancelTimer?.()
  }

  dispose(): void {
    this.#isDisposed = true
    this.cancelPending()
  }
}
