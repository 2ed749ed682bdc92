import type { Clock } from '../../platform/clock/clock'

/** How old an answer may be when its page takes it. A page that opens later asks itself. */
const longestMs = 60_000
/** How old a request without an answer may be. The back end has probably never got an older one. */
const patienceMs = 10_000

interface Asked<Answer> {
  readonly answer: Promise<Answer>
  readonly token: string
  readonly at: number
  hasCome: boolean
}

/** Answers that were asked for before the page that needs them was there. Each is taken once, by the user who asked. */
export class AskedAhead<Answer> {
  readonly #asked = new Map<string, Asked<Answer>>()

  constructor(private readonly clock: Pick<Clock, 'elapsed'>) {}

  add(url: string, token: string, answer: Promise<Answer>): void {
    const asked = { answer, token, at: this.clock.elapsed(), hasCome: false }
    const come = () => {
      asked.hasCome = true
    }
    // A failure counts as an answer: whoever takes it asks again.
    answer.then(come, come)
    this.#asked.set(url, asked)
  }

  take(url: string, token: string): Promise<Answer> | undefined {
    const asked = this.#asked.get(url)
    this.#asked.delete(url)
    if (asked?.token !== token) return undefined
    const limitMs = asked.hasCome ? longestMs : patienceMs
    return this.clock.elapsed() - asked.at < limitMs ? asked.answer : undefined
  }
}
