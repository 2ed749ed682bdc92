/** Hands an object from who opens a room to the room itself, by the opening's scope. Blank scopes hold nothing. */
export class LiveRoomScopeRegistry<T> {
  readonly #entries = new Map<string, T>()

  register(scopeId: string, entry: T): void {
    if (scopeId.trim() !== '') this.#entries.set(scopeId.trim(), entry)
  }

  lookup(scopeId: string): T | undefined {
    return this.#entries.get(scopeId.trim())
  }

  clear(scopeId: string): void {
    this.#entries.delete(scopeId.trim())
  }

  /** Gives the entry once. */
  consume(scopeId: string): T | undefined {
    const entry = this.lookup(scopeId)
    this.clear(scopeId)
    return entry
  }
}
