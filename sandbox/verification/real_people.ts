import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

interface RealPerson {
  /** Epoch milliseconds. */
  readonly provedAt: number
}

/** Who has shown the face that belongs to their name. */
export class RealPeople {
  readonly #people: Table<RealPerson>
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#people = sandbox.world.table('real_people')
    this.#now = sandbox.now
  }

  has(userId: string): boolean {
    return this.#people.has(userId)
  }

  prove(userId: string): void {
    this.#people.set(userId, { provedAt: this.#now() })
  }
}
