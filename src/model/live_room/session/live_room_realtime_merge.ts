import {
  type LiveRoomChatroomEntries,
  parseRealtimeMembersFromEntries,
  parseRealtimeRoomFromEntries,
  parseRealtimeStateFromEntries,
} from '../events/live_room_chatroom_entries'
import type { LiveRoomRoleMember } from '../people/live_room_role_member'
import type { LiveRoomSeatData } from '../room/live_room_records'
import { isTaken } from '../room/live_room_seats'
import { LiveRoomTypeRegistry } from '../room/live_room_type'
import { Audio11SeatRoomViewData } from '../room/live_room_view_data'
import {
  type LiveRoomRealtimeMember,
  type LiveRoomRealtimeRoom,
  LiveRoomRealtimeSeat,
  type LiveRoomRealtimeState,
} from './live_room_realtime_records'
import { isOlderRevision } from './live_room_session_revision'
import type { LiveRoomSessionSnapshot, LiveRoomSessionSnapshotChanges } from './live_room_session_snapshot'

const shownFaces = 4

/**
 * The snapshot as its chatroom's entries tell it. Entries that a reply of the back end has overtaken say nothing:
 * newer ones are on their way.
 */
export function mergeChatroomEntriesIntoSessionSnapshot(
  snapshot: LiveRoomSessionSnapshot,
  entries: LiveRoomChatroomEntries,
): LiveRoomSessionSnapshot {
  const state = parseRealtimeStateFromEntries(entries)
  const room = state?.room ?? parseRealtimeRoomFromEntries(entries)
  if (room && isOlderRevision(room.sessionRevision, snapshot.sessionRevision)) return snapshot
  const members = parseRealtimeMembersFromEntries(entries)
  if (!room?.roomId) return replaceRealtimeMembersIntoSessionSnapshot(snapshot, members)
  const merged = state
    ? mergeRealtimeStateIntoSessionSnapshot(snapshot, state)
    : mergeRealtimeRoomIntoSessionSnapshot(snapshot, room)
  return replaceRealtimeMembersIntoSessionSnapshot(merged, members)
}

/** Replaces all that everybody in the room sees; what only the user has stays. */
function mergeRealtimeStateIntoSessionSnapshot(
  snapshot: LiveRoomSessionSnapshot,
  state: LiveRoomRealtimeState,
): LiveRoomSessionSnapshot {
  const self = selfAmong(state, snapshot)
  return snapshot.copyWith({
    ...self,
    room: buildRoomView(state, snapshot.copyWith(self)),
    chatroomId: state.room.chatroomId || snapshot.chatroomId,
    rtcRoomId: state.room.rtcRoomId || snapshot.rtcRoomId,
    pendingMicApplicants: state.seatRequests,
    sessionRevision: state.room.sessionRevision,
  })
}

/**
 * That the user was taken off their seat, or moved, shows at once, so that nobody goes on being heard. That they got
 * one doesn't: it comes with the right to speak, in a reply of the back end.
 */
function selfAmong(
  { room, seats }: LiveRoomRealtimeState,
  { selfSeatIndex, selfUserId, selfRole, selfRevision }: LiveRoomSessionSnapshot,
): LiveRoomSessionSnapshotChanges {
  if (selfSeatIndex === undefined || selfUserId === '') return {}
  // Where entries come one by one, the seats may still be those from before the reply that gave the user theirs.
  if (selfRevision !== '' && selfRevision === room.sessionRevision) return {}
  const own = seats.find(({ status, userId }) => isTaken({ status }) && userId === selfUserId)
  if (own) return { selfSeatIndex: own.seatIndex }
  return {
    clearSelfSeatIndex: true,
    selfMicApplyStatus: '',
    selfRole: selfRole === 'speaker' ? 'audience' : selfRole,
  }
}

function buildRoomView(
  { room, seats, members }: LiveRoomRealtimeState,
  { room: base, selfSeatIndex }: LiveRoomSessionSnapshot,
): Audio11SeatRoomViewData {
  const seatAt = (seatIndex: number) => {
    const empty = LiveRoomRealtimeSeat.fromJson({ seatIndex, isHost: seatIndex === 0 })
    return (seats.find((seat) => seat.seatIndex === seatIndex) ?? empty).toSeatData()
  }
  const visitorAvatars = facesOf(members)
  const { roomId, roomName, heatText, announcement, onlineText } = room
  const { moderators, receptions } = base instanceof Audio11SeatRoomViewData ? base : noStaff
  return new Audio11SeatRoomViewData({
    ...base,
    summary: { ...base.summary, roomId, roomName, heatText },
    typeSpec: LiveRoomTypeRegistry.resolve(base.summary.preferredType),
    header: {
      ...base.header,
      roomName,
      visitorAvatars: visitorAvatars.length > 0 ? visitorAvatars : base.header.visitorAvatars,
    },
    announcement,
    announcementProvided: true,
    eventFeedProvided: true,
    featuredMessage: { ...base.featuredMessage, message: onlineText || '欢迎来到语音厅' },
    hostSeat: seatAt(0),
    seats: Array.from({ length: 10 }, (_, at) => seatAt(at + 1)),
    bottomActions: {
      inputHint: '嗨～',
      applyMicLabel: selfSeatIndex === undefined ? '申请上麦' : '下麦',
      showApplyMic: true,
    },
    members: roleMembersOf(members),
    moderators,
    receptions,
  })
}

const noStaff: Pick<Audio11SeatRoomViewData, 'moderators' | 'receptions'> = { moderators: [], receptions: [] }

export function mergeRealtimeRoomIntoSessionSnapshot(
  snapshot: LiveRoomSessionSnapshot,
  realtime: LiveRoomRealtimeRoom,
): LiveRoomSessionSnapshot {
  const { roomId, roomName, heatText, announcement, onlineText } = realtime
  if (roomId === '') return snapshot
  const { room } = snapshot
  return snapshot.copyWith({
    chatroomId: realtime.chatroomId || snapshot.chatroomId,
    rtcRoomId: realtime.rtcRoomId || snapshot.rtcRoomId,
    sessionRevision: realtime.sessionRevision || snapshot.sessionRevision,
    room:
      room instanceof Audio11SeatRoomViewData
        ? room.copyWith({
            summary: { ...room.summary, roomId, roomName, heatText },
            header: { ...room.header, roomName },
            announcement,
            announcementProvided: true,
            featuredMessage: { ...room.featuredMessage, message: onlineText || room.featuredMessage.message },
          })
        : room,
  })
}

export function mergeRealtimeSeatsIntoSessionSnapshot(
  snapshot: LiveRoomSessionSnapshot,
  patch: readonly LiveRoomRealtimeSeat[],
): LiveRoomSessionSnapshot {
  const { room } = snapshot
  if (patch.length === 0 || !(room instanceof Audio11SeatRoomViewData)) return snapshot
  const changed = new Map(patch.map((seat) => [seat.seatIndex, seat.toSeatData()]))
  const patched = (seat: LiveRoomSeatData) => changed.get(seat.seatIndex) ?? seat
  return snapshot.copyWith({
    room: room.copyWith({ hostSeat: patched(room.hostSeat), seats: room.seats.map(patched) }),
  })
}

/** Some members have come, changed or gone. */
export function mergeRealtimeMembersIntoSessionSnapshot(
  snapshot: LiveRoomSessionSnapshot,
  patch: readonly LiveRoomRealtimeMember[],
): LiveRoomSessionSnapshot {
  const { room } = snapshot
  if (!(room instanceof Audio11SeatRoomViewData)) return snapshot
  const named = room.members.filter(({ userId }) => userId.trim() !== '')
  const members = new Map(named.map((member) => [member.userId.trim(), member]))
  let hasChanged = false
  for (const member of patch) {
    if (member.userId === '') continue
    if (member.removed) hasChanged = members.delete(member.userId) || hasChanged
    else {
      members.set(member.userId, member.toRoleMember())
      hasChanged = true
    }
  }
  if (!hasChanged) return snapshot
  const visitorAvatars = faces([...members.values()].map(({ avatarAsset }) => avatarAsset))
  return withMembers(snapshot, room, [...members.values()], visitorAvatars)
}

/** Some of those who are there, in place of all that were shown. */
export function replaceRealtimeMembersIntoSessionSnapshot(
  snapshot: LiveRoomSessionSnapshot,
  preview: readonly LiveRoomRealtimeMember[],
): LiveRoomSessionSnapshot {
  const { room } = snapshot
  const [visitorAvatars, members] = [facesOf(preview), roleMembersOf(preview)]
  const isEmpty = visitorAvatars.length === 0 && members.length === 0
  if (isEmpty || !(room instanceof Audio11SeatRoomViewData)) return snapshot
  return withMembers(snapshot, room, members, visitorAvatars)
}

const withMembers = (
  snapshot: LiveRoomSessionSnapshot,
  room: Audio11SeatRoomViewData,
  members: readonly LiveRoomRoleMember[],
  visitorAvatars: readonly string[],
) => snapshot.copyWith({ room: room.copyWith({ members, header: { ...room.header, visitorAvatars } }) })

const facesOf = (members: readonly LiveRoomRealtimeMember[]): readonly string[] =>
  faces(members.filter(({ removed }) => !removed).map(({ avatar }) => avatar))

const faces = (avatars: readonly string[]): readonly string[] =>
  [...new Set(avatars.map((avatar) => avatar.trim()))].filter((avatar) => avatar !== '').slice(0, shownFaces)

/** Most changes of a room leave its list of members as it was, and that may name thousands. */
const knownMembers = new WeakMap<readonly LiveRoomRealtimeMember[], readonly LiveRoomRoleMember[]>()

function roleMembersOf(members: readonly LiveRoomRealtimeMember[]): readonly LiveRoomRoleMember[] {
  const roleMembers = knownMembers.get(members) ?? readRoleMembers(members)
  knownMembers.set(members, roleMembers)
  return roleMembers
}

/** Of a member who is named twice, the first entry counts. */
function readRoleMembers(members: readonly LiveRoomRealtimeMember[]): readonly LiveRoomRoleMember[] {
  const known = new Set([''])
  return members
    .filter(({ userId, removed }) => !removed && !known.has(userId) && known.add(userId))
    .map((member) => member.toRoleMember())
}
