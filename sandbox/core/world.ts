import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** A feature's part of the world: plain JSON. Change it in place, then say `save()`. */
export interface Slice<T> {
  readonly data: T
  save(): void
}

/** What the back end remembers. Every slice is a file of its own, written soon after a change. */
export class World {
  readonly #slices = new Map<string, Slice<unknown>>()
  readonly #unsaved = new Map<string, unknown>()
  #timer: NodeJS.Timeout | undefined

  /** Without a folder nothing is kept. */
  constructor(private readonly folder?: string) {
    if (folder) mkdirSync(folder, { recursive: true })
  }

  slice<T>(name: string, initial: () => T): Slice<T> {
    const known = this.#slices.get(name)
    if (known) return known as Slice<T>
    const stored = this.#read(name) as T | undefined
    const data = stored ?? initial()
    const slice: Slice<T> = {
      data,
      save: () => {
        this.#unsaved.set(name, data)
        this.#timer ??= setTimeout(() => this.flush(), 200).unref()
      },
    }
    this.#slices.set(name, slice)
    if (stored === undefined) slice.save()
    return slice
  }

  /** Writes now what waits to be written. */
  flush(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    for (const [name, data] of this.#unsaved) {
      if (!this.folder) continue
      // Written aside and renamed, so that a crash leaves the old file or the new one.
      writeFileSync(this.#path(`${name}.new`), JSON.stringify(data))
      renameSync(this.#path(`${name}.new`), this.#path(name))
    }
    this.#unsaved.clear()
  }

  #read(name: string): unknown {
    if (!this.folder || !existsSync(this.#path(name))) return undefined
    return JSON.parse(readFileSync(this.#path(name), 'utf8'))
  }

  #path(name: string): string {
    return join(this.folder ?? '', `${name}.json`)
  }
}
