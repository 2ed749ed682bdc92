export interface Row<T> {
  readonly key: string
  /** Rises with each row that is added. */
  readonly place: number
  readonly record: Readonly<T>
}

export type Comparison<T> = (a: Readonly<T>, b: Readonly<T>) => number

/** Some of a table's rows in an order, which is kept as they change. Of two that are alike the older one is first. */
export class OrderedRows<T> {
  readonly #order: Comparison<Row<T>>
  readonly #rows: Row<T>[] = []
  #records: Readonly<T>[] = []
  /** Somebody may be going through the records: the next change is then made in a copy of the list. */
  #isRead = false

  constructor(order: Comparison<T> = () => 0) {
    this.#order = (a, b) => order(a.record, b.record) || a.place - b.place
  }

  get records(): readonly Readonly<T>[] {
    this.#isRead = true
    return this.#records
  }

  get keys(): readonly string[] {
    return this.#rows.map(({ key }) => key)
  }

  /** Puts one row in another's place. Without `from` a row is added, without `to` one is removed. */
  move(from: Row<T> | undefined, to: Row<T> | undefined): void {
    if (this.#isRead) this.#records = [...this.#records]
    this.#isRead = false
    if (from) this.#replace(from, 1)
    if (to) this.#replace(to, 0, to)
  }

  #replace(place: Row<T>, count: number, ...rows: readonly Row<T>[]): void {
    const at = firstPlace(this.#rows, (row) => this.#order(row, place) >= 0)
    this.#rows.splice(at, count, ...rows)
    this.#records.splice(at, count, ...rows.map(({ record }) => record))
  }
}

/** The index of the first element for which `holds` is true, in a list that has all of these at its end. */
export function firstPlace<T>(list: readonly T[], holds: (each: T) => boolean): number {
  let [from, to] = [0, list.length]
  while (from < to) {
    const middle = (from + to) >> 1
    if (holds(list[middle]!)) to = middle
    else from = middle + 1
  }
  return from
}
