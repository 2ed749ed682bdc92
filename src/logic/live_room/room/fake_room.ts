/*
 * Stands in for a live room and its session in tests, with no network behind it. The constructor
 * builds a snapshot from JSON and puts it into the session state. After that, snapshot edits and
 * default command answers go through `changed`, which also keeps the displayed room in step.
 * Commands write their names into `asked` and then take their result from a replaceable answer
 * function, so a test can refuse, delay or fake it. Chatroom news comes in through `tell`, and a
 * clock for tests runs scheduled work in a microtask.
 */
import { EventStream } from '../../../lib_base/util/event_stream'
import type { JsonMap } from '../../../lib_base/util/record_reader'
import { LiveRoomChatroomEvent } from '../../../model/live_room/events/live_room_chatroom_event'
import { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../../model/live_room/room/live_room_view_data'
import {
  LiveRoomGiftSendResp,
  LiveRoomMessageSendResp,
} from '../../../model/live_room/session/live_room_replies'
import { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import {
  LiveRoomSessionState,
  type LiveRoomSessionStateChanges,
} from '../../../model/live_room/session/live_room_session_state'
import { type Clock, systemClock } from '../../../platform/clock/clock'
import type { LiveRoomGiftSendReq } from '../../../service/live_room/live_room_requests'
import type { LiveRoomContext } from '../live_room_context'
import type { LiveRoomCommands, LiveRoomSession } from '../live_room_session'

/** For tests: a frame takes no time. */
export const quickFrames: Clock = {
  ...systemClock,
  // The delay is ignored, and the returned cancel function does nothing: once scheduled, the
  // callback runs even if the caller cancels it.
  after: (_, run) => {
    queueMicrotask(run)
    return () => {}
  },
}

/**
 * `satisfies` checks each name against the real command interface and still keeps the literal
 * names, so a renamed command fails to compile here.
 */
const roomCommands = [
  'applyMic',
  'cancelMicApply',
  'upSeat',
  'approveMicApply',
  'rejectMicApply',
  'downSeat',
  'muteSeat',
  'unmuteSeat',
  'kickUser',
  'blacklistUser',
] satisfies (keyof LiveRoomCommands)[]

/** For tests: the user, as "me", is in the room "a" or in the one that the test names. */
export class FakeRoom implements LiveRoomContext {
  isActive = true
  hasClosed = false
  /**
   * `RoomActions.run` takes hold of this object before its command and reads `isCurrent`
   * afterwards. Setting the flag to false on the same object therefore reaches an action that is
   * already waiting.
   */
  stay = { isCurrent: true }
  now = 100_000
  state: LiveRoomSessionState
  /**
   * Held apart from the snapshot's room, because the room on display may have another id than the
   * one in the session.
   */
  currentRoom: LiveRoomViewData
  readonly events = new EventStream<LiveRoomChatroomEvent>()
  /** What was asked of the session. */
  readonly asked: string[] = []
  /** What a command comes to; done when it isn't replaced. */
  answerCommand = async (_name: string): Promise<LiveRoomSessionState> =>
    this.changed({ lastErrorMessage: '' })
  /**
   * Echoes the text under an id derived from it: "hi" comes back with the event id "sent hi".
   */
  answerMessage = async (content: string): Promise<LiveRoomMessageSendResp> =>
    LiveRoomMessageSendResp.fromJson({ eventId: `sent ${content}`, content })
  answerGift = async (_: LiveRoomGiftSendReq): Promise<LiveRoomGiftSendResp> =>
    LiveRoomGiftSendResp.fromJson({ success: true })

  /**
   * The given JSON is spread last, so a test overrides just the fields it names; the rest stays at
   * revision 7 and user "me".
   */
  constructor(json: JsonMap = {}) {
    const known = { chatroomId: 'chat', sessionId: 's', revision: 7, selfUserId: 'me', ...json }
    const snapshot = LiveRoomSessionSnapshot.fromJson(known, 'a', 'audio11Seat')
    const args = new LiveRoomRouteArgs({ roomId: snapshot.roomId })
    this.state = LiveRoomSessionState.initial(args).copyWith({ snapshot })
    this.currentRoom = snapshot.room
  }

  /**
   * Field initialisers run before the constructor body, so `state` is still unset here. That is
   * why the session reads `state` and `stay` through getters, and why `events`, which is read at
   * once, has to be declared above this field.
   */
  readonly session = this.#session() as LiveRoomSession

  #session(): Pick<
    LiveRoomSession,
    'realtimeEvents' | 'state' | 'stay' | 'refreshSnapshot' | 'editSnapshot'
  > {
    const room = this
    return {
      realtimeEvents: room.events,
      get stay() {
        return room.stay
      },
      get state() {
        return room.state
      },
      refreshSnapshot: async () => {
        room.asked.push('refresh')
        return room.state
      },
      // Works on the snapshot of this moment and goes through `changed`, so the displayed room
      // follows the edit.
      editSnapshot: (edit) => {
        return room.changed({ snapshot: edit(room.state.snapshot!) })
      },
      ...{
        commands: {
          // Messages and gifts go to their own answer functions and leave no entry in `asked`. The
          // room commands below do leave one, but without their arguments.
          sendMessage: (content: string) => room.answerMessage(content),
          sendGift: (order: LiveRoomGiftSendReq) => room.answerGift(order),
          ...Object.fromEntries(roomCommands.map((name) => [name, () => room.#command(name)])),
        },
        audio: { ensurePublisherRtcGrantAndSync: async () => void room.asked.push('speak') },
      },
    }
  }

  /**
   * The name is noted before the answer is sought, so refused and still pending commands count as
   * asked too. `answerCommand` is looked up per call: replacing it affects later commands, not
   * those under way.
   */
  #command(name: string): Promise<LiveRoomSessionState> {
    this.asked.push(name)
    return this.answerCommand(name)
  }

  /**
   * Needs a snapshot in the state, which the constructor provides. The returned state is the new
   * current one, and command answers rely on that.
   */
  changed(changes: LiveRoomSessionStateChanges): LiveRoomSessionState {
    this.state = this.state.copyWith(changes)
    const { room } = this.state.snapshot!
    // A displayed room with another id stays as it is; only the session's state changes then.
    if (room.summary.roomId === this.currentRoom.summary.roomId) this.currentRoom = room
    return this.state
  }

  get currentAudioRoom() {
    return this.currentRoom instanceof Audio11SeatRoomViewData ? this.currentRoom : undefined
  }

  canUseRoomInteractions = (roomId: string) => !this.hasClosed && this.state.roomId === roomId
  roomNow = () => this.now

  replaceRoom(room: LiveRoomViewData): void {
    const { roomId } = room.summary
    // The two checks are independent, since the displayed room and the session's room can differ.
    // When both match, the snapshot edit sets the displayed room once more through `changed`.
    if (this.currentRoom.summary.roomId === roomId) this.currentRoom = room
    if (this.state.roomId === roomId) this.session.editSnapshot((snapshot) => snapshot.copyWith({ room }))
  }

  /** What the room's chatroom tells. Done when that frame is over. */
  async tell(json: JsonMap): Promise<void> {
    // The event is stamped one past the room's time, 100001 by default, unless the JSON brings its
    // own `createdAt`.
    this.events.emit(LiveRoomChatroomEvent.fromJson({ chatroomId: 'chat', createdAt: this.now + 1, ...json }))
  }

  get lines(): readonly string[] {
    return this.currentRoom.messageFeed.map(({ text }) => text)
  }
}
