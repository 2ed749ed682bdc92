import { ApiClient } from '../../lib_base/net/api_client'
import { type DateTime, dateTimeText, parseDateTime } from '../../lib_base/util/date_time'

/** The server's time in epoch milliseconds; undefined until a reply has told it. */
export const readCachedServerNowUtc = (): number | undefined => ApiClient.instance.serverNowUtc

/** Reads a time of the back end, in epoch milliseconds. Without a zone it is that of its own clock, UTC+8. */
export function serverTime(text: string): number | undefined {
  const time = parseDateTime(text)
  return time?.hasZone ? time.ms : parseDateTime(`${text.trim()}+08:00`)?.ms
}

/** The same for a time that a record has read already. */
export const serverInstant = (time: DateTime): number =>
  time.hasZone ? time.ms : (serverTime(dateTimeText(time)) ?? time.ms)
