import type { Clock } from '../../platform/clock/clock'

const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** The server's time, as the newest reply told it. */
export class ServerClock {
  #date: number | undefined
  #readAt = { elapsed: 0, now: 0 }

  constructor(private readonly clock: Pick<Clock, 'elapsed' | 'now'>) {}

  /** In epoch milliseconds; undefined before the first reply that tells it. */
  get now(): number | undefined {
    if (this.#date === undefined) return undefined
    const { elapsed, now } = this.#readAt
    // While a phone sleeps only its wall clock goes on.
    return this.#date + Math.floor(Math.max(this.clock.elapsed() - elapsed, this.clock.now() - now))
  }

  /** Takes a "Date" header of the one fixed form; anything else leaves the clock as it is. */
  sync(header: string | null): void {
    const match = /^[A-Za-z]{3}, (\d\d) ([A-Za-z]{3}) (\d{4}) (\d\d):(\d\d):(\d\d) GMT$/.exec(
      header?.trim() ?? '',
    )
    const month = months.indexOf(match?.[2] ?? '')
    if (!match || month < 0) return
    const [, day, , year, hour, minute, second] = match.map(Number) as [0, number, 0, ...number[]]
    const date = Date.UTC(year ?? 0, month, day, hour, minute, second)
    // The header leaves out the milliseconds: a reading that agrees with it is nearer to the truth.
    const ahead = (this.now ?? Number.POSITIVE_INFINITY) - date
    if (ahead >= 0 && ahead < 1500) return
    this.#date = date
    this.#readAt = { elapsed: this.clock.elapsed(), now: this.clock.now() }
  }
}
