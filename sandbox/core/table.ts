export interface Row<T> {
  /** Rises with each row that is added. */
  readonly place: number
  readonly record: T
}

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
  readonly #rows = new Rows<T>()
  readonly #indexes: Index<T>[] = []
  readonly #numbers: Table<number> | undefined
  readonly #keep: (change: Change) => void
  #lastPlace = 0

  constructor(
    name: string,
    stored: Iterable<readonly [key: string, row: Row<T>]>,
    keep: (change: Change) => void,
    numbers?: Table<number>,
  ) {
    this.#name = name
    this.#keep = keep
    this.#numbers = numbers
    this.isNew = numbers?.has(name) === false
    if (this.isNew) numbers?.set(name, 0)
    for (const [key, row] of stored) {
      this.#rows.put(key, { ...row, record: deepFreeze(row.record) })
      this.#lastPlace = Math.max(this.#lastPlace, row.place)
    }
  }

  get size(): number {
    return this.#rows.size
  }

  has(key: string): boolean {
    return this.#rows.get(key) !== undefined
  }

  get(key: string): Readonly<T> | undefined {
    return this.#rows.get(key)?.record
  }

  /** In the order in which they were added. */
  all(): readonly Readonly<T>[] {
    return this.#rows.records
  }

  set(key: string, record: T): void {
    const place = this.#rows.get(key)?.place ?? ++this.#lastPlace
    this.#change(key, { place, record: deepFreeze(record) })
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

  /** Finds records by a text, or by each of several, that `keysOf` reads from them. Made once, beside the table. */
  index(keysOf: KeysOf<T>): (key: string) => readonly Readonly<T>[] {
    const index = new Index(keysOf)
    for (const [key, row] of this.#rows) index.move(key, undefined, row)
    this.#indexes.push(index)
    return (key) => index.find(key)
  }

  #change(key: string, row: Row<T> | undefined): void {
    const before = this.#rows.get(key)
    this.#put(key, row)
    const undo = () => {
      // Unless a transaction apart from this one has changed it since.
      if (this.#rows.get(key) === row) this.#put(key, before)
    }
    this.#keep({ table: this.#name, key, row, undo })
  }

  #put(key: string, row: Row<T> | undefined): void {
    for (const index of this.#indexes) index.move(key, this.#rows.get(key), row)
    this.#rows.put(key, row)
  }
}

type KeysOf<T> = (record: Readonly<T>) => string | readonly string[]

/** Some of a table's rows. */
class Rows<T> {
  readonly #rows = new Map<string, Row<T>>()
  #records: readonly T[] | undefined

  get size(): number {
    return this.#rows.size
  }

  get(key: string): Row<T> | undefined {
    return this.#rows.get(key)
  }

  put(key: string, row: Row<T> | undefined): void {
    if (row) this.#rows.set(key, row)
    else this.#rows.delete(key)
    this.#records = undefined
  }

  get records(): readonly T[] {
    this.#records ??= [...this.#rows.values()].sort((a, b) => a.place - b.place).map(({ record }) => record)
    return this.#records
  }

  [Symbol.iterator]() {
    return this.#rows.entries()
  }
}

class Index<T> {
  readonly #groups = new Map<string, Rows<T>>()
  readonly #keysOf: KeysOf<T>

  constructor(keysOf: KeysOf<T>) {
    this.#keysOf = keysOf
  }

  find(name: string): readonly T[] {
    return this.#groups.get(name)?.records ?? []
  }

  move(key: string, from: Row<T> | undefined, to: Row<T> | undefined): void {
    for (const name of this.#namesOf(from)) this.#groups.get(name)?.put(key, undefined)
    for (const name of this.#namesOf(to)) {
      const group = this.#groups.get(name) ?? new Rows()
      group.put(key, to)
      this.#groups.set(name, group)
    }
  }

  #namesOf(row: Row<T> | undefined): readonly string[] {
    return row ? [this.#keysOf(row.record)].flat() : []
  }
}

/** A change in place would be lost: this way it is an error at once. */
function deepFreeze<T>(value: T): T {
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return value
  for (const part of Object.values(value)) deepFreeze(part)
  return Object.freeze(value)
}
