import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { isTaken, seatsOf } from '../../../model/live_room/room/live_room_seats'
import { LiveRoomRtcJoinOptions } from '../../../model/live_room/session/live_room_rtc_join_options'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'

interface SelfAudio {
  /** The back end has given the right to be heard. */
  readonly mayPublish: boolean
  /** By the user, on this phone. */
  readonly isMuted: boolean
}

/** How the user takes part in the room's sound. Nothing for who has no identity there. */
export function rtcJoinOptionsOf(
  snapshot: LiveRoomSessionSnapshot,
  { mayPublish, isMuted }: SelfAudio,
): LiveRoomRtcJoinOptions | undefined {
  const { room, roomId, agoraRtcToken: token, selfSeatIndex } = snapshot
  const rtcUserId = snapshot.rtcUserId.trim()
  if (rtcUserId === '' || token.trim() === '') return undefined
  const publishAudio = mayPublish && selfSeatIndex !== undefined
  const seats = seatsOf(room)
  const ownSeat = seats.find(({ seatIndex }) => seatIndex === selfSeatIndex)
  return new LiveRoomRtcJoinOptions({
    roomId,
    rtcUserId,
    role: snapshot.selfRole,
    appId: snapshot.agoraAppId,
    channelId: rtcChannelOf(snapshot),
    uid: snapshot.agoraUid,
    token,
    microphoneMuted: !publishAudio || isMuted || ownSeat?.status === 'muted',
    publishAudio,
    // Who sits there alone, and who listens to nobody, needs no sound.
    subscribeAudio: seats.length === 0 || seats.some((seat) => seat !== ownSeat && isHeard(seat, rtcUserId)),
  })
}

export const rtcChannelOf = ({ agoraChannelId, rtcRoomId, roomId }: LiveRoomSessionSnapshot): string =>
  agoraChannelId.trim() || rtcRoomId.trim() || roomId

const isHeard = (seat: LiveRoomSeatData, selfRtcUserId: string) =>
  isTaken(seat) && !['', selfRtcUserId].includes(seat.rtcUserId.trim())
