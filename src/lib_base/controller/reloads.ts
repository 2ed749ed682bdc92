import { reactive } from './reactive'

/**
 * Runs one load at a time. Who asks meanwhile gets the running one; who wants a fresh answer then makes it run once
 * more.
 */
export class Reloads {
  @reactive accessor isRunning = false
  readonly #load: () => Promise<void>
  #running: Promise<void> = Promise.resolve()
  #isStale = false

  constructor(load: () => Promise<void>) {
    this.#load = load
  }

  run(options: { readonly fresh?: boolean } = {}): Promise<void> {
    if (!this.isRunning) this.#running = this.#runAll()
    else if (options.fresh) this.repeat()
    return this.#running
  }

  /** Makes the running load run once more. */
  repeat(): void {
    this.#isStale = true
  }

  async #runAll(): Promise<void> {
    this.isRunning = true
    try {
      do {
        this.#isStale = false
        await this.#load()
      } while (this.#isStale)
    } finally {
      this.isRunning = false
    }
  }
}
