import { logger } from '../../lib_base/log/x_log'
import type { ImChatRoomEntryChange } from '../../model/im/im_session'
import type { ImEntriesOperation } from '../../platform/im/im_sdk'
import type { ImConnectionState } from './im_connection_state'
import type { ImUserEngine } from './im_user_engine'

/** The chatrooms behind the voice rooms that the user is in. */
export class ImChatRooms {
  /** The chatrooms that the user wants to be in. */
  readonly #wanted = new Set<string>()
  /** Left while there was no connection; the service has yet to hear of it. */
  readonly #left = new Set<string>()

  constructor(
    private readonly engine: ImUserEngine,
    private readonly state: ImConnectionState,
    private readonly ensureConnected: () => Promise<void>,
  ) {}

  async join(roomId: string): Promise<void> {
    this.#wanted.add(roomId)
    this.#left.delete(roomId)
    await this.ensureConnected()
    // The user may have left while there was no connection.
    if (this.#wanted.has(roomId)) await this.engine.gateway.joinChatRoom(roomId)
  }

  async leave(roomId: string): Promise<void> {
    this.#wanted.delete(roomId)
    if (this.state.phase === 'connected') await this.engine.gateway.leaveChatRoom(roomId)
    else this.#left.add(roomId)
  }

  async allEntries(roomId: string): Promise<ReadonlyMap<string, unknown>> {
    await this.ensureConnected()
    return this.engine.gateway.getChatRoomAllEntries(roomId)
  }

  /** Leaves these rooms now that there is a connection again. */
  leaveLate(): void {
    const rooms = [...this.#left]
    this.#left.clear()
    for (const roomId of rooms) {
      this.leave(roomId).catch((error) =>
        logger.warning(`IM 聊天室补退失败: targetId=${roomId} error=${error}`),
      )
    }
  }

  reset(): void {
    this.#left.clear()
  }
}

/** A change as the engine reports it; undefined when it names no room or no entry. */
export function readEntryChange(
  operationType: ImEntriesOperation,
  roomId = '',
  changes: Readonly<Record<string, unknown>> = {},
): ImChatRoomEntryChange | undefined {
  const entries = new Map(
    Object.entries(changes)
      .map(([key, value]) => [key.trim(), value] as const)
      .filter(([key]) => key !== ''),
  )
  if (roomId.trim() === '' || entries.size === 0) return undefined
  return { operationType, roomId: roomId.trim(), entries }
}
