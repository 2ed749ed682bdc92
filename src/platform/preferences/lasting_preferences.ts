import { type Clock, systemClock } from '../clock/clock'
import type { Change, LatestChanges } from './latest_changes'
import type { Preferences } from './preferences'

const lastNumberKey = 'preferences_last_change'

/**
 * Texts in `localStorage`. Browsers write it to the disk late, Chromium after half a minute and more, and one that is
 * killed before has lost what is missing there. So each change also goes into a database, which is on the disk at once.
 *
 * Every change has a number, and the last one's stands among the texts. Since these get to the disk together, it tells
 * the next start which changes they lack. Only those are made once more: an old one never undoes a newer one.
 */
export class LastingPreferences implements Preferences {
  /** What the browser can't store, because it is full, lasts as long as the window. */
  readonly #unstored = new Map<string, string>()
  /** Whether the database couldn't say what is missing. The next start asks for it again. */
  #isBehind = false

  constructor(
    private readonly storage: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>,
    private readonly changes: LatestChanges,
    private readonly clock: Pick<Clock, 'now'> = systemClock,
  ) {}

  /**
   * To be awaited at the start, before anybody reads a text. Never fails. It waits as long as the tokens' database is
   * waited for: with these and without what it brings back, the app would show one user and act as another.
   */
  async restore(): Promise<void> {
    const missing = await this.changes.after(this.#lastNumber).catch(() => undefined)
    this.#isBehind = !missing
    // Another window may have done the same meanwhile, and gone on.
    for (const change of missing ?? []) if (change.number > this.#lastNumber) this.#make(change)
  }

  get(key: string): string | undefined {
    return this.#unstored.get(key) ?? this.storage.getItem(key) ?? undefined
  }

  set(key: string, value: string): void {
    this.#change(key, value)
  }

  remove(key: string): void {
    this.#change(key)
  }

  onChangeElsewhere(key: string, listener: () => void): void {
    window.addEventListener('storage', (event) => event.key === key && listener())
  }

  #change(key: string, text?: string): void {
    // The time, so that windows needn't agree on it; but a clock may be set back.
    const number = Math.max(this.clock.now(), this.#lastNumber + 1)
    this.#make({ key, number, text })
    // The next start is better off without a text that wasn't stored than with an outdated one.
    const stored = this.#unstored.has(key) ? undefined : text
    this.changes.add({ key, number, text: stored }).catch(() => {})
  }

  #make({ key, number, text }: Change): void {
    this.#unstored.delete(key)
    if (text === undefined) this.storage.removeItem(key)
    else if (!this.#store(key, text)) {
      this.storage.removeItem(key)
      this.#unstored.set(key, text)
    }
    // After the text: the disk may get one without the other.
    if (!this.#isBehind) this.#store(lastNumberKey, `${number}`)
  }

  #store(key: string, text: string): boolean {
    try {
      this.storage.setItem(key, text)
      return true
    } catch {
      return false
    }
  }

  get #lastNumber(): number {
    return Number(this.storage.getItem(lastNumberKey)) || 0
  }
}
