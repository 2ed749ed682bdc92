import type { Clock } from '../../platform/clock/clock'
import type { FileStore } from '../../platform/files/file_store'
import { localDateTimeText } from '../util/date_time'
import { Turns } from '../util/turns'

const keptFiles = 10
const waitMs = 1000

/** Writes lines to files that follow one another. Lines are gathered for a moment; a failing write is dropped. */
export class LogFiles {
  readonly #writes = new Turns()
  #lines: string[] = []
  #timer: (() => void) | undefined
  #file: { readonly path: string; size: number } | undefined

  constructor(
    private readonly files: FileStore,
    private readonly directory: string,
    private readonly clock: Clock,
    private readonly fileBytes = 1024 * 1024,
  ) {}

  add(lines: readonly string[]): void {
    this.#lines.push(...lines)
    this.#timer ??= this.clock.after(waitMs, () => void this.flush())
  }

  /** Done when everything that was added before is in its file. */
  flush(): Promise<void> {
    this.#timer?.()
    this.#timer = undefined
    return this.#writes.run(() => this.#write())
  }

  async #write(): Promise<void> {
    if (this.#lines.length === 0) return
    const text = `${this.#lines.join('\n')}\n`
    this.#lines = []
    try {
      this.#file ??= await this.#newest()
      if (this.#file && this.#file.size >= this.fileBytes) {
        await this.#bind(this.#file.path)
        this.#file = undefined
      }
      this.#file ??= await this.#next()
      this.#file.size += text.length
      await this.files.append(this.#file.path, text)
    } catch {
      // Logging must never disturb what is logged.
    }
  }

  async #all() {
    return (await this.files.list(this.directory)).filter(({ path }) => path.endsWith('.log'))
  }

  async #newest() {
    const file = (await this.#all()).at(-1)
    return file && { path: file.path, size: file.size }
  }

  /** A full file is kept in one piece: thousands of small ones would slow each start that looks through the files. */
  async #bind(path: string): Promise<void> {
    const file = await this.files.read(path)
    if (file) await this.files.write(path, file)
  }

  async #next() {
    const old = (await this.#all()).slice(0, 1 - keptFiles)
    for (const { path } of old) await this.files.delete(path)
    const name = localDateTimeText(this.clock.now()).replace(/[:.]/g, '-')
    return { path: `${this.directory}/${name}.log`, size: 0 }
  }
}
