/*
 * Folds the back end's replies into the session snapshot. Both exported merges first ask whether
 * the reply is older than the snapshot: a gift reply is then dropped, while a command reply still
 * updates the fields about the user. A current reply goes through the shared room and seat
 * patching, and a command adds its members, its applicants and the user's fields on top.
 */
import {
  mergeRealtimeMembersIntoSessionSnapshot,
  mergeRealtimeRoomIntoSessionSnapshot,
  mergeRealtimeSeatsIntoSessionSnapshot,
} from './live_room_realtime_merge'
import type { LiveRoomRealtimeRoom } from './live_room_realtime_records'
import type { LiveRoomCommandResp, LiveRoomGiftSendResp } from './live_room_replies'
import { isOlderRevision } from './live_room_session_revision'
import type { LiveRoomSessionSnapshot } from './live_room_session_snapshot'

interface Reply {
  readonly roomPatch?: LiveRoomRealtimeRoom
  readonly sessionRevision: string
}

/**
 * An empty revision on the reply gives way to that of its room patch. When both are missing the
 * result is '', which can't be compared, so the reply counts as current.
 */
const revisionOf = ({ sessionRevision, roomPatch }: Reply): string =>
  sessionRevision || (roomPatch?.sessionRevision ?? '')

/** The room has changed since the reply was written: what that says of it is old. */
export const isReplyOvertaken = (reply: Reply, snapshot: LiveRoomSessionSnapshot): boolean =>
  isOlderRevision(revisionOf(reply), snapshot.sessionRevision)

/** What a command has changed in the room, and what the user is by now. */
export function mergeCommandRespIntoSessionSnapshot(
  snapshot: LiveRoomSessionSnapshot,
  reply: LiveRoomCommandResp,
): LiveRoomSessionSnapshot {
  const self = {
    selfUserId: reply.selfUserId || snapshot.selfUserId,
    selfRole: reply.selfRole,
    selfSeatIndex: reply.selfSeatIndex,
    clearSelfSeatIndex: reply.selfSeatIndex === undefined,
    selfMicApplyStatus: reply.selfMicApplyStatus,
    selfMicApplyReason: reply.selfMicApplyReason,
    selfMicApplyNotice: reply.selfMicApplyNotice,
    selfRevision: revisionOf(reply) || snapshot.sessionRevision,
  }
  // This must be asked of the snapshot before it is patched. With reply '7' against snapshot '9',
  // room, seats, members and applicants stay as they are, but the user's role, seat and
  // application are taken over and selfRevision becomes '7'.
  if (isReplyOvertaken(reply, snapshot)) return snapshot.copyWith(self)
  const patched = patchRoom(snapshot, reply, reply.seatPatch)
  // The user's fields go last, so they hold over anything the merges before them wrote there.
  return mergeRealtimeMembersIntoSessionSnapshot(patched, reply.memberPatch).copyWith({
    ...self,
    pendingMicApplicants: reply.replacesMicApplicants ? reply.pendingMicApplicants : undefined,
  })
}

export const mergeGiftSendRespIntoSessionSnapshot = (
  snapshot: LiveRoomSessionSnapshot,
  reply: LiveRoomGiftSendResp,
): LiveRoomSessionSnapshot =>
  isReplyOvertaken(reply, snapshot) ? snapshot : patchRoom(snapshot, reply, reply.seatPatches)

function patchRoom(
  snapshot: LiveRoomSessionSnapshot,
  { roomPatch, sessionRevision }: Reply,
  seats: LiveRoomCommandResp['seatPatch'],
): LiveRoomSessionSnapshot {
  const withRoom = roomPatch ? mergeRealtimeRoomIntoSessionSnapshot(snapshot, roomPatch) : snapshot
  return mergeRealtimeSeatsIntoSessionSnapshot(withRoom, seats).copyWith({
    sessionRevision: sessionRevision || undefined,
  })
}
