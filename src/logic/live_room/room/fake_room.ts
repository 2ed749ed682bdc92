import { EventStream } from '../../../lib_base/util/event_stream'
import type { JsonMap } from '../../../lib_base/util/record_reader'
import { LiveRoomChatroomEvent } from '../../../model/live_room/live_room_chatroom_event'
import { LiveRoomGiftSendResp, LiveRoomMessageSendResp } from '../../../model/live_room/live_room_replies'
import { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import { LiveRoomSessionSnapshot } from '../../../model/live_room/live_room_session_snapshot'
import { LiveRoomSessionState } from '../../../model/live_room/live_room_session_state'
import { Audio11SeatRoomViewData, type LiveRoomViewData } from '../../../model/live_room/live_room_view_data'
import { type Clock, systemClock } from '../../../platform/clock/clock'
import type { LiveRoomContext } from '../live_room_context'
import type { LiveRoomGiftOrder, LiveRoomSession } from '../live_room_session'

/** For tests: a frame takes no time. */
export const quickFrames: Clock = {
  ...systemClock,
  after: (_, run) => {
    queueMicrotask(run)
    return () => {}
  },
}

/** For tests: the user, as "me", is in the room "a" or in the one that the test names. */
export class FakeRoom implements LiveRoomContext {
  isActive = true
  hasClosed = false
  now = 100_000
  state: LiveRoomSessionState
  currentRoom: LiveRoomViewData
  readonly events = new EventStream<LiveRoomChatroomEvent>()
  /** What was asked of the session. */
  readonly asked: string[] = []
  answerMessage = async (content: string): Promise<LiveRoomMessageSendResp> =>
    LiveRoomMessageSendResp.fromJson({ eventId: `sent ${content}`, content })
  answerGift = async (_: LiveRoomGiftOrder): Promise<LiveRoomGiftSendResp> =>
    LiveRoomGiftSendResp.fromJson({ success: true })

  constructor(json: JsonMap = {}) {
    const known = { chatroomId: 'chat', sessionId: 's', revision: 7, selfUserId: 'me', ...json }
    const snapshot = LiveRoomSessionSnapshot.fromJson(known, 'a', 'audio11Seat')
    const args = new LiveRoomRouteArgs({ roomId: snapshot.roomId })
    this.state = LiveRoomSessionState.initial(args).copyWith({ snapshot })
    this.currentRoom = snapshot.room
  }

  readonly session = this.#session() as LiveRoomSession

  #session(): Pick<
    LiveRoomSession,
    'realtimeEvents' | 'state' | 'stay' | 'refreshSnapshot' | 'editSnapshot'
  > {
    const room = this
    return {
      realtimeEvents: room.events,
      stay: { isCurrent: true },
      get state() {
        return room.state
      },
      refreshSnapshot: async () => {
        room.asked.push('refresh')
        return room.state
      },
      editSnapshot: (edit) => {
        room.state = room.state.copyWith({ snapshot: edit(room.state.snapshot!) })
        return room.state
      },
      ...{
        commands: {
          sendMessage: (content: string) => room.answerMessage(content),
          sendGift: (order: LiveRoomGiftOrder) => room.answerGift(order),
        },
        audio: { ensurePublisherRtcGrantAndSync: async () => void room.asked.push('speak') },
      },
    }
  }

  get currentAudioRoom() {
    return this.currentRoom instanceof Audio11SeatRoomViewData ? this.currentRoom : undefined
  }

  canUseRoomInteractions = (roomId: string) => !this.hasClosed && this.state.roomId === roomId
  applySessionState = () => {}
  roomNow = () => this.now

  replaceRoom(room: LiveRoomViewData): void {
    const { roomId } = room.summary
    if (this.currentRoom.summary.roomId === roomId) this.currentRoom = room
    if (this.state.roomId === roomId) this.session.editSnapshot((snapshot) => snapshot.copyWith({ room }))
  }

  /** What the room's chatroom tells. Done when that frame is over. */
  async tell(json: JsonMap): Promise<void> {
    this.events.emit(LiveRoomChatroomEvent.fromJson({ chatroomId: 'chat', createdAt: this.now + 1, ...json }))
  }

  get lines(): readonly string[] {
    return this.currentRoom.messageFeed.map(({ text }) => text)
  }
}
