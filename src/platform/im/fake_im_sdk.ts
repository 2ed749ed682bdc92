import {
  type ImConversation,
  type ImConversationId,
  type ImConversationType,
  type ImNotificationLevel,
  pageOfConversations,
} from './im_conversation'
import { type ImMediaMessage, type ImMessage, newMessage } from './im_message'
import type {
  CreateImSdk,
  ImCodeCallback,
  ImConnectionStatus,
  ImHistoryPolicy,
  ImMediaSendCallback,
  ImPersistence,
  ImRoomCallback,
  ImSdk,
  ImSendCallback,
  ImValueCallback,
} from './im_sdk'

const isSameConversation = (a: ImConversationId, b: ImConversationId): boolean =>
  a.conversationType === b.conversationType && a.targetId === b.targetId && a.channelId === b.channelId

/** The operations of the engine that answer twice. */
type Operation = {
  [Name in keyof ImSdk]-?: Required<ImSdk>[Name] extends (...args: never[]) => Promise<number> ? Name : never
}[keyof ImSdk]

type Codes = Partial<Record<Operation, number>>

/**
 * An engine for tests: it keeps everything in memory and answers at once. A test reads and changes its fields, and
 * says which operations fail and how.
 */
export class FakeImSdk implements ImSdk {
  onMessageReceived: ImSdk['onMessageReceived']
  onConnectionStatusChanged: ImSdk['onConnectionStatusChanged']
  onChatRoomEntriesChanged: ImSdk['onChatRoomEntriesChanged']

  /** Every operation in the order of the calls. */
  readonly calls: { readonly name: Operation; readonly args: readonly unknown[] }[] = []
  /** Operations that are refused at once, with the code; their callbacks never come. */
  readonly refusals: Codes = {}
  /** Operations whose callback reports this code. */
  readonly failures: Codes = {}
  /** Operations that are accepted and never answered. */
  readonly silent = new Set<Operation>()

  status: ImConnectionStatus = 'unconnected'
  conversations: ImConversation[] = []
  /** The oldest first. */
  messages: ImMessage[] = []
  readonly chatRooms = new Map<string, Readonly<Record<string, unknown>>>()
  isDestroyed = false
  #lastMessageId = 0

  constructor(readonly userId = 'me') {}

  /** To hand to whoever creates engines. */
  readonly create: CreateImSdk = async () => this

  countOf(name: Operation): number {
    return this.calls.filter((call) => call.name === name).length
  }

  receive(message: ImMessage, offline = false): void {
    this.messages.push(message)
    this.onMessageReceived?.(message, offline)
  }

  changeStatus(status: ImConnectionStatus): void {
    this.status = status
    this.onConnectionStatusChanged?.(status)
  }

  async #answer(name: Operation, args: readonly unknown[], report: (code: number) => void): Promise<number> {
    this.calls.push({ name, args })
    const refusal = this.refusals[name] ?? 0
    if (refusal === 0 && !this.silent.has(name)) queueMicrotask(() => report(this.failures[name] ?? 0))
    return refusal
  }

  #give<T>(name: Operation, args: readonly unknown[], callback: ImValueCallback<T>, read: () => T) {
    return this.#answer(name, args, (code) =>
      code === 0 ? callback.onSuccess(read()) : callback.onError(code),
    )
  }

  #change(
    name: Operation,
    id: ImConversationId,
    args: readonly unknown[],
    callback: ImCodeCallback,
    changes: Partial<ImConversation>,
  ) {
    return this.#answer(name, [id, ...args], (code) => {
      const known = this.#find(id)
      if (code === 0 && known) Object.assign(known, changes)
      else if (code === 0) this.conversations.push({ ...id, ...changes })
      callback(code)
    })
  }

  #find = (id: ImConversationId) => this.conversations.find((each) => isSameConversation(each, id))

  registerCustomMessage(objectName: string): Promise<number> {
    return this.#answer('registerCustomMessage', [objectName], () => {})
  }
  registerNativeCustomMessage(identifier: string, persistence: ImPersistence): Promise<number> {
    return this.#answer('registerNativeCustomMessage', [identifier, persistence], () => {})
  }

  connect(token: string, limit: number, callback: Parameters<ImSdk['connect']>[2]): Promise<number> {
    return this.#answer('connect', [token, limit], (code) => {
      if (code === 0) this.changeStatus('connected')
      callback(code, code === 0 ? this.userId : '')
    })
  }
  disconnect(receivePush: boolean): Promise<number> {
    this.status = 'unconnected'
    return this.#answer('disconnect', [receivePush], () => {})
  }
  async destroy(): Promise<void> {
    this.isDestroyed = true
  }
  async getConnectionStatus(): Promise<ImConnectionStatus> {
    return this.status
  }

  getTotalUnreadCount(callback: ImValueCallback<number>): Promise<number> {
    return this.#give('getTotalUnreadCount', [], callback, () => this.#unreadOf(() => true))
  }
  getUnreadCountByConversationTypes(
    types: readonly ImConversationType[],
    includeMuted: boolean,
    callback: ImValueCallback<number>,
  ): Promise<number> {
    return this.#give('getUnreadCountByConversationTypes', [types, includeMuted], callback, () =>
      this.#unreadOf((each) => types.includes(each.conversationType)),
    )
  }
  #unreadOf(isCounted: (conversation: ImConversation) => boolean): number {
    return this.conversations.filter(isCounted).reduce((sum, each) => sum + (each.unreadCount ?? 0), 0)
  }

  joinChatRoom(roomId: string, count: number, create: boolean, callback: ImRoomCallback): Promise<number> {
    return this.#answer('joinChatRoom', [roomId, count, create], (code) => callback(code, roomId))
  }
  leaveChatRoom(roomId: string, callback: ImRoomCallback): Promise<number> {
    return this.#answer('leaveChatRoom', [roomId], (code) => callback(code, roomId))
  }
  getChatRoomAllEntries(
    roomId: string,
    callback: ImValueCallback<Readonly<Record<string, unknown>>>,
  ): Promise<number> {
    return this.#give('getChatRoomAllEntries', [roomId], callback, () => this.chatRooms.get(roomId) ?? {})
  }

  getConversations(
    types: readonly ImConversationType[],
    startTime: number,
    count: number,
    callback: ImValueCallback<readonly ImConversation[]>,
  ): Promise<number> {
    return this.#give('getConversations', [types, startTime, count], callback, () =>
      pageOfConversations(this.conversations, types, startTime, count),
    )
  }
  removeConversation(id: ImConversationId, callback: ImCodeCallback): Promise<number> {
    return this.#answer('removeConversation', [id], (code) => {
      if (code === 0) this.conversations = this.conversations.filter((each) => !isSameConversation(each, id))
      callback(code)
    })
  }
  changeConversationNotificationLevel(
    id: ImConversationId,
    notificationLevel: ImNotificationLevel,
    callback: ImCodeCallback,
  ): Promise<number> {
    return this.#change('changeConversationNotificationLevel', id, [notificationLevel], callback, {
      notificationLevel,
    })
  }
  changeConversationTopStatus(id: ImConversationId, top: boolean, callback: ImCodeCallback): Promise<number> {
    return this.#change('changeConversationTopStatus', id, [top], callback, { top })
  }
  clearUnreadCount(id: ImConversationId, timestamp: number, callback: ImCodeCallback): Promise<number> {
    return this.#change('clearUnreadCount', id, [timestamp], callback, { unreadCount: 0 })
  }
  syncConversationReadStatus(
    id: ImConversationId,
    timestamp: number,
    callback: ImCodeCallback,
  ): Promise<number> {
    return this.#answer('syncConversationReadStatus', [id, timestamp], callback)
  }
  getDraftMessage(id: ImConversationId, callback: ImValueCallback<string>): Promise<number> {
    return this.#give('getDraftMessage', [id], callback, () => this.#find(id)?.draft ?? '')
  }
  saveDraftMessage(id: ImConversationId, draft: string, callback: ImCodeCallback): Promise<number> {
    return this.#change('saveDraftMessage', id, [draft], callback, { draft })
  }
  clearDraftMessage(id: ImConversationId, callback: ImCodeCallback): Promise<number> {
    return this.#change('clearDraftMessage', id, [], callback, { draft: '' })
  }

  getMessages(
    id: ImConversationId,
    startTime: number,
    policy: ImHistoryPolicy,
    count: number,
    callback: ImValueCallback<readonly ImMessage[]>,
  ): Promise<number> {
    return this.#give('getMessages', [id, startTime, policy, count], callback, () =>
      this.messages
        .filter(
          (each) => isSameConversation(each, id) && (startTime === 0 || (each.sentTime ?? 0) < startTime),
        )
        .reverse()
        .slice(0, count),
    )
  }

  async createTextMessage(id: ImConversationId, text: string): Promise<ImMessage | undefined> {
    return { ...newMessage(id), messageType: 'text', text }
  }
  async createVoiceMessage(id: ImConversationId, local: string, duration: number) {
    return { ...newMessage(id), messageType: 'voice', local, duration } as const
  }
  async createImageMessage(id: ImConversationId, local: string) {
    return { ...newMessage(id), messageType: 'image', local } as const
  }
  async createGifMessage(id: ImConversationId, local: string) {
    return { ...newMessage(id), messageType: 'gif', local } as const
  }
  async createNativeCustomMessage(
    id: ImConversationId,
    messageIdentifier: string,
    fields: Readonly<Record<string, unknown>>,
  ) {
    return { ...newMessage(id), messageType: 'nativeCustom', messageIdentifier, fields } as const
  }

  sendMessage(message: ImMessage, callback: ImSendCallback): Promise<number> {
    return this.#send('sendMessage', message, callback)
  }
  sendMediaMessage(message: ImMediaMessage, callback: ImMediaSendCallback): Promise<number> {
    return this.#send('sendMediaMessage', message, callback)
  }
  #send(name: Operation, message: ImMessage, callback: ImSendCallback): Promise<number> {
    return this.#answer(name, [message], (code) => {
      const messageId = message.messageId ?? ++this.#lastMessageId
      callback.onSaved({ ...message, messageId, sentStatus: 'sending' })
      const outcome =
        code === 0
          ? ({ sentStatus: 'sent', messageUId: `uid-${messageId}` } as const)
          : { sentStatus: 'failed' as const }
      const sent = { ...message, messageId, ...outcome }
      this.messages.push(sent)
      callback.onSent(code, sent)
    })
  }
  downloadMediaMessage(
    message: ImMediaMessage,
    callback: (code: number | undefined, message: ImMediaMessage | undefined) => void,
  ): Promise<number> {
    return this.#answer('downloadMediaMessage', [message], (code) =>
      callback(code, code === 0 ? { ...message, local: '/downloaded' } : undefined),
    )
  }
}
