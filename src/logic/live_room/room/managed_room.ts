/*
 * Lays the owner's saved details over the voice room on display, and gives back a new room only if
 * the result would look different. Names, cover, category and heat fall back on what is shown,
 * while the announcement is taken as saved. A caller can therefore treat undefined as "leave the
 * screen alone".
 */
import { firstText } from '../../../lib_base/util/record_reader'
import type { MyLiveRoomInfo } from '../../../model/live_room/mine/my_live_room_info'
import type { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'

/** The room as its owner has just saved it. Undefined when it is another room, or nothing in sight has changed. */
export function withManagedInfo(
  room: Audio11SeatRoomViewData,
  info: MyLiveRoomInfo,
): Audio11SeatRoomViewData | undefined {
  const { summary, header } = room
  if (summary.roomId.trim() !== info.id.trim()) return undefined
  const profile = info.displayProfile
  const roomName = firstText(profile?.name, summary.roomName)
  const coverUrl = firstText(profile?.coverUrl, summary.coverUrl)
  const tagText = firstText(profile?.categoryName, summary.tagText)
  const heatText = firstText(info.heatText, summary.heatText)
  // With a profile, its announcement counts even when empty, so an owner can clear the text. Only
  // a missing profile keeps the present one.
  const announcement = (profile ?? room).announcement.trim()
  const changed = room.copyWith({
    summary: { ...summary, roomName, coverUrl, tagText, heatText },
    header: { ...header, roomName, badgeText: tagText },
    announcement,
    announcementProvided: true,
  })
  // `announcementProvided` is not part of the comparison, so a difference in that flag alone still
  // gives undefined.
  return looksOf(changed) === looksOf(room) ? undefined : changed
}

/**
 * Overwriting keys after a spread keeps their order, so equal summaries give equal JSON text.
 */
const looksOf = ({ summary, header, announcement }: Audio11SeatRoomViewData): string =>
  JSON.stringify([summary, header.roomName, header.badgeText, announcement.trim()])
