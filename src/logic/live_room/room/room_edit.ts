import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../../model/live_room/room/live_room_view_data'
import { localRevision } from '../../../model/live_room/session/live_room_session_revision'
import type {
  LiveRoomSessionSnapshot,
  LiveRoomSessionSnapshotChanges,
} from '../../../model/live_room/session/live_room_session_snapshot'
import { nextMicros } from '../../../platform/clock/clock'
import type { LiveRoomContext } from '../live_room_context'

/** Takes back what an edit has changed, but nothing that has come since. */
export type Undo = () => void

/**
 * Shows at once what the user does in the room, until the back end tells the room anew. Undefined without a voice room
 * and when `edit` finds nothing to change.
 */
export function editRoom(
  room: Pick<LiveRoomContext, 'session'>,
  edit: (
    room: Audio11SeatRoomViewData,
    snapshot: LiveRoomSessionSnapshot,
  ) => LiveRoomSessionSnapshotChanges | undefined,
): Undo | undefined {
  const { session } = room
  const before = session.state.snapshot
  if (!(before?.room instanceof Audio11SeatRoomViewData)) return undefined
  const changes = edit(before.room, before)
  if (!changes) return undefined
  const sessionRevision = localRevision(before.sessionRevision, nextMicros())
  const edited = before.copyWith({ ...changes, sessionRevision })
  session.editSnapshot(() => edited)
  return () => {
    session.editSnapshot((now) => now.copyWith(undone(now, edited, before)))
  }
}

type Snapshot = LiveRoomSessionSnapshot

function undone(now: Snapshot, edited: Snapshot, before: Snapshot): LiveRoomSessionSnapshotChanges {
  const back = <Key extends keyof Snapshot>(key: Key) => (now[key] === edited[key] ? before : now)[key]
  const changes = {
    room: withSeatsBack(now.room, edited.room, before.room),
    pendingMicApplicants: back('pendingMicApplicants'),
    sessionRevision: back('sessionRevision'),
  }
  const isToldAnew = !now.sessionRevision.startsWith(edited.sessionRevision)
  if (isToldAnew) return changes
  return {
    ...changes,
    selfRole: back('selfRole'),
    selfMicApplyStatus: back('selfMicApplyStatus'),
    selfSeatIndex: back('selfSeatIndex'),
    clearSelfSeatIndex: back('selfSeatIndex') === undefined,
  }
}

/** A seat that has changed since is another object. */
function withSeatsBack(now: LiveRoomViewData, edited: LiveRoomViewData, before: LiveRoomViewData) {
  if (!(now instanceof Audio11SeatRoomViewData)) return now
  const seatsBefore = seatsOf(before)
  const earlier = new Map(seatsOf(edited).map((seat, at) => [seat, seatsBefore[at]]))
  return now.changeSeats((seat) => earlier.get(seat) ?? seat)
}
