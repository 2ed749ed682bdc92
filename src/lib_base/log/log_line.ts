import { type Clock, systemClock } from '../../platform/clock/clock'

/** "what happened: traceId=a, bytes=7" */
export const logLine = (what: string, fields: Readonly<Record<string, unknown>>): string =>
  `${what}: ${Object.entries(fields)
    .map(([name, value]) => `${name}=${value}`)
    .join(', ')}`

/** Starts measuring. The result tells the whole milliseconds since. */
export function stopwatch(clock: Pick<Clock, 'elapsed'> = systemClock): () => number {
  const start = clock.elapsed()
  return () => Math.round(clock.elapsed() - start)
}
