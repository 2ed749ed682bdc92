/*
 * Plays RongCloud’s kit in a page, with one line to the sandbox’s service. Connecting opens the
 * line, names the user, syncs and enters the known chatrooms again; after that, pushed frames
 * become the kit’s events, and calls become questions whose codes are handed back. When the line
 * is lost, it is opened again until that works or is refused for good. The line, token, user,
 * listeners and rooms belong to the module, so a page has one connection, while the progress lies
 * in local storage.
 */
import type { RCResult } from '@rongcloud/engine'
import type {
  EventListeners,
  Events,
  IAReceivedConversation,
  IAReceivedMessage,
  IInitOption,
} from '@rongcloud/imlib-next'
import type { RongcloudKit } from '../../src/platform/im/rongcloud/rongcloud_kit'
import { FakeRongcloudLine, type Frame, fromSandbox, placeTypes, toSandbox } from './fake_rongcloud_line'

type Entries = Readonly<Record<string, string>>

const events = {
  CONNECTED: 'CONNECTED',
  SUSPEND: 'SUSPEND',
  DISCONNECT: 'DISCONNECT',
  MESSAGES: 'MESSAGES',
  CHATROOM: 'CHATROOM',
  PULL_OFFLINE_MESSAGE_FINISHED: 'PULL_OFFLINE_MESSAGE_FINISHED',
} as typeof Events
const kicked = 31010
const lineIsGone = 30011
const notConnected = 30002

let options: IInitOption | undefined
let token = ''
let userId = ''
let line: FakeRongcloudLine | undefined
const listeners = new Map<Events, EventListeners[Events][]>()
const keptKinds = new Map<string, boolean>()
/**
 * What was registered decides; otherwise a name that begins with RC: counts as kept, and any other
 * doesn’t.
 */
const isKept = (objectName: string) => keptKinds.get(objectName) ?? objectName.startsWith('RC:')
/** The chatrooms that the user is in. Without entries, until they have come. */
const rooms = new Map<string, Entries | undefined>()

/**
 * Adding a listener makes a new list, so one that is added during an event hears from the next one
 * on.
 */
function emit<E extends Events>(event: E, ...values: Parameters<EventListeners[E]>): void {
  for (const listen of listeners.get(event) ?? []) (listen as (...values: unknown[]) => void)(...values)
}

/** What the service counts for a device, which outlives the page. */
const progress = {
  // Kept by user, so userId has to be set before this is read. Changes are merged: setting seq
  // leaves store as it was.
  get: (): Frame => JSON.parse(localStorage.getItem(`rongcloud ${userId}`) ?? '{}'),
  set: (change: Frame) =>
    localStorage.setItem(`rongcloud ${userId}`, JSON.stringify({ ...progress.get(), ...change })),
}

const answer = <T = void>(code: number, data?: T) => ({ code, data }) as RCResult<T>

/** The kit's functions can be watched, which nobody does. */
const api = <Call extends (...values: never[]) => unknown>(call: Call) =>
  Object.assign(call, { monitorable: false, original: call })

async function ask(op: string, fields?: Frame): Promise<Frame & { readonly code: number }> {
  // Without a line this answers 30002 instead of throwing, so callers have just a code to look at.
  return (await line?.ask(op, fields)) ?? { code: notConnected }
}

async function open(): Promise<number> {
  const origin = options?.navigators?.[0] ?? location.origin
  const opened = await FakeRongcloudLine.open(origin, hear, (closeCode) => void lose(closeCode))
  if (!opened) return 30007
  // Asked on the new line directly: the shared one is set once the service has accepted the token,
  // and until then other calls get 30002.
  const { code, userId: id } = await opened.ask('connect', { token })
  if (code !== 0) {
    opened.close()
    return code
  }
  userId = String(id)
  line = opened
  const { store } = await ask('sync', progress.get())
  // A store in the answer replaces the kept one, and counting starts again at 0. Without one, both
  // stay.
  if (store) progress.set({ store, seq: 0 })
  // After a lost line the rooms are still in the map, so they are entered again without the app’s
  // doing. On a first connection there are none.
  for (const roomId of rooms.keys()) void enter(roomId)
  // What waited comes before the answer.
  void opened.ask('ping').then(() => emit(events.PULL_OFFLINE_MESSAGE_FINISHED))
  return 0
}

/**
 * Close code 4001 ends the connection for good, 4002 ends it without an event, and after all
 * others it tries again every 100 milliseconds.
 */
async function lose(closeCode: number): Promise<void> {
  line = undefined
  if (closeCode === 4001) return end(kicked)
  // Another window of the same browser may stay as well. Only the newest one hears something.
  if (closeCode === 4002) return
  emit(events.SUSPEND, lineIsGone)
  for (;;) {
    const code = await open()
    if (code === 0) return emit(events.CONNECTED)
    // Codes above 31000 are final. With 30007, when no line could be opened, it goes on trying.
    if (code > 31000) return end(code)
    await new Promise((wait) => setTimeout(wait, 100))
  }
}

function end(code: number): void {
  // Comes before the event, so that a listener finds no rooms left, and a later connect doesn’t
  // enter the old ones.
  rooms.clear()
  emit(events.DISCONNECT, code)
}

function hear(frame: Frame): void {
  if (frame.push === 'messages') {
    const items = frame.items as readonly { seq?: number; offline?: boolean; message: Frame }[]
    // The last item’s number stands for the whole batch. It is stored and acknowledged before
    // anybody hears the messages. A batch whose last item has no number is passed on without being
    // counted.
    const seq = items.at(-1)?.seq
    if (seq !== undefined) {
      progress.set({ seq })
      line?.tell({ op: 'ack', seq })
    }
    const messages = items.map(({ message, offline = false }) => fromSandbox(message, offline, isKept))
    emit(events.MESSAGES, { messages })
  }
  if (frame.push === 'entries') void pull(String(frame.roomId))
}

async function enter(roomId: string): Promise<number> {
  const { code } = await ask('join', { roomId })
  if (code === 0) {
    // Entries from before a lost line stay, so that pull tells just what has changed since. A new
    // room gets undefined, which makes its first pull a full one.
    if (!rooms.has(roomId)) rooms.set(roomId, undefined)
    void pull(roomId)
  } else rooms.delete(roomId)
  return code
}

/** Every change of the entries is fetched, and told as the difference. */
async function pull(roomId: string): Promise<void> {
  const { code, entries } = await ask('entries', { roomId })
  // The user may have left while the answer was on its way. Setting the entries then would put
  // them back into the room.
  if (code !== 0 || !rooms.has(roomId)) return
  const [before, now] = [rooms.get(roomId), entries as Entries]
  rooms.set(roomId, now)
  const change = (type: number) => (key: string) => ({
    chatroomId: roomId,
    key,
    value: now[key] ?? '',
    type,
    timestamp: 0,
  })
  // Deletions come first. From {a: 1, b: 2} to {b: 3, c: 4} it tells a with type 2 and an empty
  // value, then b and c with type 1. Unchanged entries are left out.
  const updatedEntries = [
    ...Object.keys(before ?? {})
      .filter((key) => !(key in now))
      .map(change(2)),
    ...Object.keys(now)
      .filter((key) => now[key] !== before?.[key])
      .map(change(1)),
  ]
  // Told once the first entries are there, even if there are none: an empty object counts as
  // known, so the next pull doesn’t tell it again.
  if (!before) emit(events.CHATROOM, { entriesSynced: roomId })
  if (updatedEntries.length > 0) emit(events.CHATROOM, { updatedEntries })
}

const mark = async (targetId: string, marks: Frame) => answer((await ask('mark', { targetId, marks })).code)

/**
 * Runs in a page: plays RongCloud's kit over the sandbox's service. Like the real one it comes back by itself only after
 * it was connected once, delivers twice what is sent twice, needs a moment to know the entries of a chatroom, and doesn't
 * leave one that it is still entering.
 */
export const fakeRongcloud: RongcloudKit = {
  Events: events,
  ConversationType: { PRIVATE: 1, GROUP: 3, CHATROOM: 4, SYSTEM: 6 } as RongcloudKit['ConversationType'],
  ChatroomEntryType: { UPDATE: 1, DELETE: 2 } as RongcloudKit['ChatroomEntryType'],
  FileType: { IMAGE: 1, AUDIO: 2 } as RongcloudKit['FileType'],
  MessageDirection: { SEND: 1, RECEIVE: 2 } as RongcloudKit['MessageDirection'],
  NotificationLevel: { NOT_SET: 0, NOT_MESSAGE_NOTIFICATION: 5 } as RongcloudKit['NotificationLevel'],

  init(given) {
    // A second call changes nothing.
    options ??= given
  },
  async destroy() {
    // Comes first, so the DISCONNECT that follows reaches nobody. Clearing the options at the end
    // lets the next init count.
    listeners.clear()
    await fakeRongcloud.disconnect()
    options = undefined
  },
  addEventListener(event, listen) {
    listeners.set(event, [...(listeners.get(event) ?? []), listen])
  },
  registerMessageType(name, isPersited) {
    keptKinds.set(name, isPersited)
    return class {} as never
  },
  async connect(given) {
    // With a line already there, the given token is ignored and the present user is the answer.
    if (line) return answer(0, { userId })
    token = given
    const code = await open()
    // A failed first attempt isn’t repeated: it ends with DISCONNECT, and the app has to connect
    // again.
    if (code !== 0) end(code)
    else emit(events.CONNECTED)
    return answer(code, { userId })
  },
  disconnect: api(async () => {
    line?.close()
    line = undefined
    end(2)
  }),
  getServerTime: () => Date.now(),

  sendMessage: api(async ({ conversationType, targetId }, { messageType, content }) => {
    const message = toSandbox(messageType, content)
    const { code, messageUId, sentTime } = await ask('send', { targetId, key: crypto.randomUUID(), message })
    return answer(code, { conversationType, targetId, messageUId, sentTime } as IAReceivedMessage)
  }),
  async upload({ file }) {
    const headers = { 'Content-Type': file.type, 'X-Im-Token': token }
    const reply = await fetch('/media/im', { method: 'POST', headers, body: file }).catch(() => undefined)
    // 34011 stands in both when the request fails and when the reply carries no code.
    const { code = 34011, data } = reply ? await reply.json() : {}
    const { name, size, type } = file
    return answer(code, { name, uniqueName: name, size, type, downloadUrl: data?.path })
  },
  async getRemoteHistoryMessages({ targetId }, { timestamp = 0, count = 20 } = {}) {
    const { code, messages } = await ask('history', { targetId, before: timestamp, count })
    const list = ((messages ?? []) as readonly Frame[]).map((each) => fromSandbox(each, false, isKept))
    // The service’s order is turned round. A full page counts as a sign of more: with a count of
    // 20, 20 messages give true, even if nothing older exists, and 19 give false.
    return answer(code, { list: list.reverse(), hasMore: list.length === count })
  },

  async getConversationListByTimestamp({ startTime }) {
    const { code, store, conversations } = await ask('sync')
    if (store) progress.set({ store })
    const list = ((conversations ?? []) as readonly Frame[]).map((each) => ({
      conversationType: placeTypes[String(each.conversationType)],
      targetId: each.targetId,
      latestMessage: fromSandbox(each.lastMessage as Frame, false, isKept),
      unreadMessageCount: each.unreadCount,
      isTop: each.top,
      notificationLevel: each.notificationLevel === 'blocked' ? 5 : 0,
      operationTime: each.operationTime,
    }))
    // The service gives the whole list, and what is not later than startTime is dropped here. An
    // equal time is dropped too.
    const changed = list.filter(({ operationTime }) => Number(operationTime) > startTime)
    return answer(code, changed as IAReceivedConversation[])
  },
  setConversationToTop: api(({ targetId }, top = true) => mark(targetId, { top })),
  setConversationNotificationLevel: api(({ targetId }, level) => mark(targetId, { muted: level === 5 })),
  sendSyncReadStatusMessage: ({ targetId }, readTime) => mark(targetId, { readTime }),
  removeConversation: api(({ targetId }) => mark(targetId, { removedTime: Date.now() })),
  clearMessagesUnreadStatus: api(async () => answer(0)),

  async joinExistChatRoom(roomId) {
    return answer(await enter(roomId))
  },
  async quitChatRoom(roomId) {
    // The room goes before the service is asked, so entries still on their way are ignored. For a
    // room that isn’t in the map, the answer is 0 without asking.
    return answer(rooms.delete(roomId) ? (await ask('leave', { roomId })).code : 0)
  },
  async getAllChatRoomEntries(roomId) {
    // While a lost line is being opened again, the code is 30002 but the last known entries still
    // come along. A room whose entries haven’t come yet gives an empty object.
    return answer(line ? 0 : notConnected, rooms.get(roomId) ?? {})
  },
}
