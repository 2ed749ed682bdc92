import type {
  ImConversation,
  ImConversationId,
  ImConversationType,
  ImNotificationLevel,
} from './im_conversation'
import type { ImMediaMessage, ImMessage, ImUserCustomMessage } from './im_message'

export type ImConnectionStatus =
  | 'networkUnavailable'
  | 'connected'
  | 'connecting'
  | 'unconnected'
  | 'kickedOfflineByOtherClient'
  | 'tokenIncorrect'
  | 'connUserBlocked'
  | 'signOut'
  /** The connection dropped and is being restored. */
  | 'suspend'
  | 'timeout'
  | 'unknown'

/** The codes that callers act on. Every other code but 0 is just a failure. */
export const ImCode = {
  success: 0,
  /** The IM token is void. */
  tokenIncorrect: 31004,
  /** There is a connection already, or one is being restored. */
  connectionExists: 34001,
} as const

export interface ImEngineOptions {
  /** Whose history can be read before anyone is connected. */
  readonly userId?: string
  readonly naviServer?: string
  readonly fileServer?: string
}

/** Whether a kind of message is kept and counts as unread. */
export type ImPersistence = 'none' | 'counted'

export type ImHistoryPolicy = 'local' | 'localThenRemote'

export type ImEntriesOperation = 'update' | 'remove'

export type ImCodeCallback = (code: number | undefined) => void

export type ImRoomCallback = (code: number | undefined, roomId: string | undefined) => void

export interface ImValueCallback<T> {
  onSuccess(value: T | undefined): void
  onError(code: number | undefined): void
}

export interface ImSendCallback {
  /** The message is stored on this device; the copy has its number. */
  onSaved(message: ImMessage | undefined): void
  onSent(code: number | undefined, message: ImMessage | undefined): void
}

export interface ImMediaSendCallback extends ImSendCallback {
  onCanceled(message: ImMessage | undefined): void
}

/** Turns a message of the app's own kind into a plain map and back. */
export interface ImMessageCodec {
  decodeFromMap(map: Readonly<Record<string, unknown>>): ImUserCustomMessage
  toJson(message: ImUserCustomMessage): Readonly<Record<string, unknown>>
}

/**
 * The engine of the IM service: one signed-in user's connection, history and conversations on this device.
 *
 * Every operation answers twice: the call itself with 0 when it was accepted, else with the code of the refusal;
 * the callback with the outcome.
 */
export interface ImSdk {
  onMessageReceived?: (message: ImMessage | undefined, offline: boolean | undefined) => void
  onConnectionStatusChanged?: (status: ImConnectionStatus | undefined) => void
  onChatRoomEntriesChanged?: (
    operation: ImEntriesOperation,
    roomId: string | undefined,
    entries: Readonly<Record<string, unknown>> | undefined,
  ) => void

  /** Messages of this name go through the codec, unless the name is registered as native as well. */
  registerCustomMessage(objectName: string, codec: ImMessageCodec): Promise<number>
  /** Messages of this name arrive as native custom messages with their field map. */
  registerNativeCustomMessage(identifier: string, persistence: ImPersistence): Promise<number>

  /**
   * The time limit ends only the wait for the callback: the engine goes on trying, and restores what drops later, until
   * it is refused or `disconnect` is called. Its status tells.
   */
  connect(
    token: string,
    timeLimitSeconds: number,
    callback: (code: number | undefined, userId: string | undefined) => void,
  ): Promise<number>
  disconnect(receivePush: boolean): Promise<number>
  destroy(): Promise<void>
  getConnectionStatus(): Promise<ImConnectionStatus>

  getTotalUnreadCount(callback: ImValueCallback<number>): Promise<number>
  getUnreadCountByConversationTypes(
    types: readonly ImConversationType[],
    includeMuted: boolean,
    callback: ImValueCallback<number>,
  ): Promise<number>

  joinChatRoom(
    roomId: string,
    messageCount: number,
    autoCreate: boolean,
    callback: ImRoomCallback,
  ): Promise<number>
  leaveChatRoom(roomId: string, callback: ImRoomCallback): Promise<number>
  getChatRoomAllEntries(
    roomId: string,
    callback: ImValueCallback<Readonly<Record<string, unknown>>>,
  ): Promise<number>

  /**
   * The newest conversations whose last operation lies before the start time (0 for the newest of all). Pinned ones stand
   * first on their page, the others follow with the newest first.
   */
  getConversations(
    types: readonly ImConversationType[],
    startTime: number,
    count: number,
    callback: ImValueCallback<readonly ImConversation[]>,
  ): Promise<number>
  removeConversation(conversation: ImConversationId, callback: ImCodeCallback): Promise<number>
  changeConversationNotificationLevel(
    conversation: ImConversationId,
    level: ImNotificationLevel,
    callback: ImCodeCallback,
  ): Promise<number>
  changeConversationTopStatus(
    conversation: ImConversationId,
    top: boolean,
    callback: ImCodeCallback,
  ): Promise<number>
  /** Clears the count on this device only. */
  clearUnreadCount(
    conversation: ImConversationId,
    timestamp: number,
    callback: ImCodeCallback,
  ): Promise<number>
  /** Tells the service, for the user's other devices. */
  syncConversationReadStatus(
    conversation: ImConversationId,
    timestamp: number,
    callback: ImCodeCallback,
  ): Promise<number>
  getDraftMessage(conversation: ImConversationId, callback: ImValueCallback<string>): Promise<number>
  saveDraftMessage(conversation: ImConversationId, draft: string, callback: ImCodeCallback): Promise<number>
  clearDraftMessage(conversation: ImConversationId, callback: ImCodeCallback): Promise<number>

  /** Messages sent before the start time (0 for the newest), the newest first. */
  getMessages(
    conversation: ImConversationId,
    startTime: number,
    policy: ImHistoryPolicy,
    count: number,
    callback: ImValueCallback<readonly ImMessage[]>,
  ): Promise<number>

  createTextMessage(conversation: ImConversationId, text: string): Promise<ImMessage | undefined>
  createVoiceMessage(
    conversation: ImConversationId,
    path: string,
    durationSeconds: number,
  ): Promise<ImMessage | undefined>
  createImageMessage(conversation: ImConversationId, path: string): Promise<ImMessage | undefined>
  createGifMessage(conversation: ImConversationId, path: string): Promise<ImMessage | undefined>
  createNativeCustomMessage(
    conversation: ImConversationId,
    identifier: string,
    fields: Readonly<Record<string, unknown>>,
  ): Promise<ImMessage | undefined>

  sendMessage(message: ImMessage, callback: ImSendCallback): Promise<number>
  sendMediaMessage(message: ImMediaMessage, callback: ImMediaSendCallback): Promise<number>
  /** The callback's message has the path of the file on this device. */
  downloadMediaMessage(
    message: ImMediaMessage,
    callback: (code: number | undefined, message: ImMediaMessage | undefined) => void,
  ): Promise<number>
}

export type CreateImSdk = (appKey: string, options?: ImEngineOptions) => Promise<ImSdk>
