export interface DateTime {
  /** Milliseconds since the epoch. */
  readonly ms: number
  /** The text named a zone; otherwise it was taken as local time. */
  readonly hasZone: boolean
}

const pattern =
  /^(\d{4})-?(\d\d)-?(\d\d)(?:[T ](\d\d)(?::?(\d\d)(?::?(\d\d)(?:[.,](\d+))?)?)?(?: ?(Z|[+-]\d\d(?::?\d\d)?))?)?$/i

/**
 * Reads an ISO-8601 date or date and time, parted by "T" or a blank. Unlike `new Date`, it takes a date alone as a
 * local day, and refuses days that don't exist.
 */
export function parseDateTime(text: string): DateTime | undefined {
  const match = pattern.exec(text.trim())
  if (!match) return undefined
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0] = match
    .slice(1, 7)
    .map((part) => Number(part ?? 0))
  const time = [year, month - 1, day, hour, minute, second] as const
  const utc = new Date(Date.UTC(...time))
  const exists = utc.toISOString().startsWith(`${match[1]}-${match[2]}-${match[3]}`)
  if (!exists || hour > 23 || minute > 59 || second > 59) return undefined
  const fraction = Math.trunc(Number(`0.${match[7] ?? 0}`) * 1000)
  const zone = match[8]
  const ms = zone ? utc.getTime() - offsetMs(zone) : new Date(...time).getTime()
  return { ms: ms + fraction, hasZone: zone !== undefined }
}

/** The time as a clock shows it, "2026-01-31T08:05:09.007": in UTC when the text named a zone, else the local one. */
export const dateTimeText = ({ ms, hasZone }: DateTime): string =>
  hasZone ? new Date(ms).toISOString().slice(0, -1) : localDateTimeText(ms)

/** The same to the minute, for people: "2026-01-31 08:05". */
export const minuteText = (time: DateTime): string => dateTimeText(time).slice(0, 16).replace('T', ' ')

function offsetMs(zone: string): number {
  if (zone.toUpperCase() === 'Z') return 0
  const digits = zone.slice(1).replace(':', '').padEnd(4, '0')
  const minutes = Number(digits.slice(0, 2)) * 60 + Number(digits.slice(2))
  return (zone[0] === '-' ? -minutes : minutes) * 60_000
}

/** Local time as "2026-01-31T08:05:09.007", without a zone. */
export function localDateTimeText(ms: number): string {
  const date = new Date(ms)
  return new Date(ms - date.getTimezoneOffset() * 60_000).toISOString().slice(0, -1)
}

/** The local day as "2026-01-31". */
export function localDateText(date: Date): string {
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

/** 65 seconds as "01:05". The minutes go on past 59. */
export function clockText(seconds: number): string {
  const whole = Math.max(0, seconds)
  return `${twoDigits(Math.floor(whole / 60))}:${twoDigits(whole % 60)}`
}

const twoDigits = (part: number) => String(part).padStart(2, '0')
