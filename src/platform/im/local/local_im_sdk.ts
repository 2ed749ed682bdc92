import { logger } from '../../../lib_base/log/x_log'
import { type Clock, systemClock } from '../../clock/clock'
import { fileStore } from '../../files/browser_file_store'
import { pageOrigin } from '../../host/page_origin'
import { browserNetwork } from '../../network/network'
import { browserPreferences } from '../../preferences/preferences'
import {
  type ImConversation,
  type ImConversationId,
  type ImConversationType,
  type ImNotificationLevel,
  pageOfConversations,
} from '../im_conversation'
import { type ImMediaMessage, type ImMessage, newMessage } from '../im_message'
import {
  type CreateImSdk,
  ImCode,
  type ImCodeCallback,
  type ImConnectionStatus,
  type ImEngineOptions,
  type ImHistoryPolicy,
  type ImMediaSendCallback,
  type ImMessageCodec,
  type ImPersistence,
  type ImRoomCallback,
  type ImSdk,
  type ImSendCallback,
  type ImValueCallback,
} from '../im_sdk'
import { ImInbox, type ImInboxOwner } from './im_inbox'
import { ImKinds } from './im_kinds'
import { ImMedia } from './im_media'
import { ImSender } from './im_sender'
import { ImSession } from './im_session'
import { ImStore } from './im_store'

const historyLimitMs = 10_000
/** The code of everything that needs a user, before anyone was connected. */
const notConnected = 33001
/** The code of an operation that the device's storage refused. */
const storeFailed = 33002
const downloadFailed = 30021

type Marks = Readonly<Record<string, number | boolean>>

/** The engine that speaks to the IM service at the app's own address and keeps the history in the browser. */
class LocalImSdk implements ImSdk, ImInboxOwner {
  onMessageReceived: ImSdk['onMessageReceived']
  onConnectionStatusChanged: ImSdk['onConnectionStatusChanged']
  onChatRoomEntriesChanged: ImSdk['onChatRoomEntriesChanged']

  store: ImStore | undefined
  #userId = ''
  #session: ImSession | undefined
  readonly #kinds = new ImKinds()
  readonly #media: ImMedia
  readonly #sender: ImSender
  readonly #inbox: ImInbox
  /** Under this key the device remembers whose history to open before anyone is connected. */
  readonly #userKey: string

  constructor(
    private readonly appKey: string,
    private readonly options: ImEngineOptions = {},
    private readonly clock: Clock = systemClock,
  ) {
    this.#userKey = `im_user_${appKey}`
    this.#media = new ImMedia(fileStore, options.fileServer ?? pageOrigin())
    this.#sender = new ImSender(this.#kinds, this.#media, clock)
    this.#inbox = new ImInbox(this, clock)
  }

  // The user's store

  async openLastStore(): Promise<void> {
    const userId = this.options.userId ?? browserPreferences.get(this.#userKey)
    if (userId) await this.#openStore(userId)
  }

  async #openStore(userId: string): Promise<ImStore> {
    if (this.store && this.#userId === userId) return this.store
    this.store?.close()
    this.store = await ImStore.open(`im_${this.appKey}_${userId}`)
    this.#userId = userId
    browserPreferences.set(this.#userKey, userId)
    await this.store.failUnsent()
    return this.store
  }

  /** Accepts an operation on the store and answers it through the callback. */
  async #give<T>(callback: ImValueCallback<T>, read: (store: ImStore) => Promise<T>): Promise<number> {
    if (!this.store) return notConnected
    read(this.store).then(callback.onSuccess, (error) => {
      logger.error('IM 本地存储操作失败', { error })
      callback.onError(storeFailed)
    })
    return 0
  }

  #change(callback: ImCodeCallback, write: (store: ImStore) => Promise<void>): Promise<number> {
    return this.#give({ onSuccess: () => callback(0), onError: callback }, write)
  }

  /** Changes a conversation here, and at the service as soon as it can be reached. */
  async #mark(store: ImStore, { targetId }: ImConversationId, marks: Marks): Promise<void> {
    await store.addMark({ targetId, marks })
    void this.#session?.sendMarks()
  }

  // Kinds of messages

  async registerCustomMessage(objectName: string, codec: ImMessageCodec): Promise<number> {
    this.#kinds.addCodec(objectName, codec)
    return 0
  }
  async registerNativeCustomMessage(identifier: string, persistence: ImPersistence): Promise<number> {
    this.#kinds.addNative(identifier, persistence)
    return 0
  }
  isKept(message: ImMessage): boolean {
    return this.#kinds.isKept(message)
  }

  // Connection

  async connect(
    token: string,
    limitSeconds: number,
    callback: Parameters<ImSdk['connect']>[2],
  ): Promise<number> {
    if (this.#session && !this.#session.link.isStopped) return ImCode.connectionExists
    const session = new ImSession(token, {
      url: `${(this.options.naviServer ?? pageOrigin()).replace(/^http/, 'ws')}/im`,
      clock: this.clock,
      network: browserNetwork,
      openStore: (userId) => this.#openStore(userId),
      onStatus: (status) => this.onConnectionStatusChanged?.(status),
      onDeliveries: (deliveries) => this.#inbox.add(deliveries),
      onEntries: (operation, roomId, entries) => this.onChatRoomEntriesChanged?.(operation, roomId, entries),
    })
    this.#session = session
    void session.connect(limitSeconds * 1000).then(({ code, userId }) => callback(code, userId))
    return 0
  }
  /** Without push notifications nobody uses this device any more, so it forgets whose history it opens. */
  async disconnect(receivePush: boolean): Promise<number> {
    this.#session?.close()
    this.#session = undefined
    if (!receivePush) browserPreferences.remove(this.#userKey)
    return 0
  }
  async destroy(): Promise<void> {
    this.#session?.close()
    this.#inbox.close()
    this.store?.close()
    this.store = undefined
  }
  async getConnectionStatus(): Promise<ImConnectionStatus> {
    return this.#session?.status ?? 'unconnected'
  }

  // Messages that arrive

  acknowledge(seq: number): void {
    this.#session?.link.tell({ op: 'ack', seq })
  }
  onMessage(message: ImMessage, offline: boolean): void {
    this.onMessageReceived?.(this.#kinds.present(message), offline)
  }

  // Chatrooms

  async joinChatRoom(
    roomId: string,
    _count: number,
    create: boolean,
    callback: ImRoomCallback,
  ): Promise<number> {
    if (!this.#session) return notConnected
    void this.#session.joinRoom(roomId, create).then((code) => callback(code, roomId))
    return 0
  }
  async leaveChatRoom(roomId: string, callback: ImRoomCallback): Promise<number> {
    if (!this.#session) return notConnected
    void this.#session.leaveRoom(roomId).then((code) => callback(code, roomId))
    return 0
  }
  async getChatRoomAllEntries(
    roomId: string,
    callback: ImValueCallback<Readonly<Record<string, unknown>>>,
  ): Promise<number> {
    if (!this.#session) return notConnected
    void this.#session.link.ask('entries', { roomId }).then(({ code, entries }) => {
      if (code === 0) callback.onSuccess(entries as Readonly<Record<string, unknown>>)
      else callback.onError(code)
    })
    return 0
  }

  // Conversations

  getTotalUnreadCount(callback: ImValueCallback<number>): Promise<number> {
    return this.#give(callback, async (store) => unreadOf(await store.conversations()))
  }
  getUnreadCountByConversationTypes(
    types: readonly ImConversationType[],
    includeMuted: boolean,
    callback: ImValueCallback<number>,
  ): Promise<number> {
    return this.#give(callback, async (store) => {
      const counted = ({ conversationType, notificationLevel }: ImConversation) =>
        types.includes(conversationType) && (includeMuted || notificationLevel !== 'blocked')
      return unreadOf((await store.conversations()).filter(counted))
    })
  }
  getConversations(
    types: readonly ImConversationType[],
    startTime: number,
    count: number,
    callback: ImValueCallback<readonly ImConversation[]>,
  ): Promise<number> {
    return this.#give(callback, async (store) =>
      pageOfConversations(await store.conversations(), types, startTime, count).map((conversation) => ({
        ...conversation,
        lastMessage: conversation.lastMessage && this.#kinds.present(conversation.lastMessage),
      })),
    )
  }
  /** Its messages stay, and the next one brings it back. */
  removeConversation(id: ImConversationId, callback: ImCodeCallback): Promise<number> {
    return this.#change(callback, async (store) => {
      const [last] = await store.page(id, 0, 1)
      const time = last?.sentTime ?? this.clock.now()
      await store.removeConversation(id)
      await this.#mark(store, id, { removedTime: time, readTime: time })
    })
  }
  changeConversationNotificationLevel(
    id: ImConversationId,
    notificationLevel: ImNotificationLevel,
    callback: ImCodeCallback,
  ): Promise<number> {
    return this.#change(callback, async (store) => {
      await store.changeConversation(id, { notificationLevel }, this.clock.now())
      await this.#mark(store, id, { muted: notificationLevel === 'blocked' })
    })
  }
  changeConversationTopStatus(id: ImConversationId, top: boolean, callback: ImCodeCallback): Promise<number> {
    return this.#change(callback, async (store) => {
      await store.changeConversation(id, { top }, this.clock.now())
      await this.#mark(store, id, { top })
    })
  }
  clearUnreadCount(id: ImConversationId, timestamp: number, callback: ImCodeCallback): Promise<number> {
    return this.#change(callback, (store) => store.clearUnread(id, timestamp))
  }
  syncConversationReadStatus(
    id: ImConversationId,
    readTime: number,
    callback: ImCodeCallback,
  ): Promise<number> {
    return this.#change(callback, (store) => this.#mark(store, id, { readTime }))
  }
  getDraftMessage(id: ImConversationId, callback: ImValueCallback<string>): Promise<number> {
    return this.#give(callback, async (store) => (await store.conversation(id))?.draft ?? '')
  }
  saveDraftMessage(id: ImConversationId, draft: string, callback: ImCodeCallback): Promise<number> {
    return this.#change(callback, (store) => store.changeConversation(id, { draft }, this.clock.now()))
  }
  clearDraftMessage(id: ImConversationId, callback: ImCodeCallback): Promise<number> {
    return this.saveDraftMessage(id, '', callback)
  }

  // Messages

  getMessages(
    id: ImConversationId,
    startTime: number,
    policy: ImHistoryPolicy,
    count: number,
    callback: ImValueCallback<readonly ImMessage[]>,
  ): Promise<number> {
    return this.#give(callback, async (store) => {
      let page = await store.page(id, startTime, count)
      if (policy === 'localThenRemote' && (await this.#fetchMissing(store, id, startTime, count, page))) {
        page = await store.page(id, startTime, count)
      }
      return page.map((message) => this.#kinds.present(message))
    })
  }

  /** True when the service had to be asked, because the page reaches further back than this device's history. */
  async #fetchMissing(
    store: ImStore,
    id: ImConversationId,
    before: number,
    count: number,
    page: readonly ImMessage[],
  ): Promise<boolean> {
    const oldest = page.length < count ? 0 : (page.at(-1)?.sentTime ?? 0)
    if (!this.#session?.link.isOpen || oldest >= (await store.completeFrom(id))) return false
    const { targetId } = id
    const answer = await this.#session.link.ask('history', { targetId, before, count }, historyLimitMs)
    if (answer.code !== 0) return false
    const history = answer.messages as readonly ImMessage[]
    await store.addHistory(id, history, history.length < count ? 0 : (history.at(-1)?.sentTime ?? 0))
    return true
  }

  async createTextMessage(id: ImConversationId, text: string): Promise<ImMessage> {
    return { ...newMessage(id), messageType: 'text', text }
  }
  async createVoiceMessage(id: ImConversationId, local: string, duration: number) {
    if (!(await this.#media.has(local))) return undefined
    return { ...newMessage(id), messageType: 'voice', local, duration } as const
  }
  async createImageMessage(id: ImConversationId, local: string) {
    const picture = await this.#media.describePicture(local)
    if (!picture) return undefined
    const { width: thumbnailWidth, height: thumbnailHeight, thumbnailBase64 } = picture
    const thumbnail = { thumbnailWidth, thumbnailHeight, thumbnailBase64 }
    return { ...newMessage(id), messageType: 'image', local, ...thumbnail } as const
  }
  async createGifMessage(id: ImConversationId, local: string) {
    const picture = await this.#media.describePicture(local)
    if (!picture) return undefined
    const { width, height } = picture
    return { ...newMessage(id), messageType: 'gif', local, width, height } as const
  }
  async createNativeCustomMessage(
    id: ImConversationId,
    messageIdentifier: string,
    fields: Readonly<Record<string, unknown>>,
  ) {
    return { ...newMessage(id), messageType: 'nativeCustom', messageIdentifier, fields } as const
  }

  async sendMessage(message: ImMessage, callback: ImSendCallback): Promise<number> {
    if (!this.store) return notConnected
    void this.#sender.send(message, this.store, this.#session, callback)
    return 0
  }
  sendMediaMessage(message: ImMediaMessage, callback: ImMediaSendCallback): Promise<number> {
    return this.sendMessage(message, callback)
  }
  async downloadMediaMessage(
    message: ImMediaMessage,
    callback: (code: number | undefined, message: ImMediaMessage | undefined) => void,
  ): Promise<number> {
    if (!this.store) return notConnected
    void this.#download(message, this.store).then(
      (downloaded) => callback(downloaded ? 0 : downloadFailed, downloaded),
      () => callback(downloadFailed, undefined),
    )
    return 0
  }
  async #download(message: ImMediaMessage, store: ImStore): Promise<ImMediaMessage | undefined> {
    const local = await this.#media.download(message, `/im/${this.#userId}`)
    if (!local) return undefined
    const downloaded = { ...message, local }
    if (message.messageId !== undefined) await store.update(downloaded)
    return downloaded
  }
}

const unreadOf = (conversations: readonly ImConversation[]) =>
  conversations.reduce((sum, { unreadCount = 0 }) => sum + unreadCount, 0)

export const createLocalImSdk: CreateImSdk = async (appKey, options) => {
  const sdk = new LocalImSdk(appKey, options)
  await sdk.openLastStore()
  return sdk
}
