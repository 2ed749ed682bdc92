import type { Sandbox } from '../../sandbox/core/sandbox'
import { applicantsOf, isModerator, memberOf, type Room, roleOf, seatIndexOf } from '../../sandbox/rooms/room'
import { Rooms } from '../../sandbox/rooms/rooms'
import { RtcTokens } from '../../sandbox/rtc/rtc_tokens'
import { isTaken, seatsOf } from '../../src/model/live_room/room/live_room_seats'
import type { RoomGuest } from './room_guest'
import { disagreements } from './walks'

/** Who sits where, who may what and who is heard: what a guest's phone shows and does, against what is so. */
export function disagreementsOf(guest: RoomGuest, guests: readonly RoomGuest[]) {
  const { sandbox } = guest.town
  const [room] = sandbox.service(Rooms).roomsOf(guest.userId)
  const { snapshot } = guest.room?.state ?? {}
  const channels = channelsOf(guest)
  if (room && snapshot) {
    const inside = { ...truth(guest, guests, room, sandbox), channels: [room.id] }
    return disagreements(guest.name, { ...believed(guest), channels }, inside)
  }
  const outside = { room: room?.id, microphone: false, heard: [], channels: [] }
  const belief = { room: snapshot?.roomId, microphone: guest.isMicrophoneOn, heard: guest.heard, channels }
  return disagreements(guest.name, belief, outside)
}

/** Where the service for sound has them. */
function channelsOf({ userId, town: { sandbox, channels } }: RoomGuest): readonly string[] {
  const uid = sandbox.service(RtcTokens).uidOf(userId)
  const ids = sandbox
    .service(Rooms)
    .all()
    .map(({ id }) => id)
  return ids.filter((id) => channels.uidsIn(`room-${id}`).includes(uid))
}

const seatsAs = (seats: readonly { readonly userId: string; readonly isMuted: boolean }[]) =>
  seats.flatMap(({ userId, isMuted }, at) => (userId ? `${at} ${userId}${isMuted ? ' muted' : ''}` : []))

function believed({ room, isMicrophoneOn, heard }: RoomGuest) {
  const { state, currentRoom, rights, applicants } = room!
  const { roomId, selfRole, selfSeatIndex = -1 } = state.snapshot!
  const seats = seatsOf(currentRoom).map((seat) => ({
    userId: isTaken(seat) ? seat.userId : '',
    isMuted: seat.status === 'muted',
  }))
  return {
    room: roomId,
    seats: seatsAs(seats),
    role: selfRole,
    seat: selfSeatIndex,
    applies: state.micApplyState === 'pendingApproval',
    applicants: rights.canViewMicApplicants ? applicants.pending.map(({ userId }) => userId) : [],
    microphone: isMicrophoneOn,
    heard,
  }
}

function truth(guest: RoomGuest, guests: readonly RoomGuest[], room: Room, sandbox: Sandbox) {
  const { userId } = guest
  const isHeard = (other: RoomGuest) => {
    const seat = room.seats[seatIndexOf(room, other.userId)]
    return seat?.isMuted === false && other.room?.audio.isSelfMicrophoneMuted === false
  }
  const others = guests.filter((other) => other !== guest && isHeard(other))
  const numbers = others.map((other) => sandbox.service(RtcTokens).uidOf(other.userId))
  return {
    room: room.id,
    seats: seatsAs(room.seats),
    role: roleOf(room, userId),
    seat: seatIndexOf(room, userId),
    applies: memberOf(room, userId)?.application?.status === 'PENDING',
    applicants: isModerator(room, userId) ? applicantsOf(room).map((applicant) => applicant.userId) : [],
    microphone: isHeard(guest),
    heard: numbers.toSorted((a, b) => a - b),
  }
}
