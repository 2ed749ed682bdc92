/** A broadcast: every listener hears each event that is sent while it listens. */
export class EventStream<T> {
  readonly #listeners = new Set<(event: T) => void>()

  listen(listener: (event: T) => void): () => void {
    // A wrapper of its own, so that one function can listen twice.
    const entry = (event: T) => listener(event)
    this.#listeners.add(entry)
    return () => this.#listeners.delete(entry)
  }

  /** One failing listener doesn't keep the event from the others; its error surfaces on its own. */
  emit(event: T): void {
    for (const listener of [...this.#listeners]) {
      try {
        listener(event)
      } catch (error) {
        queueMicrotask(() => {
          throw error
        })
      }
    }
  }

  get listenerCount(): number {
    return this.#listeners.size
  }
}
