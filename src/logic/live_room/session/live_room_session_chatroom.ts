import { TimeoutError } from '../../../lib_base/controller/time_limit'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { EventStream } from '../../../lib_base/util/event_stream'
import {
  LiveRoomEntryKey,
  readFloatingBannerVersion,
} from '../../../model/live_room/events/live_room_chatroom_entries'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { LiveRoomChatroomGateway } from '../../../service/live_room/live_room_chatroom_gateway'
import type { LiveRoomOperationGate, RoomVisit } from '../../../service/live_room/live_room_operation_gate'
import { firstRestMs, LiveRoomEntryMirror, longerRest } from './live_room_entry_mirror'
import type { LiveRoomSessionCore, LiveRoomStay } from './live_room_session_core'

const joinLimitMs = 2_000

interface LiveRoomChatroomListeners {
  /** All that the chatroom can tell for now is known, which may be nothing. */
  readonly onEntered: () => void
  /** The user isn't let in, although they are in the room: they may have been put out of it meanwhile. */
  readonly onRefused: () => void
}

/** The session's place in the room's chatroom, whose entries keep the room current. */
export class LiveRoomSessionChatroom {
  readonly floatingBannerRefreshSignals = new EventStream<string>()
  #visit: RoomVisit<void> | undefined

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly gateway: LiveRoomChatroomGateway | undefined,
    private readonly gate: LiveRoomOperationGate,
    private readonly listeners: LiveRoomChatroomListeners,
  ) {}

  isWanted({ enableChatroomSync }: LiveRoomSessionSnapshot): boolean {
    return enableChatroomSync && this.gateway !== undefined
  }

  /** Never fails: a room whose chatroom can't be joined yet is open without it meanwhile. */
  async enter(stay: LiveRoomStay, snapshot: LiveRoomSessionSnapshot, restMs = firstRestMs): Promise<void> {
    await this.#join(stay, snapshot, restMs)
    if (stay.isCurrent) this.listeners.onEntered()
  }

  async #join(stay: LiveRoomStay, snapshot: LiveRoomSessionSnapshot, restMs: number): Promise<void> {
    const { core, gateway } = this
    if (!gateway || !this.isWanted(snapshot)) return this.leave()
    const { chatroomId, roomId } = snapshot
    const mirror = stay.own(
      new LiveRoomEntryMirror(
        gateway,
        chatroomId,
        {
          onEntries: (entries) => core.bindEntries(entries),
          onNews: (entries) => this.#signalBanner(entries.get(LiveRoomEntryKey.floatingBannerVersion)),
        },
        core.clock,
      ),
    )
    core.change({ chatroomPhase: 'joining' })
    const visit = this.gate.enter(chatroomId, {
      join: () => gateway.join(chatroomId),
      leave: () => gateway.leave(chatroomId),
      limitMs: joinLimitMs,
    })
    // The last visit ends only now, so that who enters the same room again isn't out for a moment.
    const before = this.#visit
    this.#visit = visit
    void before?.leave().catch(() => {})
    try {
      await visit.entry
      if (!stay.isCurrent) return
      await mirror.read()
      if (stay.isCurrent) core.change({ chatroomPhase: 'joined' })
    } catch (error) {
      void visit.leave().catch(() => {})
      const about = `roomId=${roomId} chatroomId=${chatroomId} ${errorDetails(error)}`
      logger.warning(`语音房聊天室尚未就绪，保留 RTC 和房间快照: ${about}`)
      if (!stay.isCurrent) return
      stay.disown(mirror)
      core.change({ chatroomPhase: 'failed' })
      if (!(error instanceof TimeoutError)) this.listeners.onRefused()
      stay.after(restMs, () => void this.enter(stay, snapshot, longerRest(restMs)))
    }
  }

  async leave(): Promise<void> {
    const visit = this.#visit
    this.#visit = undefined
    await visit?.leave()
  }

  #signalBanner(value: unknown): void {
    const version = value === undefined ? undefined : readFloatingBannerVersion(value)
    if (version) queueMicrotask(() => this.floatingBannerRefreshSignals.emit(version))
  }
}
