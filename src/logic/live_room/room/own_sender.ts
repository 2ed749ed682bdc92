/*
 * Puts together the sender details for the user's own chat lines from three sources: the seat they
 * sit on, the session snapshot and the signed-in account. Each field has its own order of
 * fallback, ending in a neutral value, so a line can be drawn even when little is known.
 */
import type { LiveRoomMessageItem } from '../../../model/live_room/room/live_room_records'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../../model/live_room/room/live_room_view_data'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { Gender } from '../../../model/user/user_enums'
import type { UserResp } from '../../../model/user/user_resp'

type Sender = Pick<
  LiveRoomMessageItem,
  | 'senderUserId'
  | 'senderNickname'
  | 'senderAvatar'
  | 'senderAvatarFrameUrl'
  | 'senderAvatarFrame'
  | 'senderChatBubble'
  | 'senderGender'
  | 'badgeText'
>

/**
 * Roles without an entry get an empty badge.
 */
const badges: Partial<Record<LiveRoomSessionSnapshot['selfRole'], string>> = {
  host: '房主',
  reception: '接待',
  admin: '主持',
}

/** The user as the room knows them, for what the back end leaves out of their lines. */
export function ownSender(
  room: LiveRoomViewData,
  snapshot: LiveRoomSessionSnapshot | undefined,
  signedIn: UserResp | undefined,
): Sender {
  // An account that isn't logged in is treated as no account at all, so none of its details reach
  // the line.
  const user = signedIn?.isLogin ? signedIn : undefined
  // Someone without a seat has no `selfSeatIndex`, so no seat matches. The name then becomes "我"
  // and the avatar stays empty.
  const seat = seatsOf(room).find(({ seatIndex }) => seatIndex === snapshot?.selfSeatIndex)
  const selfUserId = snapshot?.selfUserId.trim() ?? ''
  // The account's gender comes first; the room is searched only when that is unknown, and by the
  // session's user id alone.
  const gender = user?.gender ?? 'unknown'
  return {
    senderUserId: selfUserId || (user?.userId.trim() ?? ''),
    senderNickname: seat?.displayName.trim() || '我',
    senderAvatar: seat?.avatar ?? '',
    senderAvatarFrameUrl: seat?.avatarFrameUrl.trim() || (user?.avatarFrame.trim() ?? ''),
    senderAvatarFrame: seat?.avatarFrame ?? user?.avatarFrameSnapshot,
    senderChatBubble: user?.chatBubbleSnapshot,
    senderGender: gender === 'unknown' ? genderIn(room, selfUserId) : gender,
    badgeText: (snapshot && badges[snapshot.selfRole]) ?? '',
  }
}

/**
 * A seat with unknown gender doesn't end the search; it goes on through members, moderators and
 * receptions. There the first entry with this id decides, even if its gender is unknown.
 */
function genderIn(room: LiveRoomViewData, userId: string): Gender {
  if (!(room instanceof Audio11SeatRoomViewData) || userId === '') return 'unknown'
  // The id is compared with `seatId` as well, so a seat that carries the person's id there is
  // found too.
  const seat = seatsOf(room).find((each) => each.userId.trim() === userId || each.seatId.trim() === userId)
  if (seat && seat.gender !== 'unknown') return seat.gender
  const people = [...room.members, ...room.moderators, ...room.receptions]
  return people.find((person) => person.userId.trim() === userId)?.gender ?? 'unknown'
}
