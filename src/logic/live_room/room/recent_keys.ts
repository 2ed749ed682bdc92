/** Remembers the newest keys, up to a limit. */
export class RecentKeys {
  readonly #keys = new Set<string>()

  constructor(private readonly limit: number) {}

  /** True for a key that is new here, and for an empty one, which nobody can know again. */
  add(key: string): boolean {
    if (key === '') return true
    if (this.#keys.has(key)) return false
    this.#keys.add(key)
    if (this.#keys.size > this.limit) this.#keys.delete(this.#keys.values().next().value!)
    return true
  }
}
