import type { LiveRoomChatroomEvent } from '../../model/live_room/events/live_room_chatroom_event'
import type {
  Audio11SeatRoomViewData,
  LiveRoomViewData,
} from '../../model/live_room/room/live_room_view_data'
import type { LiveRoomSessionState } from '../../model/live_room/session/live_room_session_state'
import type { LiveRoomSession } from './live_room_session'

/** What each role of a room (its seats, its gifts, its feed …) knows of the room. */
export interface LiveRoomContext {
  /** False as soon as the room is being left. Ask after every wait. */
  readonly isActive: boolean
  readonly session: LiveRoomSession
  /** The session's state as the page shows it. */
  readonly state: LiveRoomSessionState
  /** The room on the screen. While one swipes to the next, the session is still in the other. */
  readonly currentRoom: LiveRoomViewData
  /** The room on the screen, else the session's, when it has seats. */
  readonly currentAudioRoom?: Audio11SeatRoomViewData
  /** False for a room that the session isn't in, and once the room has closed. */
  canUseRoomInteractions(roomId: string): boolean
  /** Shows a changed room, and keeps the change in the session when it is in that room. */
  replaceRoom(room: LiveRoomViewData): void
  /** The server's time, where the phone's clock is off. */
  roomNow(): number
}

export interface LiveRoomStateChange {
  readonly previous: LiveRoomSessionState
  readonly next: LiveRoomSessionState
}

/**
 * What a role does when the session's state changes. The controller asks its roles in one fixed order, before and
 * after the new state's room is on the screen.
 */
export interface LiveRoomStateFollower {
  /** True when this role has dealt with the state, and nothing more is to happen. */
  beforeRoom?(change: LiveRoomStateChange): boolean | undefined
  afterRoom?(change: LiveRoomStateChange): void
  /** Another room is on the screen, or none: what belongs to the old one ends. */
  onRoomLeft?(): void
}

/** What a role does about an event that is new, of this room and of this stay. */
export interface LiveRoomEventFollower {
  onEvent(event: LiveRoomChatroomEvent): void
}
