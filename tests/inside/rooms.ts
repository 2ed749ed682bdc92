/*
 * Keeps one voice room session for the whole page, binds it to rooms, and reads from its current
 * snapshot who is there, who sits where and who waits for a microphone. `enter` has to come first:
 * it creates the session that the readers use. A listener set up along with the session refreshes
 * the snapshot when an event concerns the user.
 */
import { LiveRoomSessionCoordinator } from '../../src/logic/live_room/session/live_room_session_coordinator'
import { AppServiceRegistry } from '../../src/manager/app_service_registry'
import { LiveRoomRouteArgs } from '../../src/model/live_room/live_room_route_args'
import { LiveRoomTypeRegistry } from '../../src/model/live_room/room/live_room_type'
import {
  Audio11SeatRoomViewData,
  UnsupportedLiveRoomViewData,
} from '../../src/model/live_room/room/live_room_view_data'

/** Runs in the app's own page: a voice room's session, without the room's page. Load it before the first one. */
export { connections, lights, listen, untilHeard } from '../support/rtc_phone'

await AppServiceRegistry.ensureRegistered()
export let session: LiveRoomSessionCoordinator

/** Enters a room, and goes on as its page does: it beats, and looks again after each event about the user. */
export async function enter(roomId: string): Promise<string> {
  // A later room reuses the session, so the listener in `open` is attached just once and events
  // aren't handled twice.
  session ??= open()
  const summary = {
    roomId,
    roomName: '',
    preferredType: 'audio11Seat',
    coverUrl: '',
    heatText: '',
    tagText: '',
  } as const
  const panel = { recentRooms: [], recommendedRooms: [], currentRoomId: roomId }
  // Binding starts from a room of the unsupported kind. `room()` rejects that kind, so `people`
  // works only once the snapshot holds a real `Audio11SeatRoomViewData`.
  const room = UnsupportedLiveRoomViewData.of(summary, panel, LiveRoomTypeRegistry.resolve('audio11Seat'))
  const { lastErrorMessage } = await session.bindRoom(room)
  return lastErrorMessage
}

function open(): LiveRoomSessionCoordinator {
  const opened = new LiveRoomSessionCoordinator(new LiveRoomRouteArgs({ roomId: '' }))
  opened.realtimeEvents.listen(({ targetUserId, chatroomId, shouldRefreshSnapshot }) => {
    const { snapshot } = opened.state
    // An empty target never counts as the user, even if the snapshot's own id were empty. A match
    // also proves that there is a snapshot, which the next line relies on.
    const isMine = targetUserId !== '' && targetUserId === snapshot?.selfUserId
    if (isMine && chatroomId === snapshot.chatroomId && shouldRefreshSnapshot) void opened.refreshSnapshot()
  })
  return opened
}

const room = () => {
  const room = session.state.snapshot?.room
  if (!(room instanceof Audio11SeatRoomViewData)) throw new Error('not in a room')
  return room
}

export function people() {
  const { hostSeat, seats, members } = room()
  // A muted seat is still taken. The host's seat goes into the same map as the others, keyed by
  // seat index, so a repeated index would overwrite the earlier entry.
  const taken = [hostSeat, ...seats].filter(({ status }) => status === 'occupied' || status === 'muted')
  return {
    members: members.length,
    seats: Object.fromEntries(taken.map(({ seatIndex, userId }) => [seatIndex, userId])),
  }
}

/**
 * Gives an empty list while there is no snapshot, where `people` throws.
 */
export const applicants = () => session.state.snapshot?.pendingMicApplicants ?? []
