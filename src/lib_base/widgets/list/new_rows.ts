/**
 * How many rows have come in at a list's end, by the keys before and now. A row that got another key, as a sent message
 * does, is no new one. Undefined when nothing is left of what was there.
 */
export function newRows(before: readonly string[], now: readonly string[]): number | undefined {
  const left = new Set(before)
  const known = now.findLastIndex((key) => left.has(key))
  if (known < 0) return undefined
  const gone = before.length - 1 - before.lastIndexOf(now[known]!)
  return Math.max(0, now.length - 1 - known - gone)
}
