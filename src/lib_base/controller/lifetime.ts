import { effect } from '@preact/signals'
import { type Clock, systemClock } from '../../platform/clock/clock'
import type { EventStream } from '../util/event_stream'

type Release = () => void
type Owned = Release | { close(): void }

const release = (thing: Owned) => (typeof thing === 'function' ? thing() : thing.close())

/** Something that lives for a while and ends all that it started: timers, subscriptions, children. */
export abstract class Lifetime {
  readonly #owned = new Set<Owned>()
  #closed = false
  protected readonly clock: Clock

  constructor(clock: Clock = systemClock) {
    this.clock = clock
  }

  get isAlive(): boolean {
    return !this.#closed
  }

  /** How many things would end with this one now. */
  get ownedCount(): number {
    return this.#owned.size
  }

  /** Ends the thing when this closes; at once if it has closed already. */
  own<T extends Owned>(thing: T): T {
    if (this.#closed) release(thing)
    else this.#owned.add(thing)
    return thing
  }

  /** Ends an owned thing early. */
  disown(thing: Owned | undefined): void {
    if (thing && this.#owned.delete(thing)) release(thing)
  }

  /** A timer that ends with this. The result cancels it. */
  after(ms: number, run: () => void): Release {
    const cancel = this.own(
      this.clock.after(ms, () => {
        this.#owned.delete(cancel)
        run()
      }),
    )
    return () => this.disown(cancel)
  }

  every(ms: number, run: () => void): Release {
    const cancel = this.own(this.clock.every(ms, run))
    return () => this.disown(cancel)
  }

  listen<T>(stream: EventStream<T>, listener: (event: T) => void): Release {
    const stop = this.own(stream.listen(listener))
    return () => this.disown(stop)
  }

  /** Runs now, and again whenever a reactive field that it read changes. */
  effect(run: () => void): Release {
    const stop = this.own(effect(run))
    return () => this.disown(stop)
  }

  close(): void {
    if (this.#closed) return
    this.#closed = true
    const owned = [...this.#owned].reverse()
    this.#owned.clear()
    for (const thing of owned) {
      try {
        release(thing)
      } catch (error) {
        // The others must still end; this error surfaces on its own.
        queueMicrotask(() => {
          throw error
        })
      }
    }
  }
}
