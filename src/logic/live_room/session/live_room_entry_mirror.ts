import { Lifetime } from '../../../lib_base/controller/lifetime'
import { withTimeLimit } from '../../../lib_base/controller/time_limit'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import type { ImChatRoomEntryChange } from '../../../model/im/im_session'
import {
  type LiveRoomChatroomEntries,
  LiveRoomEntryKey,
} from '../../../model/live_room/events/live_room_chatroom_entries'
import type { Clock } from '../../../platform/clock/clock'
import type { LiveRoomChatroomGateway } from '../../../service/live_room/live_room_chatroom_gateway'

const readLimitMs = 2_000
/** How long to wait before the next try to join a chatroom or read its entries; longer each time, though never for long. */
export const firstRestMs = 2_000
export const longerRest = (ms: number): number => Math.min(ms * 2, 15_000)

const liveRoomKeys = Object.values(LiveRoomEntryKey)

interface LiveRoomEntryListeners {
  /** All entries as they are by now. */
  readonly onEntries: (entries: LiveRoomChatroomEntries) => void
  /** Only those that have just changed. */
  readonly onNews: (entries: LiveRoomChatroomEntries) => void
}

/** The entries of one chatroom, as they were read and have changed since. */
export class LiveRoomEntryMirror extends Lifetime {
  readonly #entries = new Map<string, unknown>()
  /** Keys that changed while the entries were being read, which is older. Undefined from then on. */
  #changed: Set<string> | undefined = new Set()

  constructor(
    private readonly gateway: LiveRoomChatroomGateway,
    private readonly chatroomId: string,
    private readonly listeners: LiveRoomEntryListeners,
    clock: Clock,
  ) {
    super(clock)
    this.listen(gateway.entryChanges, (change) => this.#receive(change))
  }

  /** Never fails: until the entries can be read, the room is as the back end's last reply tells it. */
  async read(restMs = firstRestMs): Promise<void> {
    // What has come until now may be left over from an earlier visit.
    this.#entries.clear()
    this.#changed = new Set()
    try {
      const entries = await withTimeLimit(
        this.gateway.getAllEntries(this.chatroomId),
        readLimitMs,
        this.clock,
      )
      for (const [key, value] of entries) if (!this.#changed?.has(key)) this.#entries.set(key, value)
      this.#changed = undefined
      if (this.isAlive) this.listeners.onEntries(this.#entries)
    } catch (error) {
      const about = `chatroomId=${this.chatroomId} ${errorDetails(error)}`
      logger.warning(`语音厅聊天室 KV 读取失败，继续使用服务端快照兜底: ${about}`)
      this.after(restMs, () => void this.read(longerRest(restMs)))
    }
  }

  #receive(change: ImChatRoomEntryChange): void {
    const { roomId, entries, operationType } = change
    if (roomId !== this.chatroomId || !liveRoomKeys.some((key) => entries.has(key))) return
    for (const [key, value] of entries) {
      this.#changed?.add(key)
      if (operationType === 'remove') this.#entries.delete(key)
      else this.#entries.set(key, value)
    }
    if (operationType === 'update') this.listeners.onNews(entries)
    if (!this.#changed) this.listeners.onEntries(this.#entries)
  }
}
