/*
 * Turns an untyped answer into one page of voice room cards, and a card into the preview that a
 * room opens with. readPartyListPage reads the items and the page number first, since isLastPage
 * needs both when the answer has no noMore of its own.
 */
import { from, jsonRecord, text, texts } from '../../../lib_base/util/json_record'
import {
  asMap,
  type JsonMap,
  pick,
  plainTruth,
  readInt,
  readRecords,
  readText,
  readTruth,
} from '../../../lib_base/util/record_reader'
import type { LiveRoomEntryPreview } from '../room/live_room_entry_preview'
import { parseLiveRoomType } from '../room/live_room_type'

/** An open room as the list of voice rooms shows it. */
export class LiveRoomPartyListItem extends jsonRecord({
  roomId: text(),
  roomType: text().or('audio11Seat'),
  roomName: text(),
  coverUrl: text(),
  tagText: text().or('语音厅'),
  heatText: from((json) => readText(json.heatText, String(readInt(json.heatValue)))),
  memberAvatarUrls: texts(),
}) {
  get id(): string {
    return this.roomId
  }

  /** What its card tells of the room. */
  get entryPreview(): LiveRoomEntryPreview {
    // The parsed type stands after the spread, so it replaces the raw text that the answer gave.
    const { roomType, memberAvatarUrls: memberAvatarSources } = this
    return { ...this, roomType: parseLiveRoomType(roomType), memberAvatarSources }
  }
}

export interface LiveRoomPartyListPageResp {
  readonly list: readonly LiveRoomPartyListItem[]
  readonly page: number
  /** This is the last page. */
  readonly noMore: boolean
}

export function readPartyListPage(data: unknown): LiveRoomPartyListPageResp {
  const json = asMap(data)
  const list = readRecords(json.list, (item) => LiveRoomPartyListItem.fromJson(item))
  const page = readInt(json.page, 1)
  return { list, page, noMore: isLastPage(json, page, list.length) }
}

function isLastPage(json: JsonMap, page: number, count: number): boolean {
  // A noMore key decides alone, whatever its value; the counting below is for answers without one.
  if (Object.hasOwn(json, 'noMore'))
    return readTruth(json.noMore, false, { ...plainTruth, numbersAsText: true })
  const size = readInt(pick(json, 'size', 'pageSize'), 20)
  const total = readInt(json.total)
  // Without a total, 7 rooms at size 20 end the list. With a total of 45, page 2 reaches 40 and
  // goes on, page 3 reaches 60 and ends it.
  return total < 1 ? count < size : page * size >= total
}
