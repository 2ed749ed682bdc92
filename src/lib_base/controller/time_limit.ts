/*
 * Races a promise against a timer of the given clock.
 */
import { type Clock, systemClock } from '../../platform/clock/clock'

/** What took too long. The work itself isn't stopped. */
export class TimeoutError extends Error {
  override readonly name = 'TimeoutError'
}

export function withTimeLimit<T>(
  work: Promise<T>,
  limitMs: number,
  clock: Pick<Clock, 'after'> = systemClock,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const cancel = clock.after(limitMs, () => reject(new TimeoutError(`no end within ${limitMs} ms`)))
    // `finally` cancels the timer on success and failure alike; after a timeout the late outcome
    // changes nothing, as a promise settles once.
    work.finally(cancel).then(resolve, reject)
  })
}
