import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/**
 * A feature's part of the world: a JSON object with fixed fields, such as `{ orders: {…}, reviews: [] }`.
 * Change it in place, then say `save()`.
 */
export interface Slice<T> {
  readonly data: T
  save(): void
}

/**
 * What the back end remembers, in one file that is written soon after a change and as a whole: after a crash,
 * a payment and what it bought are both there or both not.
 */
export class World {
  readonly #slices = new Map<string, Slice<unknown>>()
  /** Each slice as JSON, as it was last written. */
  readonly #texts = new Map<string, string>()
  readonly #changed = new Map<string, unknown>()
  readonly #file: string | undefined
  #timer: NodeJS.Timeout | undefined

  /** Without a folder nothing is kept. */
  constructor(folder?: string) {
    if (!folder) return
    mkdirSync(folder, { recursive: true })
    this.#file = join(folder, 'world.json')
    if (!existsSync(this.#file)) return
    const stored = JSON.parse(readFileSync(this.#file, 'utf8')) as Record<string, unknown>
    for (const [name, data] of Object.entries(stored)) this.#texts.set(name, JSON.stringify(data))
  }

  /** A stored slice may be older than some of its fields: it gets those from the initial one. */
  slice<T extends object>(name: string, initial: () => T): Slice<T> {
    const known = this.#slices.get(name)
    if (known) return known as Slice<T>
    const text = this.#texts.get(name)
    const data: T = { ...initial(), ...(text === undefined ? {} : JSON.parse(text)) }
    const slice: Slice<T> = {
      data,
      save: () => {
        this.#changed.set(name, data)
        this.#timer ??= setTimeout(() => this.flush(), 200).unref()
      },
    }
    this.#slices.set(name, slice)
    if (text === undefined) slice.save()
    return slice
  }

  /** Writes now what waits to be written. */
  flush(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    if (this.#file && this.#changed.size > 0) {
      for (const [name, data] of this.#changed) this.#texts.set(name, JSON.stringify(data))
      const slices = [...this.#texts].map(([name, text]) => `${JSON.stringify(name)}:${text}`)
      // Written aside and renamed, so that a crash leaves the old file or the new one.
      writeFileSync(`${this.#file}.new`, `{${slices.join(',\n')}}\n`)
      renameSync(`${this.#file}.new`, this.#file)
    }
    this.#changed.clear()
  }
}
