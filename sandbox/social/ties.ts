import { EventStream } from '../../src/lib_base/util/event_stream'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

/** What somebody has to do with somebody else. */
export interface Tie {
  readonly from: string
  readonly to: string
  /** Epoch milliseconds. */
  readonly time: number
}

/** Ties of one kind between people, one a pair and direction. */
export class Ties {
  readonly made = new EventStream<Tie>()
  readonly #ties: Table<Tie>
  readonly #from
  readonly #to
  readonly #now: () => number
  protected readonly isNew: boolean

  constructor(sandbox: Sandbox, name: string) {
    this.#now = sandbox.now
    this.#ties = sandbox.world.table(name)
    this.#from = this.#ties.index(({ from }) => from, latestFirst)
    this.#to = this.#ties.index(({ to }) => to, latestFirst)
    this.isNew = this.#ties.isNew
  }

  has(from: string, to: string): boolean {
    return this.#ties.has(keyOf(from, to))
  }

  /** The latest first. */
  from(userId: string): readonly Tie[] {
    return this.#from(userId)
  }

  /** The latest first. */
  to(userId: string): readonly Tie[] {
    return this.#to(userId)
  }

  /** From now on; a tie that is there already is renewed. */
  set(from: string, to: string, time = this.#now()): void {
    const tie = { from, to, time }
    this.#ties.set(keyOf(from, to), tie)
    this.made.emit(tie)
  }

  delete(from: string, to: string): void {
    this.#ties.delete(keyOf(from, to))
  }
}

const keyOf = (from: string, to: string) => `${from}>${to}`
const latestFirst = (a: Tie, b: Tie) => b.time - a.time
