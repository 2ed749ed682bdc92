import { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { isTaken, seatsOf } from '../../../model/live_room/room/live_room_seats'
import type { LiveRoom } from '../live_room'

export interface RoomUserCard {
  readonly person: LiveRoomUserProfileTarget
  readonly seat?: LiveRoomSeatData
  /** The user may do something about them: on their own card, get up. */
  readonly canManage: boolean
}

/** What the room knows of somebody whom the user has tapped there. */
export function roomUserCard(
  { state, currentAudioRoom, rights }: Pick<LiveRoom, 'state' | 'currentAudioRoom' | 'rights'>,
  target: LiveRoomUserProfileTarget,
): RoomUserCard {
  const userId = target.userId.trim()
  const seat = seatOf(seatsOf(currentAudioRoom), target)
  const isSelf =
    target.isSelf ||
    (userId !== '' && userId === state.snapshot?.selfUserId.trim()) ||
    (seat !== undefined && rights.isSelfSeat(seat))
  const person = seat ? seatedPerson(seat, isSelf, target) : target.copyWith({ isSelf })
  if (seat && person.isOnMic) {
    return { person, seat, canManage: isSelf || rights.canOperateTargetSeat(seat) }
  }
  const isOwner = person.isHost || rights.isRoomOwnerUserId(userId)
  return { person, seat, canManage: !isSelf && !isOwner && rights.canOperateTargetRoomUser(userId) }
}

/** Who has written a line may have sat down since. */
function seatOf(
  seats: readonly LiveRoomSeatData[],
  { source, seatIndex, userId }: LiveRoomUserProfileTarget,
): LiveRoomSeatData | undefined {
  if (source === 'seat' || source === 'roomHomeHost') {
    return seats.find((seat) => seat.seatIndex === seatIndex)
  }
  return seats.find((seat) => isTaken(seat) && seat.userId.trim() === userId.trim())
}

/** The seat as it is now, and whom the user has tapped. */
function seatedPerson(
  seat: LiveRoomSeatData,
  isSelf: boolean,
  {
    userId,
    nickname,
    avatarAsset,
    avatarFrameUrl,
    avatarFrameSnapshot,
    roleLabel,
    source,
  }: LiveRoomUserProfileTarget,
): LiveRoomUserProfileTarget {
  return LiveRoomUserProfileTarget.fromSeat(seat, isSelf, source).copyWith({
    userId: userId.trim() || undefined,
    nickname: nickname.trim() || undefined,
    avatarAsset: avatarAsset.trim() || undefined,
    avatarFrameUrl: avatarFrameUrl.trim() || undefined,
    avatarFrameSnapshot,
    roleLabel: roleLabel.trim() || undefined,
  })
}
