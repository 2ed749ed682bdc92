import { Lifetime } from '../../../lib_base/controller/lifetime'
import { logger } from '../../../lib_base/log/x_log'
import { Attempts } from '../../../lib_base/util/attempts'
import type { Clock } from '../../../platform/clock/clock'
import type { AppLifeCycle } from '../../../platform/host/app_life_cycle'
import type { LiveRoomContext } from '../live_room_context'

/** Brings the session into the room that is on the screen, and tells the back end that the user is still there. */
export class RoomBinding extends Lifetime {
  readonly #binds = new Attempts(this)
  #stopHeartbeat: (() => void) | undefined
  #beatMs = 0
  #isBeating = false

  constructor(
    private readonly room: LiveRoomContext,
    clock?: Clock,
    lifeCycle?: AppLifeCycle,
  ) {
    super(clock)
    // The timers of a hidden app run rarely.
    const stop = lifeCycle?.onChange((state) => {
      if (state === 'resumed' && this.#stopHeartbeat) void this.#beat()
    })
    if (stop) this.own(stop)
  }

  async bindCurrentRoom(): Promise<void> {
    this.stop()
    const bind = this.#binds.begin()
    await this.room.session.bindRoom(this.room.currentRoom)
    if (!bind.isCurrent || !this.room.isActive) return
    this.#keepBeating()
  }

  /** Nothing that still runs counts any more. */
  stop(): void {
    this.#binds.cancel()
    this.#stopHeartbeat?.()
    this.#stopHeartbeat = undefined
    this.#beatMs = 0
  }

  #keepBeating(): void {
    const beatMs = this.room.session.state.snapshot?.heartbeatInterval ?? 0
    if (beatMs === this.#beatMs) return
    this.#stopHeartbeat?.()
    this.#beatMs = beatMs
    this.#stopHeartbeat = beatMs > 0 ? this.every(beatMs, () => void this.#beat()) : undefined
  }

  async #beat(): Promise<void> {
    const { room } = this
    if (!room.isActive || this.#isBeating) return
    this.#isBeating = true
    try {
      await room.session.syncHeartbeat()
    } finally {
      this.#isBeating = false
    }
    if (!room.isActive || !this.#stopHeartbeat) return
    this.#keepBeating()
    const { roomId, lastErrorMessage } = room.state
    if (lastErrorMessage.trim() !== '') {
      logger.warning(`语音厅心跳同步后存在错误: roomId=${roomId} message=${lastErrorMessage}`)
    }
  }
}
