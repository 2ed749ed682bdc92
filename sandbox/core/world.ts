import { isMap } from '../../src/lib_base/util/record_reader'
import { type Change, Table } from './table'
import { WorldFile } from './world_file'

interface Transaction {
  readonly changes: Change[]
  readonly followers: (() => void)[]
}

export interface Value<T> {
  get value(): Readonly<T>
  set value(value: T)
}

/**
 * What the back end remembers: tables of records, which a feature reads from memory and changes record by record.
 *
 *     const orders = sandbox.world.table<Order>('orders')
 *     const ordersOf = orders.index((order) => [order.buyerId, order.companionId])
 *     if (orders.isNew) for (const order of samples) orders.set(order.id, order)
 *
 *     const id = `order-${orders.nextNumber()}`
 *     orders.set(id, { id, buyerId, companionId, status: 'NEW' })
 *     orders.update(id, { status: 'PAID' })
 *     ordersOf(buyerId).filter((order) => order.status === 'PAID')
 *
 * All that a request, a frame or a timer changes is one transaction, written before the answer leaves. When it
 * throws, nothing of it stays, and an `ApiError` is no exception: what must outlast a refusal, such as a count of
 * wrong tries, is changed in `apart`. Code that waits makes its changes after the wait, together in `transaction`.
 */
export class World {
  readonly #file: WorldFile
  readonly #print: (line: string) => void
  readonly #names = new Set<string>()
  readonly #numbers: Table<number>
  readonly #values: Table<unknown>
  #open: Transaction | undefined

  /** Without a folder nothing outlasts the process. */
  constructor(folder?: string, print: (line: string) => void = () => {}) {
    this.#file = new WorldFile(folder)
    this.#print = print
    this.#numbers = this.table('numbers')
    this.#values = this.table('values')
  }

  /** `defaults` are for the fields that older records lack. */
  table<T>(name: string, defaults?: Partial<NoInfer<T>>): Table<T> {
    this.#claim(name)
    const rows = this.#file.read<T>(name)
    const whole = defaults ? rows.map((row) => ({ ...row, record: { ...defaults, ...row.record } })) : rows
    return new Table(name, whole, (change) => this.#keep(change), this.#numbers)
  }

  /** Something that there is once, such as a configuration: read and replace its `value`. */
  value<T>(name: string, initial: () => T): Value<T> {
    this.#claim(name)
    const values = this.#values as Table<T>
    const stored = values.get(name)
    if (stored === undefined) values.set(name, initial())
    else if (isMap(stored)) {
      const whole = { ...initial(), ...stored }
      // The stored value may lack fields that were added since.
      if (Object.keys(whole).some((key) => !(key in stored))) values.set(name, whole)
    }
    return {
      get value() {
        return values.get(name) as Readonly<T>
      },
      set value(value) {
        values.set(name, value)
      },
    }
  }

  /** Keeps all that `run` changes or, when it throws, nothing. Inside another transaction it is part of that. */
  transaction<T>(run: () => T): T {
    return this.#open ? run() : this.apart(run)
  }

  /** A transaction of its own, which stays even if the one around it fails. */
  apart<T>(run: () => T): T {
    const outer = this.#open
    const own: Transaction = { changes: [], followers: [] }
    this.#open = own
    let result: T
    try {
      result = run()
      if (result instanceof Promise && own.changes.length > 0) {
        result.catch(() => {})
        throw new Error('Changes before a wait: make them after it, together in world.transaction(…)')
      }
      if (own.changes.length > 0) this.#file.write(own.changes)
    } catch (error) {
      for (const change of own.changes.reverse()) change.undo()
      throw error
    } finally {
      this.#open = outer
    }
    for (const follow of own.followers) this.#follow(follow)
    return result
  }

  /** Runs once the changes made so far are kept, and not at all if they fail: this is how others are told of them. */
  afterCommit(follow: () => void): void {
    if (this.#open) this.#open.followers.push(follow)
    else this.#follow(follow)
  }

  close(): void {
    this.#file.close()
  }

  #keep(change: Change): void {
    this.transaction(() => this.#open?.changes.push(change))
  }

  /** What goes wrong here is only shown: the changes that it follows from are kept already. */
  #follow(follow: () => void): void {
    try {
      follow()
    } catch (error) {
      this.#print((error as Error).stack ?? String(error))
    }
  }

  /** Two features that meant different things by one name would spoil each other's records. */
  #claim(name: string): void {
    if (this.#names.has(name)) throw new Error(`the world has "${name}" already`)
    this.#names.add(name)
  }
}
