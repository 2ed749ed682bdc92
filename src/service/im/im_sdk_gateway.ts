import { logger } from '../../lib_base/log/x_log'
import type { ImConnectResult, ImReceivedMessage } from '../../model/im/im_session'
import { chatTypes, type ImConversation, type ImConversationId } from '../../platform/im/im_conversation'
import { type ImMediaMessage, type ImMessage, isImMediaMessage } from '../../platform/im/im_message'
import type { ImConnectionStatus, ImEngineOptions, ImHistoryPolicy, ImSdk } from '../../platform/im/im_sdk'
import {
  ask,
  changeConversation,
  changeRoom,
  conversationLogKey,
  type ImResultCallback,
  type ImSavedCallback,
  send,
} from './im_engine_calls'
import { ImEngineHost, type ImEngineHostOptions } from './im_engine_host'

const connectLimitSeconds = 30
const conversationPageSize = 50
const conversationFallbackMs = 2000
const messagePageSize = 20
const roomLimitMs = 30_000

export interface ImGatewayListeners {
  readonly onMessageReceived: (received: ImReceivedMessage) => void
  readonly onConnectionStatusChanged: NonNullable<ImSdk['onConnectionStatusChanged']>
  readonly onChatRoomEntriesChanged: NonNullable<ImSdk['onChatRoomEntriesChanged']>
}

/**
 * The only code that talks to the IM engine. Each operation is one call with a result or a Chinese error; without
 * an engine they all fail.
 */
export class RongcloudImSdkGateway {
  readonly #host: ImEngineHost
  #listeners: ImGatewayListeners | undefined

  constructor(options?: ImEngineHostOptions) {
    this.#host = new ImEngineHost((engine) => this.#bindListeners(engine), options)
  }

  // Engine and connection

  get hasEngine(): boolean {
    return this.#host.engine !== undefined
  }

  create(appKey: string, options?: ImEngineOptions): Promise<void> {
    return this.#host.create(appKey, options)
  }

  registerListeners(listeners: ImGatewayListeners): void {
    this.#listeners = listeners
    if (this.#host.engine) this.#bindListeners(this.#host.engine)
  }

  #bindListeners(engine: ImSdk): void {
    engine.onMessageReceived = (message, offline = false) => {
      if (message) this.#listeners?.onMessageReceived({ message, offline })
    }
    engine.onConnectionStatusChanged = (status) => this.#listeners?.onConnectionStatusChanged(status)
    engine.onChatRoomEntriesChanged = (operation, roomId, entries) =>
      this.#listeners?.onChatRoomEntriesChanged(operation, roomId, entries)
  }

  /** Never fails for a refusal: the code tells. */
  connect(token: string): Promise<ImConnectResult> {
    return this.#host.wait(async (engine, call) => {
      const code = await engine.connect(token, connectLimitSeconds, (code = -1, userId = '') =>
        call.done({ code, userId: userId.trim() }),
      )
      if (code !== 0) call.done({ code, userId: '' })
    })
  }

  /** Ends the engine and all that waits for it. A logout wants no more push notifications. */
  disconnect(options: { readonly receivePush?: boolean } = {}): Promise<void> {
    return this.#host.destroy(options.receivePush ?? true)
  }

  async getConnectionStatus(): Promise<ImConnectionStatus> {
    return this.#host.require().getConnectionStatus()
  }

  // Unread counts

  async getTotalUnreadCount(): Promise<number> {
    const texts = {
      name: '获取总未读数',
      callbackWarning: '获取总未读数失败',
      error: (code: number) => `获取未读数失败(code=${code})`,
    }
    return (await ask<number>(this.#host, texts, (sdk, answer) => sdk.getTotalUnreadCount(answer))) ?? 0
  }

  /** Counts private and system conversations, muted ones included. */
  async getUnreadCountByConversationTypes(): Promise<number> {
    const texts = {
      name: '获取按会话类型未读数',
      callbackWarning: '获取按会话类型未读数失败',
      detail: ` conversationTypes=${typeNames(chatTypes)} channelId=null contain=true`,
    }
    const count = await ask<number>(this.#host, texts, (sdk, answer) =>
      sdk.getUnreadCountByConversationTypes(chatTypes, true, answer),
    )
    return count ?? 0
  }

  // Chatrooms

  joinChatRoom(roomId: string): Promise<void> {
    logger.info(`IM SDK 加入聊天室开始: targetId=${roomId} messageCount=0 autoCreate=false`)
    return changeRoom(this.#host, '加入聊天室', roomId, (sdk, done) =>
      sdk.joinChatRoom(roomId, 0, false, done),
    )
  }

  leaveChatRoom(roomId: string): Promise<void> {
    logger.info(`IM SDK 退出聊天室开始: targetId=${roomId}`)
    return changeRoom(this.#host, '退出聊天室', roomId, (sdk, done) => sdk.leaveChatRoom(roomId, done))
  }

  async getChatRoomAllEntries(roomId: string): Promise<ReadonlyMap<string, unknown>> {
    logger.info(`IM SDK 拉取聊天室属性开始: targetId=${roomId}`)
    const texts = {
      name: '拉取聊天室属性',
      error: (code: number) => `加载聊天室属性失败(${code}): ${roomId}`,
      detail: ` targetId=${roomId}`,
      limitMs: roomLimitMs,
    }
    const entries = await ask<Readonly<Record<string, unknown>>>(this.#host, texts, (sdk, answer) =>
      sdk.getChatRoomAllEntries(roomId, answer),
    )
    const map = new Map(Object.entries(entries ?? {}))
    logger.info(`IM SDK 拉取聊天室属性成功: targetId=${roomId} count=${map.size}`)
    return map
  }

  // Conversations

  /** Up to 50, the pinned ones among them first. The start time is 0 for the first page. */
  getConversations(startTime: number, types = chatTypes): Promise<readonly ImConversation[]> {
    const about = `types=${typeNames(types)} channelId=null startTime=${startTime} count=${conversationPageSize}`
    const refusal = (code: number) => new Error(`获取会话列表失败(code=${code})`)
    return this.#host.wait(async (engine, call) => {
      const code = await engine.getConversations(types, startTime, conversationPageSize, {
        onSuccess: (conversations = []) => call.done(conversations),
        onError(code = -1) {
          if (!call.isOpen) return
          logger.warning(`IM SDK 获取会话列表回调失败: code=${code} ${about}`)
          call.fail(refusal(code))
        },
      })
      if (code === 0 || !call.isOpen) return
      // The list may come all the same.
      logger.warning(`IM SDK 获取会话列表同步返回非 0，等待异步回调兜底: code=${code} ${about}`)
      call.limit(conversationFallbackMs, refusal(code))
    })
  }

  removeConversation(conversation: ImConversationId): Promise<void> {
    const texts = { name: '删除会话', isAnnounced: true }
    return changeConversation(this.#host, conversation, texts, (sdk, done) =>
      sdk.removeConversation(conversation, done),
    )
  }

  changeConversationNotificationLevel(conversation: ImConversationId, muted: boolean): Promise<void> {
    const texts = {
      name: '设置会话免打扰',
      errorName: '设置消息免打扰',
      values: ` muted=${muted}`,
      isAnnounced: true,
    }
    return changeConversation(this.#host, conversation, texts, (sdk, done) =>
      sdk.changeConversationNotificationLevel(conversation, muted ? 'blocked' : 'none', done),
    )
  }

  changeConversationTopStatus(conversation: ImConversationId, top: boolean): Promise<void> {
    const texts = { name: '设置会话置顶', values: ` top=${top}`, isAnnounced: true }
    return changeConversation(this.#host, conversation, texts, (sdk, done) =>
      sdk.changeConversationTopStatus(conversation, top, done),
    )
  }

  clearUnreadCount(conversation: ImConversationId, timestamp: number): Promise<void> {
    const texts = { name: '清除未读', values: ` timestamp=${timestamp}` }
    return changeConversation(this.#host, conversation, texts, (sdk, done) =>
      sdk.clearUnreadCount(conversation, timestamp, done),
    )
  }

  syncConversationReadStatus(conversation: ImConversationId, timestamp: number): Promise<void> {
    const texts = { name: '同步会话已读', errorName: '同步已读状态', values: ` timestamp=${timestamp}` }
    return changeConversation(this.#host, conversation, texts, (sdk, done) =>
      sdk.syncConversationReadStatus(conversation, timestamp, done),
    )
  }

  async getDraftMessage(conversation: ImConversationId): Promise<string> {
    const texts = { name: '获取草稿', detail: ` ${conversationLogKey(conversation)}` }
    const draft = await ask<string>(this.#host, texts, (sdk, answer) =>
      sdk.getDraftMessage(conversation, answer),
    )
    return draft ?? ''
  }

  saveDraftMessage(conversation: ImConversationId, draft: string): Promise<void> {
    const texts = { name: '保存草稿', values: ` length=${draft.length}` }
    return changeConversation(this.#host, conversation, texts, (sdk, done) =>
      sdk.saveDraftMessage(conversation, draft, done),
    )
  }

  clearDraftMessage(conversation: ImConversationId): Promise<void> {
    return changeConversation(this.#host, conversation, { name: '清除草稿' }, (sdk, done) =>
      sdk.clearDraftMessage(conversation, done),
    )
  }

  // Messages

  /** Up to 20 messages sent before the start time, which is 0 for the newest. */
  async getMessages(
    conversation: ImConversationId,
    policy: ImHistoryPolicy,
    startTime: number,
  ): Promise<readonly ImMessage[]> {
    const range = `startTime=${startTime} order=before policy=${policy} count=${messagePageSize}`
    const texts = { name: '获取消息', detail: ` ${conversationLogKey(conversation)} ${range}` }
    const messages = await ask<readonly ImMessage[]>(this.#host, texts, (sdk, answer) =>
      sdk.getMessages(conversation, startTime, policy, messagePageSize, answer),
    )
    return messages ?? []
  }

  async createTextMessage(conversation: ImConversationId, text: string): Promise<ImMessage | undefined> {
    return this.#host.require().createTextMessage(conversation, text)
  }

  async createVoiceMessage(
    conversation: ImConversationId,
    durationSeconds: number,
    path: string,
  ): Promise<ImMessage | undefined> {
    return this.#host.require().createVoiceMessage(conversation, path, durationSeconds)
  }

  async createImageMessage(conversation: ImConversationId, path: string): Promise<ImMessage | undefined> {
    return this.#host.require().createImageMessage(conversation, path)
  }

  async createGifMessage(conversation: ImConversationId, path: string): Promise<ImMessage | undefined> {
    return this.#host.require().createGifMessage(conversation, path)
  }

  async createNativeCustomMessage(
    conversation: ImConversationId,
    fields: Readonly<Record<string, unknown>>,
    identifier: string,
  ): Promise<ImMessage | undefined> {
    const engine = this.#host.require()
    const about = `${conversationLogKey(conversation)} identifier=${identifier}`
    logger.info(`IM SDK 创建 native custom 消息开始: ${about} fieldCount=${Object.keys(fields).length}`)
    try {
      const message = await engine.createNativeCustomMessage(conversation, identifier, fields)
      logger.info(`IM SDK 创建 native custom 消息成功: ${about} hasMessage=${message !== undefined}`)
      return message
    } catch (error) {
      logger.error(`IM SDK 创建 native custom 消息失败: ${about}`, { error })
      throw error
    }
  }

  /**
   * Ends when the outcome is known. A message that wasn't delivered is no error: `onResult` gets its code. It fails
   * only when the engine refuses the message outright or ends.
   */
  sendMessage(message: ImMessage, onSaved: ImSavedCallback, onResult: ImResultCallback): Promise<void> {
    if (isImMediaMessage(message) && message.local?.trim()) {
      return this.sendMediaMessage(message, onSaved, onResult)
    }
    const start = (engine: ImSdk, callback: Parameters<ImSdk['sendMessage']>[1]) =>
      engine.sendMessage(message, callback)
    return send(this.#host, message, onSaved, onResult, start, (code) => `发送消息失败(code=${code})`)
  }

  sendMediaMessage(
    message: ImMediaMessage,
    onSaved: ImSavedCallback,
    onResult: ImResultCallback,
  ): Promise<void> {
    const { messageType, local, targetId } = message
    logger.info(`IM SDK 媒体消息发送开始: type=${messageType}, local=${local}, target=${targetId}`)
    const start = (engine: ImSdk, callback: Parameters<ImSdk['sendMediaMessage']>[1]) =>
      engine.sendMediaMessage(message, callback)
    return send(this.#host, message, onSaved, onResult, start, (code) => {
      logger.warning(`IM SDK 媒体消息发送立即失败: code=${code}`)
      return `发送媒体消息失败(code=${code})`
    })
  }

  /** The message with its file on this device; none when that failed. */
  downloadMediaMessage(message: ImMediaMessage): Promise<ImMediaMessage | undefined> {
    return this.#host.wait(async (engine, call) => {
      const code = await engine.downloadMediaMessage(message, (code, downloaded) =>
        call.done(code === 0 ? downloaded : undefined),
      )
      if (code !== 0) call.done(undefined)
    })
  }
}

const typeNames = (types: readonly string[]) => `[${types.join(', ')}]`
