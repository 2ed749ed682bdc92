import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { parseJson } from '../../../lib_base/util/json'
import { type JsonClass, readAs } from '../../../lib_base/util/json_record'
import { isMap, readRawText, readRecords, readText } from '../../../lib_base/util/record_reader'
import {
  LiveRoomMicApplicant,
  LiveRoomRealtimeMember,
  LiveRoomRealtimeRoom,
  LiveRoomRealtimeSeat,
  type LiveRoomRealtimeState,
} from '../session/live_room_realtime_records'

/** The entries of a room's chatroom, in which the back end keeps what everybody there must see. */
export type LiveRoomChatroomEntries = ReadonlyMap<string, unknown>

export const LiveRoomEntryKey = {
  room: 'vt-room',
  seats: 'vt-seats',
  members: 'vt-members',
  /** The few whose faces are shown. */
  membersPreview: 'vt-members-preview',
  seatRequests: 'vt-seat-requests',
  floatingBannerVersion: 'vt-live-room-floating-banner-version',
} as const

/** Nothing unless the entries tell of both the room and its seats. */
export function parseRealtimeStateFromEntries(
  entries: LiveRoomChatroomEntries,
): LiveRoomRealtimeState | undefined {
  const { room, seats, members, seatRequests } = LiveRoomEntryKey
  const isGiven = (key: string) => (entries.get(key) ?? undefined) !== undefined
  if (!isGiven(room) || !isGiven(seats)) return undefined
  return parsed('语音房实时房态 KV 解析失败，已回退服务端快照', () => ({
    room: readEntry(entries, room, (value) => LiveRoomRealtimeRoom.fromJson(value)),
    seats: readEntry(entries, seats, listOf(LiveRoomRealtimeSeat)),
    members: readEntry(entries, members, listOf(LiveRoomRealtimeMember)),
    seatRequests: readEntry(entries, seatRequests, listOf(LiveRoomMicApplicant)),
  }))
}

export const parseRealtimeRoomFromEntries = (
  entries: LiveRoomChatroomEntries,
): LiveRoomRealtimeRoom | undefined =>
  parsed('语音房实时房间 KV 解析失败，已保留服务端快照', () => {
    const room = decode(entries.get(LiveRoomEntryKey.room))
    return isMap(room) ? LiveRoomRealtimeRoom.fromJson(room) : undefined
  })

export const parseRealtimeMembersFromEntries = (
  entries: LiveRoomChatroomEntries,
): readonly LiveRoomRealtimeMember[] =>
  parsed('语音房实时成员 KV 解析失败，已保留现有头像兜底', () =>
    readEntry(entries, LiveRoomEntryKey.membersPreview, listOf(LiveRoomRealtimeMember)),
  ) ?? []

const listOf =
  <T>(Class: JsonClass<T>) =>
  (value: unknown): readonly T[] =>
    readRecords(value, (json) => readAs(Class, json))

/** What each entry last held: most changes touch one of them, and the members alone may be hundreds. */
const lastRead = new Map<string, { readonly value: unknown; readonly content: unknown }>()

function readEntry<T>(entries: LiveRoomChatroomEntries, key: string, read: (value: unknown) => T): T {
  const value = entries.get(key)
  const last = lastRead.get(key)
  if (last && last.value === value) return last.content as T
  const content = read(decode(value))
  lastRead.set(key, { value, content })
  return content
}

/** A text that changes whenever the room's floating banner does; undefined for a banner of another place. */
export function readFloatingBannerVersion(value: unknown): string | undefined {
  let entry = value
  try {
    entry = decode(value)
  } catch {
    // A version needn't be JSON.
  }
  if (!isMap(entry)) return readText(value) || undefined
  const isElsewhere = !['', 'LIVE_ROOM_FLOATING'].includes(readText(entry.position))
  return isElsewhere ? undefined : readText(entry.version) || readRawText(entry)
}

/** An entry's value is JSON text; a blank one says nothing. */
function decode(value: unknown): unknown {
  if (typeof value !== 'string') return value
  return value.trim() === '' ? undefined : parseJson(value)
}

/** What can't be read leaves the room as the back end's last reply told it. */
function parsed<T>(failure: string, parse: () => T): T | undefined {
  try {
    return parse()
  } catch (error) {
    logger.warning(`${failure}: ${errorDetails(error)}`)
    return undefined
  }
}
