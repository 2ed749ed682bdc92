/** Merges overlapping calls of one operation: who calls while it runs gets the running call's outcome. */
export class SingleFlight<T, Key = undefined> {
  readonly #running = new Map<Key | undefined, Promise<T>>()

  run(work: () => Promise<T>, key?: Key): Promise<T> {
    const running = this.#running.get(key)
    if (running) return running
    const started = (async () => work())().finally(() => {
      if (this.#running.get(key) === started) this.#running.delete(key)
    })
    this.#running.set(key, started)
    return started
  }

  isRunning(key?: Key): boolean {
    return this.#running.has(key)
  }
}
