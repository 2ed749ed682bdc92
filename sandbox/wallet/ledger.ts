import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

/** What money moved for. */
export interface Purpose {
  /** The kind of thing that was bought, sold or given back, such as "GIFT". */
  readonly scene: string
  /** For the user's list, such as "赠送玫瑰 ×2". */
  readonly title: string
  /** Which one it was: the id of its record. */
  readonly bizId: string
}

export interface Entry<Type extends string> extends Purpose {
  readonly id: string
  readonly userId: string
  readonly type: Type
  /** Below 0 for what went out. */
  readonly amount: number
  readonly occurredAt: string
}

/**
 * Every change of one kind of money. Entries are only ever added, and a balance is nothing but their sum: so whatever
 * was paid, frozen or given back can be read here, and belongs to the transaction of what it paid for.
 */
export abstract class Ledger<Type extends string> {
  readonly #entries: Table<Entry<Type>>
  readonly #entriesOf
  readonly #entriesFor
  readonly #now: () => number
  /** True in the run that makes the ledger. */
  protected readonly isNew: boolean

  constructor(name: string, sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#entries = sandbox.world.table(name)
    this.#entriesOf = this.#entries.index(({ userId }) => userId)
    this.#entriesFor = this.#entries.index(({ bizId }) => bizId)
    this.isNew = this.#entries.isNew
  }

  balance(userId: string): number {
    return sumOf(this.#entriesOf(userId))
  }

  /** The oldest first. */
  entriesOf(userId: string): readonly Entry<Type>[] {
    return this.#entriesOf(userId)
  }

  /** All that moved for one order, gift or payment. */
  entriesFor(bizId: string): readonly Entry<Type>[] {
    return this.#entriesFor(bizId)
  }

  protected write(userId: string, type: Type, amount: number, { scene, title, bizId }: Purpose): void {
    if (!Number.isSafeInteger(amount)) throw new Error(`${amount} can’t be booked for ${scene} ${bizId}`)
    if (amount === 0) return
    const id = `${this.#entries.nextNumber()}`
    const occurredAt = localTime(this.#now())
    this.#entries.set(id, { id, userId, type, amount, scene, title, bizId, occurredAt })
  }
}

export const sumOf = (entries: readonly Entry<string>[]): number =>
  entries.reduce((sum, { amount }) => sum + amount, 0)
