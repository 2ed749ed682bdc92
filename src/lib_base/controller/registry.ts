/** A class that instances are registered under; an abstract one stands for an interface. */
// biome-ignore lint/suspicious/noExplicitAny: any constructor will do
export type Key<T> = abstract new (...args: any[]) => T

interface Living {
  open?(): void
  close?(): void
}

/** The app-wide singletons, by class and tag. Putting one in starts its life, deleting it ends it. */
export class Registry {
  readonly #entries = new Map<unknown, Map<string, unknown>>()

  put<T>(key: Key<T>, instance: T, tag = ''): T {
    const tagged = this.#entries.get(key) ?? new Map<string, unknown>()
    if (tagged.has(tag)) throw new Error(`${key.name} is registered already${tag && ` as ${tag}`}`)
    this.#entries.set(key, tagged)
    tagged.set(tag, instance)
    ;(instance as Living).open?.()
    return instance
  }

  find<T>(key: Key<T>, tag = ''): T {
    const found = this.tryFind(key, tag)
    if (found === undefined) throw new Error(`${key.name} is not registered${tag && ` as ${tag}`}`)
    return found
  }

  tryFind<T>(key: Key<T>, tag = ''): T | undefined {
    return this.#entries.get(key)?.get(tag) as T | undefined
  }

  isRegistered<T>(key: Key<T>, tag = ''): boolean {
    return this.#entries.get(key)?.has(tag) ?? false
  }

  delete<T>(key: Key<T>, tag = ''): void {
    const instance = this.tryFind(key, tag)
    if (this.#entries.get(key)?.delete(tag)) (instance as Living | undefined)?.close?.()
  }
}

export const registry = new Registry()
