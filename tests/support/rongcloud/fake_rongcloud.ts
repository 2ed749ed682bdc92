/*
 * Joins one connection, a part for chats and a part for chatrooms, and offers them as the kit's
 * functions. A call such as sendMessage becomes a request over the connection, and a refusal comes
 * back as a code in the result. In the other direction, a pushed frame only tells chats or rooms
 * that there is news; they pull it, and what they get goes through emit to the listeners the app
 * has added. The app's server address is read when a socket is opened, so init has to come before
 * connect.
 */
import type { RCResult } from '@rongcloud/engine'
import type {
  EventListeners,
  Events,
  IAReceivedConversation,
  IAReceivedMessage,
  IInitOption,
} from '@rongcloud/imlib-next'
import type { RongcloudKit } from '../../../src/platform/im/rongcloud/rongcloud_kit'
import { FakeRongcloudChats, type PhoneStorage } from './fake_rongcloud_chats'
import { type Answer, FakeRongcloudConnection, type FakeRongcloudPage } from './fake_rongcloud_connection'
import { FakeRongcloudRooms } from './fake_rongcloud_rooms'
import type { RongcloudMessage } from './rongcloud_content'

const events = {
  CONNECTED: 'CONNECTED',
  SUSPEND: 'SUSPEND',
  DISCONNECT: 'DISCONNECT',
  MESSAGES: 'MESSAGES',
  CHATROOM: 'CHATROOM',
  PULL_OFFLINE_MESSAGE_FINISHED: 'PULL_OFFLINE_MESSAGE_FINISHED',
} as typeof Events
const muted = 5
/**
 * Has to equal ConversationType.CHATROOM below and the place in the service's messages, because
 * received compares the two.
 */
const chatroom = 4
const uploadFailed = 34011

const answer = <T = void>(code: number, data?: T) => ({ code, data, isOk: code === 0 }) as RCResult<T>

/** The kit's functions can be watched, which nobody does. */
const api = <Call extends (...values: never[]) => unknown>(call: Call) =>
  Object.assign(call, { monitorable: false, original: call })

/**
 * RongCloud's kit in one page, written after the official one's own code and as strict:
 *
 *   new RongcloudService(backEnd.sandbox, clock)
 *   const openSocket = () => backEnd.openSocket(nearOrigin + rongcloudPath)
 *   const kit = fakeRongcloud({ storage: localStorage, deviceId: 'ann', openSocket, clock })
 *
 * `storage` is what the phone's pages share. Whatever happens later is set off by `openSocket` and `clock`.
 */
export function fakeRongcloud(page: FakeRongcloudPage & { readonly storage: PhoneStorage }): RongcloudKit {
  const listeners = new Map<Events, EventListeners[Events][]>()
  const kinds = new Map<string, boolean>()
  // Looked up anew for each message, so a kind registered later still takes effect. What is
  // registered wins over the prefix: 'RC:x' counts as kept until it is registered with false,
  // 'VT:x' only once it is registered with true.
  const isKept = (type: string) => kinds.get(type) ?? type.startsWith('RC:')
  function emit<E extends Events>(event: E, ...values: Parameters<EventListeners[E]>): void {
    for (const listen of listeners.get(event) ?? []) (listen as (...values: unknown[]) => void)(...values)
  }
  let options: IInitOption | undefined

  // These callbacks use chats and rooms, which are declared further down. That works because the
  // connection calls none of them before connect.
  const connection = new FakeRongcloudConnection(page, {
    onConnected(isBack) {
      // Chats come first: they load the user's stored counts at once, so a listener to CONNECTED
      // already finds them.
      chats.onConnected(isBack)
      rooms.onConnected(isBack)
      emit(events.CONNECTED)
    },
    onSuspended(code) {
      chats.onLost()
      rooms.onSuspended()
      emit(events.SUSPEND, code)
    },
    onDisconnected(code) {
      chats.onLost()
      rooms.onDisconnected()
      emit(events.DISCONNECT, code)
    },
    onNews(news) {
      if (news.push === 'message') chats.ring(news.time)
      else rooms.hear(news)
    },
  })
  const onMessages = (messages: readonly RongcloudMessage[]) =>
    emit(events.MESSAGES, {
      messages: messages.map((message) => received(message, message.time < connection.connectedAt)),
    })
  const chats = new FakeRongcloudChats(connection, page.storage, isKept, page.clock, {
    onMessages,
    onCaughtUp: () => emit(events.PULL_OFFLINE_MESSAGE_FINISHED),
  })
  const rooms = new FakeRongcloudRooms(connection, page.clock, {
    onMessages,
    onRoomNews: (news) => emit(events.CHATROOM, news),
  })

  function received(message: RongcloudMessage, isOffLineMessage = false): IAReceivedMessage {
    const { uid, from, to, time, place, type, content } = message
    const isOwn = from === connection.userId
    // The target is the other side of the chat, so both directions end up in the same one: for
    // ann, bob's message to her and hers to bob both have the target bob. In a chatroom it is the
    // room, whoever has sent the message.
    return {
      conversationType: place,
      targetId: isOwn || place === chatroom ? to : from,
      messageType: type,
      content,
      messageUId: uid,
      senderUserId: from,
      sentTime: time,
      messageDirection: isOwn ? 1 : 2,
      isOffLineMessage,
      isPersited: isKept(type),
      isCounted: isKept(type),
    } as IAReceivedMessage
  }

  async function ask(op: string, request: object): Promise<Answer> {
    // Without a socket, or when no answer comes in time, this still resolves, with a code other
    // than 0. Callers therefore look at the code before they change what the phone knows.
    return connection.ask(op, request)
  }

  const kit: RongcloudKit = {
    Events: events,
    ConversationType: { PRIVATE: 1, GROUP: 3, CHATROOM: 4, SYSTEM: 6 } as RongcloudKit['ConversationType'],
    ChatroomEntryType: { UPDATE: 1, DELETE: 2 } as RongcloudKit['ChatroomEntryType'],
    FileType: { IMAGE: 1, AUDIO: 2 } as RongcloudKit['FileType'],
    MessageDirection: { SEND: 1, RECEIVE: 2 } as RongcloudKit['MessageDirection'],
    NotificationLevel: { NOT_SET: 0, NOT_MESSAGE_NOTIFICATION: muted } as RongcloudKit['NotificationLevel'],

    init(given) {
      // A second call changes nothing.
      options ??= given
      // Taken from the options that were kept, so a second init sets the same address again. Only
      // after destroy do new options count.
      connection.server = options.navigators?.[0]
    },
    async destroy() {
      // Cleared before the connection is closed, so the DISCONNECT that this sets off reaches no
      // listener.
      listeners.clear()
      await connection.disconnect()
      options = undefined
    },
    addEventListener(event, listen) {
      listeners.set(event, [...(listeners.get(event) ?? []), listen])
    },
    registerMessageType(name, isPersited) {
      kinds.set(name, isPersited)
      return class {} as never
    },
    async connect(token) {
      const code = await connection.connect(token)
      // Read after the wait, since the service's answer is what sets the user's id. After a
      // refusal it is still the earlier one, or empty.
      return answer(code, { userId: connection.userId })
    },
    disconnect: api(() => connection.disconnect()),
    getServerTime: () => connection.serverTime,

    sendMessage: api(async ({ conversationType, targetId }, { messageType: type, content }) => {
      const sent = await ask('send', { targetId, type, content })
      // The service hands this message out again with the next pull; noting its number keeps it
      // from being told as news.
      if (sent.code === 0) chats.noteSent(sent)
      // What failed has the phone's own time, and no number.
      const { code, messageUId = '', sentTime = page.clock.now() } = sent
      return answer(code, { conversationType, targetId, messageUId, sentTime } as IAReceivedMessage)
    }),
    async upload({ file }) {
      const { name, size, type } = file
      const content = new Uint8Array(await file.arrayBuffer())
      // Frames are JSON, so the bytes travel as base64. btoa wants one character per byte, which
      // is what the reduce builds.
      const bytes = btoa(content.reduce((text, byte) => text + String.fromCharCode(byte), ''))
      const { code, address } = await ask('upload', { type, bytes })
      const data = { name, uniqueName: name, size, type, downloadUrl: address }
      // Trouble with the line becomes one code: -1 for a timeout and 30001 for a missing socket
      // both turn into 34011. Codes from 0 to 30000 pass unchanged.
      return answer(code < 0 || code > 30_000 ? uploadFailed : code, data)
    },
    async getRemoteHistoryMessages({ targetId }, { timestamp = 0, count = 20 } = {}) {
      const { code, list = [], hasMore } = await ask('history', { targetId, before: timestamp, count })
      // The arrow function matters: with received passed directly, map would hand it the index as
      // isOffLineMessage.
      return answer(code, { list: list.map((message: RongcloudMessage) => received(message)), hasMore })
    },

    async getConversationListByTimestamp({ startTime, order, count }) {
      const { code, list = [] } = await ask('chats', { startTime, order, count })
      const listed = list.map(({ targetId, last, time }: Answer) => {
        // The service gives the order and the last message; unread, top and muted come from what
        // this phone has stored.
        const { unread, isTop, isMuted } = chats.chat(targetId)
        return {
          conversationType: last.place,
          targetId,
          latestMessage: received(last),
          unreadMessageCount: unread,
          isTop,
          notificationLevel: isMuted ? muted : 0,
          operationTime: time,
        }
      })
      return answer<IAReceivedConversation[]>(code, code === 0 ? listed : undefined)
    },
    setConversationToTop: api(async ({ targetId }, isTop = true) => {
      const { code } = await ask('mark', { targetId, marks: { top: isTop } })
      // Changed here only once the service has agreed, so a failed call leaves the phone as it
      // was.
      if (code === 0) chats.change(targetId, { isTop })
      return answer(code)
    }),
    setConversationNotificationLevel: api(async ({ targetId }, level) => {
      const isMuted = level === muted
      const { code } = await ask('mark', { targetId, marks: { muted: isMuted } })
      if (code === 0) chats.change(targetId, { isMuted })
      return answer(code)
    }),
    async sendSyncReadStatusMessage({ targetId }, readTime) {
      // Leaves this phone's own count alone; clearMessagesUnreadStatus is what resets that.
      return answer((await ask('read', { targetId, readTime })).code)
    },
    removeConversation: api(async ({ targetId }) => {
      const { code } = await ask('remove', { targetId })
      // With countedTo back at 0, the next message counts whatever its time. Top and muted stay as
      // they are.
      if (code === 0) chats.change(targetId, { unread: 0, countedTo: 0 })
      return answer(code)
    }),
    /** Also what comes later counts as read, if it was sent before this. */
    clearMessagesUnreadStatus: api(async ({ targetId }) => {
      // The maximum keeps the mark from going back: at countedTo 5000 and a server time of 4990 it
      // stays 5000.
      const countedTo = Math.max(chats.chat(targetId).countedTo, connection.serverTime)
      chats.change(targetId, { unread: 0, countedTo })
      return answer(0)
    }),

    async joinExistChatRoom(roomId, { count }) {
      return answer(await rooms.join(roomId, count))
    },
    async quitChatRoom(roomId) {
      return answer(await rooms.quit(roomId))
    },
    async getAllChatRoomEntries(roomId) {
      const { code, data } = await rooms.entries(roomId)
      return answer(code, data)
    },
  }
  return kit
}
