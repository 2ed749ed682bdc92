import { type Comparison, OrderedRows, type Row } from './ordered_rows'

/** What one call did to a row; without a row after it, the record is gone. */
export interface Change {
  readonly table: string
  readonly key: string
  readonly row: Row<unknown> | undefined
  undo(): void
}

/** Records of one kind by their keys. They can't be changed in place: `set` and `update` put new ones there. */
export class Table<T> {
  readonly #name: string
  /** True in the run that makes the table: then it wants what a new world begins with. */
  readonly isNew: boolean
  readonly #rows = new Map<string, Row<T>>()
  readonly #inOrder = new OrderedRows<T>()
  readonly #indexes: Index<T>[] = []
  readonly #numbers: Table<number> | undefined
  readonly #keep: (change: Change) => void
  #lastPlace = 0

  constructor(
    name: string,
    stored: Iterable<Row<T>>,
    keep: (change: Change) => void,
    numbers?: Table<number>,
  ) {
    this.#name = name
    this.#keep = keep
    this.#numbers = numbers
    this.isNew = numbers?.has(name) === false
    if (this.isNew) numbers?.set(name, 0)
    for (const row of stored) {
      this.#put(row.key, { ...row, record: deepFreeze(row.record) })
      this.#lastPlace = Math.max(this.#lastPlace, row.place)
    }
  }

  get size(): number {
    return this.#rows.size
  }

  has(key: string): boolean {
    return this.#rows.has(key)
  }

  get(key: string): Readonly<T> | undefined {
    return this.#rows.get(key)?.record
  }

  /** In the order in which they were added. */
  all(): readonly Readonly<T>[] {
    return this.#inOrder.records
  }

  /** Of two records, the one that was added first has the lower one. */
  placeOf(key: string): number {
    return this.#rows.get(key)?.place ?? 0
  }

  set(key: string, record: T): void {
    const place = this.#rows.get(key)?.place ?? ++this.#lastPlace
    this.#change(key, { key, place, record: deepFreeze(record) })
  }

  /** Changes some fields of a record that is there. Gives the new one. */
  update(key: string, changes: Partial<T>): Readonly<T> {
    const row = this.#rows.get(key)
    if (!row) throw new Error(`${this.#name} has no record "${key}"`)
    const record = deepFreeze({ ...row.record, ...changes })
    this.#change(key, { ...row, record })
    return record
  }

  delete(key: string): void {
    if (this.has(key)) this.#change(key, undefined)
  }

  /** 1, 2, 3…, each given once: for the keys of new records. */
  nextNumber(): number {
    const number = (this.#numbers?.get(this.#name) ?? 0) + 1
    this.#numbers?.set(this.#name, number)
    return number
  }

  /**
   * Finds records by a text, or by each of several, that `keysOf` reads from them. They come in the given order, and
   * otherwise as they were added. Made once, beside the table: who asks for a page pays for no sorting.
   */
  index(keysOf: KeysOf<T>, order?: Comparison<T>): (key: string) => readonly Readonly<T>[] {
    const index = this.#index(keysOf, order)
    return (key) => index.find(key)?.records ?? []
  }

  /** Like `index`, but gives the keys of the records. */
  keyIndex(keysOf: KeysOf<T>): (key: string) => readonly string[] {
    const index = this.#index(keysOf)
    return (key) => index.find(key)?.keys ?? []
  }

  #index(keysOf: KeysOf<T>, order?: Comparison<T>): Index<T> {
    const index = new Index(keysOf, order)
    for (const row of this.#rows.values()) index.move(undefined, row)
    this.#indexes.push(index)
    return index
  }

  #change(key: string, row: Row<T> | undefined): void {
    const before = this.#rows.get(key)
    this.#put(key, row)
    const undo = () => {
      // Leaves the row alone when a transaction apart from this one has changed it since.
      if (this.#rows.get(key) === row) this.#put(key, before)
    }
    this.#keep({ table: this.#name, key, row, undo })
  }

  #put(key: string, row: Row<T> | undefined): void {
    const before = this.#rows.get(key)
    for (const rows of [this.#inOrder, ...this.#indexes]) rows.move(before, row)
    if (row) this.#rows.set(key, row)
    else this.#rows.delete(key)
  }
}

type KeysOf<T> = (record: Readonly<T>) => string | readonly string[]

class Index<T> {
  readonly #groups = new Map<string, OrderedRows<T>>()

  constructor(
    private readonly keysOf: KeysOf<T>,
    private readonly order?: Comparison<T>,
  ) {}

  find(name: string): OrderedRows<T> | undefined {
    return this.#groups.get(name)
  }

  move(from: Row<T> | undefined, to: Row<T> | undefined): void {
    const [before, after] = [this.#namesOf(from), this.#namesOf(to)]
    for (const name of before) this.#groups.get(name)?.move(from, after.has(name) ? to : undefined)
    for (const name of after) {
      if (before.has(name)) continue
      const group = this.#groups.get(name) ?? new OrderedRows(this.order)
      group.move(undefined, to)
      this.#groups.set(name, group)
    }
  }

  #namesOf(row: Row<T> | undefined): ReadonlySet<string> {
    return new Set(row && [this.keysOf(row.record)].flat())
  }
}

/** A change in place would be lost: this way it is an error at once. */
function deepFreeze<T>(value: T): T {
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return value
  for (const part of Object.values(value)) deepFreeze(part)
  return Object.freeze(value)
}
