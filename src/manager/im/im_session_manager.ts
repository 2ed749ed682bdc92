import { AppConfigManager } from '../../config/app_config_manager'
import type { AppPublicConfig } from '../../config/app_public_config'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { EventStream } from '../../lib_base/util/event_stream'
import { messageIdentifierForMessage } from '../../model/im/im_custom_messages'
import { ImMessageIdentifier } from '../../model/im/im_identifiers'
import type { ImChatRoomEntryChange, ImReceivedMessage, ImSessionPhase } from '../../model/im/im_session'
import type { Clock } from '../../platform/clock/clock'
import type { ImConversation, ImConversationId } from '../../platform/im/im_conversation'
import type { ImMediaMessage, ImMessage } from '../../platform/im/im_message'
import type { ImConnectionStatus } from '../../platform/im/im_sdk'
import { browserNetwork, type Network, servicesReached } from '../../platform/network/network'
import type { ImResultCallback, ImSavedCallback } from '../../service/im/im_engine_calls'
import { RongcloudImSdkGateway } from '../../service/im/im_sdk_gateway'
import { SessionUnauthorizedRecoveryCoordinator } from '../user/session_unauthorized_recovery_coordinator'
import { UserManager } from '../user/user_manager'
import { ImChatRooms, readEntryChange } from './im_chat_rooms'
import { ImConnection } from './im_connection'
import { ImConnectionState } from './im_connection_state'
import { ImConversations } from './im_conversations'
import { ImEventQueue } from './im_event_queue'
import { ImOwnMessages } from './im_own_messages'
import { ImUnreadCounters } from './im_unread_counters'
import { ImUserEngine } from './im_user_engine'

export interface ImSessionManagerOptions {
  readonly users?: UserManager
  readonly config?: () => AppPublicConfig | undefined
  readonly gateway?: RongcloudImSdkGateway
  readonly network?: Network
  readonly clock?: Clock
  readonly onKickedOffline?: () => unknown
  /** Settles when the services are there that must not miss a message. */
  readonly listeners?: () => Promise<void>
}

/**
 * The signed-in user's one IM session: the connection, the conversations and every message that comes or goes. The
 * streams deliver in a later task, so whoever listens finds the session as the event has left it.
 */
export class ImSessionManager extends Lifetime {
  readonly messageStream = new EventStream<ImMessage>()
  /** The same messages, with whether they waited at the service. */
  readonly receivedMessageStream = new EventStream<ImReceivedMessage>()
  readonly connectionStatusStream = new EventStream<ImConnectionStatus | undefined>()
  readonly chatRoomEntryChanges = new EventStream<ImChatRoomEntryChange>()
  /** Another number whenever conversations have changed. */
  @reactive accessor conversationRevision = 0
  /** Sees each message that arrives first, and keeps it from everyone else by returning true. */
  incomingMessageInterceptor: ((message: ImMessage) => boolean) | undefined

  /** Whose session it is. */
  #userId = ''
  readonly #users: UserManager
  readonly #listeners: () => Promise<void>
  readonly #network: Network
  readonly #engine: ImUserEngine
  readonly #state: ImConnectionState
  readonly #connection: ImConnection
  readonly #rooms: ImChatRooms
  readonly #conversations: ImConversations
  readonly #ownMessages: ImOwnMessages
  readonly #unread: ImUnreadCounters
  readonly #events: ImEventQueue

  constructor(options: ImSessionManagerOptions = {}) {
    super(options.clock)
    const { clock } = this
    const {
      users = registry.find(UserManager),
      config = () => AppConfigManager.instance.cachedConfig,
      gateway = new RongcloudImSdkGateway({ clock }),
      network = browserNetwork,
      onKickedOffline = () => SessionUnauthorizedRecoveryCoordinator.instance.handleKickedOffline(),
      listeners = async () => {},
    } = options
    this.#users = users
    this.#listeners = listeners
    this.#network = network
    this.#engine = new ImUserEngine(gateway, users, config)
    this.#state = new ImConnectionState(clock)
    this.#events = new ImEventQueue(clock)
    this.#unread = new ImUnreadCounters(this.#engine, clock)
    this.#rooms = new ImChatRooms(this.#engine, this.#state, () => this.ensureConnected())
    this.#conversations = new ImConversations(
      this.#engine,
      clock,
      () => this.refreshUnreadCounters(),
      () => this.notifyConversationChanged(),
    )
    this.#ownMessages = new ImOwnMessages(this.#engine, users, clock, (message) =>
      this.publishLocalMessage(message),
    )
    this.#connection = new ImConnection({
      engine: this.#engine,
      state: this.#state,
      users,
      clock,
      onKickedOffline,
      onConnected: () => {
        servicesReached.emit()
        this.#rooms.leaveLate()
        return this.#unread.refresh()
      },
    })
  }

  /** The registry calls it when it takes the manager in. */
  open(): void {
    this.own(() => void this.#engine.destroy().catch(() => {}))
    this.own(this.#unread)
    this.own(this.#events)
    this.own(this.#connection)
    this.#users.hooks.connectIm = () => this.#listeners().then(() => this.ensureConnected())
    // Someone may have signed in again before the logout got here.
    this.#users.hooks.leaveIm = () => this.#users.isLogin || this.handleLoggedOut()
    this.own(this.#network.onChange(() => this.#comeBack()))
    // Nothing reaches a user who has signed out, nor the one who comes next.
    const forOwner =
      <Args extends unknown[]>(handle: (...args: Args) => void) =>
      (...args: Args) => {
        if (this.#engine.isReady) handle(...args)
      }
    this.#engine.bareGateway.registerListeners({
      onMessageReceived: forOwner((received) => {
        if (!this.#isIntercepted(received.message)) this.#publish(received, true)
      }),
      onConnectionStatusChanged: forOwner((status) => {
        this.#emit(this.connectionStatusStream, status)
        this.#connection.handleStatusChanged(status)
      }),
      onChatRoomEntriesChanged: forOwner((...report) => {
        const change = readEntryChange(...report)
        if (change) this.#emit(this.chatRoomEntryChanges, change)
      }),
    })
  }

  // Connection

  get phase(): ImSessionPhase {
    return this.#state.phase
  }
  /** Tells the user what is wrong with the connection; '' while nothing is. */
  get statusText(): string {
    return this.#state.statusText
  }
  get connectionStatus(): ImConnectionStatus | undefined {
    return this.#state.status
  }
  get isConnected(): boolean {
    return this.phase === 'connected'
  }
  get hasConfig(): boolean {
    return this.#engine.appKey !== ''
  }

  /** Done when there is a connection or no hope for one. It never fails: `phase` tells. */
  async ensureConnected({ forceReconnect = false } = {}): Promise<void> {
    if (this.#users.isLogin) {
      this.#takeOver()
      await this.#connection.connect(forceReconnect)
    } else {
      logger.info('IM ensureConnected 跳过: 未登录')
      await this.handleLoggedOut()
    }
  }

  /** Makes this device's history and drafts readable before there is a connection. */
  async prepareLocalCache(): Promise<void> {
    this.#takeOver()
    await this.#connection.prepareLocalCache()
  }

  /** Whoever was signed in before leaves nothing to the one who is now. */
  #takeOver(): void {
    const userId = this.#users.userId.trim()
    if (this.#userId !== '' && this.#userId !== userId) void this.handleLoggedOut()
    this.#userId = userId
  }

  /** The user is back in the app, or the network is back. Who must update the app first has no session yet. */
  #comeBack(): void {
    if (this.#userId !== '' && this.#users.isLogin && this.#network.isOnline) this.#users.connectIm()
  }

  /** Ends the session of whoever was signed in. */
  async handleLoggedOut(): Promise<void> {
    const { phase, connectionStatus = null } = this
    logger.info(`IM 登出清理开始: userId=${this.#users.userId}, phase=${phase}, status=${connectionStatus}`)
    this.#connection.close()
    this.#unread.reset()
    this.#rooms.reset()
    this.notifyConversationChanged()
    this.#state.status = 'unconnected'
    this.#state.show('disconnected', '')
    await this.#engine.destroy({ receivePush: false }).catch(() => {})
    logger.info('IM 登出清理完成')
  }

  // Unread counts

  get totalUnreadCount(): number {
    return this.#unread.total
  }
  /** The badge of the message tab. */
  get chatUnreadCount(): number {
    return this.#unread.chat
  }
  refreshUnreadCounters(): Promise<void> {
    return this.#unread.refresh()
  }

  // Messages that arrive

  #isIntercepted(message: ImMessage): boolean {
    try {
      if (!this.incomingMessageInterceptor?.(message)) return false
    } catch (error) {
      logger.error('IM 消息拦截器执行失败，回退继续进入普通消息流', { error })
      return false
    }
    const name = messageIdentifierForMessage(message) || '-'
    logger.info(
      `IM 收到消息已被拦截，不进入普通消息流: objectName=${name} messageUId=${message.messageUId ?? '-'}`,
    )
    return true
  }

  /** Makes a message that the app wrote itself known as if it had arrived. */
  publishLocalMessage(message: ImMessage): void {
    this.#publish({ message, offline: false }, false)
  }

  #publish(received: ImReceivedMessage, isNew: boolean): void {
    this.#emit(this.messageStream, received.message)
    this.#emit(this.receivedMessageStream, received)
    if (!this.#users.isLogin || !affectsConversations(received.message)) return
    if (isNew) this.#unread.schedule()
    this.notifyConversationChanged()
  }

  #emit<T>(stream: EventStream<T>, event: T): void {
    this.#events.add(() => stream.emit(event))
  }

  // Conversations

  notifyConversationChanged(): void {
    this.conversationRevision++
  }

  /** All conversations of the message tab. Empty while there is no engine. */
  fetchConversations = () => this.#conversations.fetch()
  removeConversation = (conversation: ImConversation) => this.#conversations.remove(conversation)
  setConversationMuted = (conversation: ImConversation, muted: boolean) =>
    this.#conversations.setMuted(conversation, muted)
  setConversationPinned = (conversation: ImConversation, pinned: boolean) =>
    this.#conversations.setPinned(conversation, pinned)
  /** Everything up to the last message is read then. Never fails. */
  markConversationRead = (conversation: ImConversation) => this.#conversations.markRead(conversation)
  clearConversationUnread = (conversation: ImConversation, timestamp: number) =>
    this.#conversations.clearUnread(conversation, timestamp)
  getDraft = (conversation: ImConversation) => this.#conversations.getDraft(conversation)
  saveDraft = (conversation: ImConversation, draft: string) =>
    this.#conversations.saveDraft(conversation, draft)
  clearDraft = (conversation: ImConversation) => this.#conversations.clearDraft(conversation)

  // Messages

  /** Up to 20 messages sent before the time (0 for the newest), the newest first. */
  async fetchMessages(
    conversation: ImConversationId,
    startTime: number,
    { localOnly = false } = {},
  ): Promise<readonly ImMessage[]> {
    const policy = localOnly || !this.isConnected ? 'local' : 'localThenRemote'
    return this.#engine.gateway.getMessages(conversation, policy, startTime)
  }

  // Each gives undefined when the engine can't make the message, such as for a file that is gone.
  createTextMessage = async (conversation: ImConversationId, text: string) =>
    this.#engine.gateway.createTextMessage(conversation, text)
  createVoiceMessage = async (conversation: ImConversationId, durationSeconds: number, path: string) =>
    this.#engine.gateway.createVoiceMessage(conversation, durationSeconds, path)
  createImageMessage = async (conversation: ImConversationId, path: string) =>
    this.#engine.gateway.createImageMessage(conversation, path)
  createGifMessage = async (conversation: ImConversationId, path: string) =>
    this.#engine.gateway.createGifMessage(conversation, path)

  /** Sends a message of the app's own kind; gives the code of the outcome. */
  sendNativeCustomMessage = (
    conversation: ImConversationId,
    identifier: string,
    fields: Readonly<Record<string, unknown>>,
    localKey?: string,
  ): Promise<number> => this.#ownMessages.send(conversation, identifier, fields, localKey)

  /** Ends when the outcome is known, which `onResult` hears with its code. Fails only when it is refused at once. */
  async sendMessage(message: ImMessage, onSaved: ImSavedCallback, onResult: ImResultCallback): Promise<void> {
    await this.#engine.gateway.sendMessage(message, onSaved, onResult)
  }

  /** The message with its file on this device; none when that failed. */
  async downloadMediaMessage(message: ImMediaMessage): Promise<ImMediaMessage | undefined> {
    return this.#engine.gateway.downloadMediaMessage(message).catch(() => undefined)
  }

  // Chatrooms

  joinChatRoom = (roomId: string) => this.#rooms.join(roomId)
  /** Without a connection the service hears of it as soon as there is one, unless the user joins again before. */
  leaveChatRoom = (roomId: string) => this.#rooms.leave(roomId)
  getChatRoomAllEntries = (roomId: string) => this.#rooms.allEntries(roomId)
}

/** Room events and messages of chatrooms leave the message tab alone. */
const affectsConversations = (message: ImMessage): boolean =>
  message.conversationType !== 'chatroom' &&
  messageIdentifierForMessage(message) !== ImMessageIdentifier.liveRoomEvent
