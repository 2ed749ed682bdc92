import { logger } from '../../../lib_base/log/x_log'
import { systemClock } from '../../clock/clock'
import { fileStore } from '../../files/browser_file_store'
import { browserNetwork } from '../../network/network'
import { type ImConversation, type ImConversationId, pageOfConversations } from '../im_conversation'
import { type ImMediaMessage, type ImMessage, isImMediaMessage, newMessage } from '../im_message'
import { ImCode, type ImCodeCallback, type ImRoomCallback, type ImSdk, type ImValueCallback } from '../im_sdk'
import { readHistory } from './im_history'
import { ImInbox, type ImInboxOwner } from './im_inbox'
import { ImKinds } from './im_kinds'
import { ImMedia } from './im_media'
import { ImRooms } from './im_rooms'
import { removalAt } from './im_rows'
import { ImSender } from './im_sender'
import { ImSession } from './im_session'
import { ImStore } from './im_store'
import type { OpenImTransport } from './im_transport'
import { ImTurn } from './im_turn'
import type { ImNews } from './im_unstored_marks'

/** The code of everything that needs a user, before anyone was connected. */
const notConnected = 33001
/** The code of an operation that the device's storage refused. */
const storeFailed = 33002
const downloadFailed = 30021
/** How many of a chat's newest messages are searched for one that the service has. */
const lookBack = 20

/** Keeps a user's history, conversations and drafts on this device, in step with the service behind the transport. */
export class ImEngine implements ImSdk, ImInboxOwner {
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

  private constructor(
    private readonly appKey: string,
    private readonly openTransport: OpenImTransport,
  ) {
    this.#media = new ImMedia(fileStore, () => this.#userId)
    this.#sender = new ImSender(this.#kinds, this.#media, systemClock)
    this.#inbox = new ImInbox(this, systemClock)
  }

  /** An engine with a user can read their history at once. */
  static async create(appKey: string, userId: string | undefined, open: OpenImTransport): Promise<ImSdk> {
    const engine = new ImEngine(appKey, open)
    if (userId) await engine.openStore(userId)
    return engine
  }

  // The user's store

  async openStore(userId: string): Promise<ImStore> {
    if (this.store && this.#userId === userId) return this.store
    this.store?.close()
    this.store = await ImStore.open(`im_${this.appKey}_${userId}`)
    this.#userId = userId
    const unsent = await this.store.failUnsent()
    this.#media
      .makeRoom(new Set(unsent.map((message) => (isImMediaMessage(message) ? message.local : undefined))))
      .catch((error) => logger.warning(`IM 旧媒体文件清理失败: error=${error}`))
    return this.store
  }

  /** Accepts an operation on the store and answers it through the callback. */
  async #give<T>(callback: ImValueCallback<T>, read: (store: ImStore) => Promise<T>): Promise<number> {
    const { store } = this
    if (!store) return notConnected
    read(store).then(callback.onSuccess, (error) => {
      // A store that was closed meanwhile has to fail, which is no news for the log.
      if (this.store === store) logger.error('IM 本地存储操作失败', { error })
      callback.onError(storeFailed)
    })
    return 0
  }

  #change(callback: ImCodeCallback, write: (store: ImStore) => Promise<void>): Promise<number> {
    return this.#give({ onSuccess: () => callback(0), onError: callback }, write)
  }

  /** The service is told as well, for the user's other devices: now, or as soon as it can be reached. Nobody waits. */
  async #tell(store: ImStore, id: ImConversationId, news: ImNews, write: () => Promise<void>): Promise<void> {
    await store.unstoredMarks.write(id, news, write)
    this.#session?.sendMarks()
  }

  // Kinds of messages

  registerCustomMessage: ImSdk['registerCustomMessage'] = async (objectName, codec) => {
    this.#kinds.addCodec(objectName, codec)
    return 0
  }
  registerNativeCustomMessage: ImSdk['registerNativeCustomMessage'] = async (identifier, persistence) => {
    this.#kinds.native.set(identifier, persistence)
    return 0
  }
  isKept = (message: ImMessage) => this.#kinds.isKept(message)

  // Connection

  connect: ImSdk['connect'] = async (token, limitSeconds, callback) => {
    if (this.#session?.isBusy) return ImCode.connectionExists
    // A session that hasn't got its connection in time goes on, with all that waits for it.
    if (this.#session?.token !== token || this.#session.transport.isStopped) {
      this.#session?.close()
      this.#session = this.#newSession(token)
    }
    void this.#session.connect(limitSeconds * 1000).then(({ code, userId }) => callback(code, userId))
    return 0
  }
  #newSession(token: string): ImSession {
    return new ImSession(token, {
      openTransport: (owner) => this.openTransport(token, owner, this.#kinds.native),
      clock: systemClock,
      network: browserNetwork,
      turn: new ImTurn(),
      roomsOf: ImRooms.of,
      openStore: (userId) => this.openStore(userId),
      onStatus: (status) => this.onConnectionStatusChanged?.(status),
      onDeliveries: (deliveries) => this.#inbox.add(deliveries),
      onEntries: (operation, roomId, entries) => this.onChatRoomEntriesChanged?.(operation, roomId, entries),
    })
  }
  /** Who wants no more push notifications has left for good, chatrooms too. */
  disconnect: ImSdk['disconnect'] = async (receivePush) => {
    this.#session?.close()
    this.#session = undefined
    if (!receivePush) ImRooms.leaveAll()
    return 0
  }
  destroy: ImSdk['destroy'] = async () => {
    this.#session?.close()
    this.#inbox.close()
    this.store?.close()
    this.store = undefined
  }
  getConnectionStatus: ImSdk['getConnectionStatus'] = async () => this.#session?.status ?? 'unconnected'

  // What arrives

  acknowledge(seq: number): void {
    this.#session?.transport.acknowledge(seq)
  }
  onMessage(message: ImMessage, offline: boolean): void {
    this.onMessageReceived?.(this.#kinds.present(message), offline)
  }

  // Chatrooms

  /** Brings none of the room's earlier messages, and creates no room: rooms belong to the back end. */
  joinChatRoom: ImSdk['joinChatRoom'] = (roomId, _messageCount, _autoCreate, callback) =>
    this.#changeRoom('join', roomId, callback)
  leaveChatRoom: ImSdk['leaveChatRoom'] = (roomId, callback) => this.#changeRoom('leave', roomId, callback)
  async #changeRoom(change: 'join' | 'leave', roomId: string, callback: ImRoomCallback): Promise<number> {
    if (!this.#session) return notConnected
    const { rooms, transport } = this.#session
    void rooms[change](transport, roomId).then((code) => callback(code, roomId))
    return 0
  }
  getChatRoomAllEntries: ImSdk['getChatRoomAllEntries'] = async (roomId, callback) => {
    if (!this.#session) return notConnected
    const { rooms, transport } = this.#session
    void rooms.entriesOf(transport, roomId).then(({ code, entries }) => {
      if (code === 0) callback.onSuccess(entries)
      else callback.onError(code)
    })
    return 0
  }

  // Conversations

  getTotalUnreadCount: ImSdk['getTotalUnreadCount'] = (callback) =>
    this.#give(callback, async (store) => unreadOf(await store.conversations()))

  getUnreadCountByConversationTypes: ImSdk['getUnreadCountByConversationTypes'] = (types, muted, callback) =>
    this.#give(callback, async (store) => {
      const isCounted = ({ conversationType, notificationLevel }: ImConversation) =>
        types.includes(conversationType) && (muted || notificationLevel !== 'blocked')
      return unreadOf((await store.conversations()).filter(isCounted))
    })

  getConversations: ImSdk['getConversations'] = (types, startTime, count, callback) =>
    this.#give(callback, async (store) =>
      pageOfConversations(await store.listed(startTime === 0), types, startTime, count).map(
        (conversation) => ({
          ...conversation,
          lastMessage: conversation.lastMessage && this.#kinds.present(conversation.lastMessage),
        }),
      ),
    )

  removeConversation: ImSdk['removeConversation'] = (id, callback) =>
    this.#change(callback, (store) => {
      const now = systemClock.now()
      const news = store.page(id, 0, 1).then(([last]) => removalAt(last?.sentTime ?? now))
      return this.#tell(store, id, news, () => store.removeConversation(id, now))
    })

  changeConversationNotificationLevel: ImSdk['changeConversationNotificationLevel'] = (
    id,
    notificationLevel,
    callback,
  ) =>
    this.#change(callback, (store) => {
      const news = { muted: notificationLevel === 'blocked' }
      const write = () => store.changeConversation(id, { notificationLevel }, systemClock.now(), news)
      return this.#tell(store, id, news, write)
    })

  changeConversationTopStatus: ImSdk['changeConversationTopStatus'] = (id, top, callback) =>
    this.#change(callback, (store) => {
      const write = () => store.changeConversation(id, { top }, systemClock.now(), { top })
      return this.#tell(store, id, { top }, write)
    })

  clearUnreadCount: ImSdk['clearUnreadCount'] = (id, timestamp, callback) =>
    this.#change(callback, (store) => store.clearUnread(id, timestamp, this.isKept))

  /** Nobody has read what isn't here yet. */
  syncConversationReadStatus: ImSdk['syncConversationReadStatus'] = (id, timestamp, callback) =>
    this.#change(callback, async (store) => {
      const last = (await store.page(id, 0, lookBack)).find(({ messageUId }) => messageUId)
      const readTime = Math.min(timestamp, last?.sentTime ?? 0)
      if (readTime > 0) await this.#tell(store, id, { readTime }, () => store.addMark(id, { readTime }))
    })

  getDraftMessage: ImSdk['getDraftMessage'] = (id, callback) =>
    this.#give(callback, async (store) => (await store.conversation(id))?.draft ?? '')

  saveDraftMessage: ImSdk['saveDraftMessage'] = (id, draft, callback) =>
    this.#change(callback, (store) => store.changeConversation(id, { draft }, systemClock.now()))

  clearDraftMessage: ImSdk['clearDraftMessage'] = (id, callback) => this.saveDraftMessage(id, '', callback)

  // Messages

  getMessages: ImSdk['getMessages'] = (id, startTime, policy, count, callback) => {
    const transport = policy === 'localThenRemote' ? this.#session?.transport : undefined
    return this.#give(callback, async (store) =>
      (await readHistory(store, transport, id, startTime, count)).map((message) =>
        this.#kinds.present(message),
      ),
    )
  }

  createTextMessage: ImSdk['createTextMessage'] = async (id, text) => ({
    ...newMessage(id),
    messageType: 'text',
    text,
  })
  createVoiceMessage: ImSdk['createVoiceMessage'] = (id, path, seconds) =>
    this.#media.createVoice(id, path, seconds)
  createImageMessage: ImSdk['createImageMessage'] = (id, path) => this.#media.createImage(id, path)
  createGifMessage: ImSdk['createGifMessage'] = (id, path) => this.#media.createGif(id, path)
  createNativeCustomMessage: ImSdk['createNativeCustomMessage'] = async (id, messageIdentifier, fields) => ({
    ...newMessage(id),
    messageType: 'nativeCustom',
    messageIdentifier,
    fields,
  })

  sendMessage: ImSdk['sendMessage'] = async (message, callback) => {
    const { store } = this
    if (!store) return notConnected
    this.#sender.send(message, store, this.#session?.transport, callback).catch((error) => {
      if (this.store === store) logger.error('IM 消息存储失败', { error })
      callback.onSent(storeFailed, { ...message, sentStatus: 'failed' })
    })
    return 0
  }
  sendMediaMessage: ImSdk['sendMediaMessage'] = (message, callback) => this.sendMessage(message, callback)

  downloadMediaMessage: ImSdk['downloadMediaMessage'] = async (message, callback) => {
    if (!this.store) return notConnected
    this.#download(message, this.store).then(
      (downloaded) => callback(downloaded ? 0 : downloadFailed, downloaded),
      () => callback(downloadFailed, undefined),
    )
    return 0
  }
  async #download(message: ImMediaMessage, store: ImStore): Promise<ImMediaMessage | undefined> {
    const local = await this.#media.download(message)
    if (!local) return undefined
    const downloaded = { ...message, local }
    if (message.messageId !== undefined) await store.update(downloaded)
    return downloaded
  }
}

const unreadOf = (conversations: readonly ImConversation[]) =>
  conversations.reduce((sum, { unreadCount = 0 }) => sum + unreadCount, 0)
