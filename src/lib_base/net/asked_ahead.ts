import type { Clock } from '../../platform/clock/clock'

/** A page that opens later than that wants to know how things are then. */
const longestMs = 60_000

interface Asked<Answer> {
  readonly answer: Promise<Answer>
  readonly token: string
  readonly at: number
}

/** Answers that were asked for before the page that needs them was there. Each is taken once, by the user who asked. */
export class AskedAhead<Answer> {
  readonly #asked = new Map<string, Asked<Answer>>()

  constructor(private readonly clock: Pick<Clock, 'elapsed'>) {}

  add(url: string, token: string, answer: Promise<Answer>): void {
    // Whoever takes it asks again.
    answer.catch(() => {})
    this.#asked.set(url, { answer, token, at: this.clock.elapsed() })
  }

  take(url: string, token: string): Promise<Answer> | undefined {
    const asked = this.#asked.get(url)
    this.#asked.delete(url)
    const isOfUse = asked?.token === token && this.clock.elapsed() - asked.at < longestMs
    return isOfUse ? asked.answer : undefined
  }
}
