import { setImmediate } from 'node:timers'
import type { Clock } from '../../platform/clock/clock'

interface Timer {
  at: number
  readonly run: () => void
  readonly everyMs?: number
}

/** The timers of every clock that still wait. */
export const waitingTimers = new Set<Pick<Timer, 'run'>>()

/** Lets everything that waits only for promises go on. */
export const settle = () => new Promise<void>((done) => setImmediate(done))

/** A clock that stands still until the test moves it. */
export class FakeClock implements Clock {
  readonly #timers = new Set<Timer>()
  readonly #startedAt: number
  #now: number

  constructor(now = Date.UTC(2026, 0, 1)) {
    this.#now = now
    this.#startedAt = now
  }

  now = () => this.#now
  elapsed = () => this.#now - this.#startedAt
  after = (ms: number, run: () => void) => this.#start({ at: this.#now + ms, run })
  every = (ms: number, run: () => void) => this.#start({ at: this.#now + ms, run, everyMs: Math.max(1, ms) })
  afterFrame = (run: () => void) => this.after(16, run)

  /** How many timers wait. */
  get pendingCount(): number {
    return this.#timers.size
  }

  /** Lets the time pass. Timers run in their order, each with all that follows from it. */
  async pass(ms: number): Promise<void> {
    const until = this.#now + ms
    await this.settle()
    for (let timer = this.#next(until); timer; timer = this.#next(until)) {
      this.#now = Math.max(this.#now, timer.at)
      if (timer.everyMs === undefined) this.#end(timer)
      else timer.at = this.#now + timer.everyMs
      timer.run()
      await this.settle()
    }
    this.#now = Math.max(this.#now, until)
  }

  /** Nothing runs meanwhile: what was to happen then happens late. */
  leap(ms: number): void {
    this.#now += ms
  }

  /** Waits for all that happens without time passing. */
  protected settle(): Promise<void> {
    return settle()
  }

  #start(timer: Timer): () => void {
    this.#timers.add(timer)
    waitingTimers.add(timer)
    return () => this.#end(timer)
  }

  #end(timer: Timer): void {
    this.#timers.delete(timer)
    waitingTimers.delete(timer)
  }

  #next(until: number): Timer | undefined {
    let next: Timer | undefined
    for (const timer of this.#timers) if (timer.at <= until && timer.at < (next?.at ?? Infinity)) next = timer
    return next
  }
}
