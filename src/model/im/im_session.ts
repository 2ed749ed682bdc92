import type { ImMessage } from '../../platform/im/im_message'
import type { ImEntriesOperation } from '../../platform/im/im_sdk'

export type ImSessionPhase = 'idle' | 'connecting' | 'connected' | 'disconnected' | 'failed'

export interface ImConnectResult {
  /** 0 is success, -1 means that the engine gave no code. */
  readonly code: number
  readonly userId: string
}

export interface ImReceivedMessage {
  readonly message: ImMessage
  /** The message waited at the service while the user was away. */
  readonly offline: boolean
}

/** A change of a voice room's shared state. */
export interface ImChatRoomEntryChange {
  readonly operationType: ImEntriesOperation
  readonly roomId: string
  readonly entries: ReadonlyMap<string, unknown>
}
