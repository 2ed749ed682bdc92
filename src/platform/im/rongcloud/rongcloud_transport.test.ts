import { afterEach, beforeEach, expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { ImRooms } from '../engine/im_rooms'
import type { ImGreeting, ImTransportOwner } from '../engine/im_transport'
import type { RongcloudKit } from './rongcloud_kit'
import { RongcloudTransport } from './rongcloud_transport'

const chat = { conversationType: 1, targetId: 'bo' }
const textMessage = (sentTime: number, key?: string) => ({
  ...chat,
  messageType: 'RC:TxtMsg',
  content: { content: `${sentTime}`, sendKey: key },
  messageUId: `uid ${sentTime}`,
  messageDirection: key ? 1 : 2,
  sentTime,
  isPersited: true,
  isCounted: true,
})

let transport: RongcloudTransport
let rooms: ImRooms
/** What the service answers who wants into a chatroom. */
let roomCode: number
let quitCode: number
let sync: ImGreeting['sync']
/** What the kit tells. */
let tell: Map<string, (news: object) => void>
/** What was asked of the kit about its list of chats and about rooms. */
let asked: unknown[]
let listCode: number
/** More chats have changed than one answer lists. */
let isBusy: boolean
let history: ReturnType<typeof textMessage>[]
let clock: FakeClock

beforeEach(async () => {
  clock = new FakeClock()
  tell = new Map()
  asked = []
  listCode = 0
  isBusy = false
  roomCode = 0
  quitCode = 0
  history = []
  const kit = {
    Events: {
      MESSAGES: 'messages',
      CHATROOM: 'chatroom',
      CONNECTED: 'connected',
      PULL_OFFLINE_MESSAGE_FINISHED: 'all came',
    },
    ChatroomEntryType: { UPDATE: 1, DELETE: 2 },
    ConversationType: { PRIVATE: 1, CHATROOM: 4, SYSTEM: 6 },
    MessageDirection: { SEND: 1, RECEIVE: 2 },
    NotificationLevel: { NOT_MESSAGE_NOTIFICATION: 5 },
    init() {},
    addEventListener: (event: string, listen: (news: object) => void) => tell.set(event, listen),
    async connect() {
      tell.get('connected')?.({})
      tell.get('all came')?.({})
      return { code: 0 }
    },
    disconnect: async () => {},
    destroy: async () => {},
    getServerTime: () => 9,
    async getConversationListByTimestamp({ startTime, count }: { startTime: number; count: number }) {
      asked.push(`chats since ${startTime}`)
      const listed = { ...chat, latestMessage: textMessage(8), unreadMessageCount: 3, notificationLevel: 5 }
      if (isBusy && startTime > 0) return { code: 0, data: Array.from({ length: count }, () => listed) }
      return listCode === 0 ? { code: 0, data: [listed] } : { code: listCode }
    },
    // In what was sent it has replaced a word.
    sendMessage: async () => ({ code: 21502, data: { messageUId: '', sentTime: 0 } }),
    getRemoteHistoryMessages: async () => ({ code: 0, data: { list: history } }),
    async joinExistChatRoom(roomId: string) {
      asked.push(`into ${roomId}`)
      if (roomCode === 0) tell.get('chatroom')?.({ entriesSynced: roomId })
      return { code: roomCode }
    },
    async quitChatRoom(roomId: string) {
      asked.push(`out of ${roomId}`)
      return { code: quitCode }
    },
    getAllChatRoomEntries: async () => ({ code: 0, data: { seats: '[]' } }),
  } as unknown as RongcloudKit
  rooms = new ImRooms(clock)
  const owner = {
    async greet(greeting: ImGreeting) {
      sync = greeting.sync
      await greeting.connect()
      return true
    },
    onOpen() {},
    onDeliveries() {},
    onRoomsLost: () => rooms.enterAgain(transport, (...change) => asked.push(change)),
  } as Partial<ImTransportOwner> as ImTransportOwner
  const loadKit = async () => kit
  transport = new RongcloudTransport('token', owner, new Map(), { appKey: 'key', loadKit, clock })
  await transport.check()
  await rooms.join(transport, 'room')
  asked = []
})
afterEach(() => transport.stop())

test('each connection asks for the chats that have changed, a new phone for all', async () => {
  // The engine may not have stored this one yet.
  tell.get('messages')?.({ messages: [textMessage(7)] })
  transport.stop()
  // The kit has counted this message, and the engine will, too.
  tell.get('messages')?.({ messages: [textMessage(8)] })
  const state = { store: 'rongcloud', seq: 0, completeFrom: 7 }
  const listed = { targetId: 'bo', unreadCount: 2, notificationLevel: 'blocked', lastMessage: { text: '8' } }
  const known = { sync: { store: 'rongcloud', seq: 0, completeFrom: 9 }, conversations: [listed] }
  expect(await sync(state)).toMatchObject(known)
  expect(await sync({ ...state, store: '' })).toMatchObject(known)
  isBusy = true
  expect((await sync(state))?.conversations).toHaveLength(1)
  expect(asked).toEqual(['chats since 7', 'chats since 0', 'chats since 7', 'chats since 0'])
  // Where the service keeps no history, the phone's own stays, and the next connection asks for all again.
  listCode = 25102
  expect(await sync(state)).toMatchObject({ sync: { store: '' }, conversations: [] })
})

test.each([
  ['the history tells more of it', 0, { code: 0, messageUId: 'uid 8', sentTime: 8 }],
  ['there is no history', 1, { code: 0 }],
])('a message in which the service replaced a word counts as sent; %s', async (_, from, sent) => {
  history = [textMessage(8, 'key')].slice(from)
  const message = { conversationType: 'private', targetId: 'bo', messageType: 'text', text: '…' } as const
  const parcel = { key: 'key', message, content: { text: '…' }, isKept: true, isAgain: false }
  expect(await transport.send(parcel)).toEqual(sent)
})

test.each([
  ['the service has closed a quiet room', { chatroomDestroyed: 'room' }],
  ['the kit couldn’t enter it again', { rejoinedRoom: { chatroomId: 'room', errorCode: -1 } }],
])('who was put out of a chatroom comes back: %s', async (_, news) => {
  tell.get('chatroom')?.(news)
  await settle()
  expect(asked).toEqual(['out of room', 'into room', ['update', 'room', { seats: '[]' }]])
})

test('who was put out comes back once somebody has opened the chatroom again, unless they have left', async () => {
  const isClosed = 23410
  const waitFor = async (ms: number) => {
    asked = []
    await clock.pass(ms)
    return asked
  }
  roomCode = isClosed
  for (let time = 0; time < 2; time++) tell.get('chatroom')?.({ chatroomDestroyed: 'room' })
  await settle()
  expect(await waitFor(30_000)).toEqual(['into room'])
  roomCode = 0
  expect(await waitFor(30_000)).toEqual(['into room', ['update', 'room', { seats: '[]' }]])

  roomCode = isClosed
  tell.get('chatroom')?.({ chatroomDestroyed: 'room' })
  await settle()
  await rooms.leave(transport, 'room')
  expect(await waitFor(60_000)).toEqual([])
})

test('who has left a chatroom isn’t brought back by a join that got no answer, nor taken out by such a leave', async () => {
  const noAnswer = -1
  quitCode = roomCode = noAnswer
  void rooms.join(transport, 'room')
  await settle()
  void rooms.leave(transport, 'room')
  await clock.pass(500)
  expect(asked.splice(0)).toEqual(['into room', 'out of room'])
  await clock.pass(1_000)
  expect(asked.splice(0)).toEqual(['out of room'])
  quitCode = roomCode = 0
  await rooms.join(transport, 'room')
  await clock.pass(60_000)
  expect(asked).toEqual(['into room'])
})
