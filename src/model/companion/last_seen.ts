/**
 * Turns the time since a user's last activity, in milliseconds, into a short text.
 */
const MINUTE = 60_000
const HOUR = 60 * MINUTE

export const wasHereJustNow = (lastActiveAt: number | undefined, now: number): boolean =>
  lastActiveAt !== undefined && now - lastActiveAt <= 10 * MINUTE

/** "刚刚在线", "25分钟前在线"; '' for who wasn't here for a day. */
export function lastSeenText(lastActiveAt: number | undefined, now: number): string {
  if (lastActiveAt === undefined) return ''
  const away = now - lastActiveAt
  // Exactly 24 hours still gives "24小时前在线".
  if (away > 24 * HOUR) return ''
  if (wasHereJustNow(lastActiveAt, now)) return '刚刚在线'
  // Rounded down: 90 minutes give "1小时前在线".
  return away < HOUR ? `${Math.floor(away / MINUTE)}分钟前在线` : `${Math.floor(away / HOUR)}小时前在线`
}
