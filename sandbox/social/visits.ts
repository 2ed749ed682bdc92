import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

/** Somebody looked at somebody else's space; only the last time counts. */
export interface Visit {
  readonly visitorId: string
  readonly visitedId: string
  /** Epoch milliseconds. */
  readonly time: number
}

export class Visits {
  readonly #visits: Table<Visit>
  readonly #by
  readonly #to
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#visits = sandbox.world.table('visits')
    this.#by = this.#visits.index(({ visitorId }) => visitorId)
    this.#to = this.#visits.index(({ visitedId }) => visitedId)
  }

  record(visitorId: string, visitedId: string): void {
    if (visitorId === visitedId) return
    this.#visits.set(`${visitorId}>${visitedId}`, { visitorId, visitedId, time: this.#now() })
  }

  /** The latest first. */
  by(userId: string): readonly Visit[] {
    return this.#by(userId).toSorted((a, b) => b.time - a.time)
  }

  /** The latest first. */
  to(userId: string): readonly Visit[] {
    return this.#to(userId).toSorted((a, b) => b.time - a.time)
  }
}
