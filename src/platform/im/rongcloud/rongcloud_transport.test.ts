import { afterEach, beforeEach, expect, test } from 'vitest'
import { ImService } from '../../../../sandbox/im/im_service'
import { custom } from '../../../../sandbox/im/message'
import { NearRongcloud } from '../../../../tests/support/near/near_rongcloud'
import { badWord } from '../../../../tests/support/rongcloud/rongcloud_chats'
import { ImRooms } from '../engine/im_rooms'
import type { ImGreeting, ImNewStart, ImTransportOwner } from '../engine/im_transport'
import type { ImMessage } from '../im_message'
import type { RongcloudKit } from './rongcloud_kit'
import { RongcloudTransport } from './rongcloud_transport'

let town: NearRongcloud
let im: ImService
let ann: string
let bo: string
let transport: RongcloudTransport
let rooms: ImRooms
let delivered: ImMessage[]
/** What the device does on a new connection, before requests pass. */
let introduce: (greeting: ImGreeting) => Promise<void>
/** What was asked of the kit about its list of chats and about rooms, and what the app heard of rooms then. */
let asked: unknown[]
/** What the kit answers for once in place of the truth. */
let odd: Partial<RongcloudKit>
let tellOfRooms: (news: object) => void

const answering = (code: number, data?: object) => (async () => ({ code, data })) as never

beforeEach(async () => {
  town = new NearRongcloud()
  im = town.sandbox.service(ImService)
  ann = town.person('ann')
  bo = town.person('bo')
  im.rooms.open('room')
  im.writeRoomEntries('room', { seats: '[]' })
  introduce = async () => {}
  asked = []
  delivered = []
  odd = {}
  const { clock, kit: real } = town
  const kit: RongcloudKit = {
    ...real,
    addEventListener(event, listen) {
      if (event === real.Events.CHATROOM) tellOfRooms = listen as typeof tellOfRooms
      real.addEventListener(event, listen)
    },
    getConversationListByTimestamp(options) {
      asked.push(`chats since ${options.startTime}`)
      return { ...real, ...odd }.getConversationListByTimestamp(options)
    },
    sendSyncReadStatusMessage: (...note) => ({ ...real, ...odd }).sendSyncReadStatusMessage(...note),
    getRemoteHistoryMessages: (...request) => ({ ...real, ...odd }).getRemoteHistoryMessages(...request),
    joinExistChatRoom(roomId, options) {
      asked.push(`into ${roomId}`)
      return { ...real, ...odd }.joinExistChatRoom(roomId, options)
    },
    quitChatRoom(roomId) {
      asked.push(`out of ${roomId}`)
      return { ...real, ...odd }.quitChatRoom(roomId)
    },
  }
  rooms = new ImRooms(clock)
  const owner = {
    async greet(greeting: ImGreeting) {
      await greeting.connect()
      await introduce(greeting)
      return true
    },
    onOpen() {},
    onLost() {},
    onDeliveries: (deliveries) => delivered.push(...deliveries.map(({ message }) => message)),
    onEntries() {},
    onRoomsLost: () => rooms.enterAgain(transport, (...change) => asked.push(change)),
  } as Partial<ImTransportOwner> as ImTransportOwner
  const loadKit = async () => kit
  transport = new RongcloudTransport(town.signIn(ann, 'phone').imToken, owner, new Map(), {
    appKey: 'key',
    loadKit,
    clock,
  })
  void transport.check()
  void rooms.join(transport, 'room')
  await clock.pass(100)
  asked = []
})
afterEach(async () => {
  transport.stop()
  await town.close()
})

const settled = async <T>(asking: Promise<T>): Promise<T> => {
  await town.clock.pass(100)
  return asking
}

const write = (text: string, from = bo) => im.send(from, ann, { messageType: 'text', text })

test('each connection asks for the chats that have changed, a phone that may lack some for all', async () => {
  const { clock, line } = town
  const since = clock.now()
  // The engine may not have stored the last one yet.
  for (const text of ['1', '2']) write(text)
  await clock.pass(100)
  im.conversations.mark(ann, bo, { muted: true })
  line.set('cut')
  // The kit will have counted this message, and the engine will, too.
  write('3')
  const { lastTime } = im.conversations
  const state = { store: 'rongcloud 1000', seq: 0, completeFrom: since }
  const starts: (ImNewStart | undefined)[] = []
  introduce = async ({ sync }) => {
    for (const store of [state.store, '', 'rongcloud']) starts.push(await sync({ ...state, store }))
    // More chats change than one answer lists.
    for (let at = 0; at < 1001; at++) write('你好', town.person(`${at}`))
    starts.push(await sync(state))
    odd.getConversationListByTimestamp = answering(25102)
    starts.push(await sync(state))
  }
  line.set('open')
  await clock.pass(10_000)
  const listed = { targetId: bo, unreadCount: 2, notificationLevel: 'blocked', lastMessage: { text: '3' } }
  const [changed, all, allAgain, newest, none] = starts
  for (const known of [changed, all, allAgain])
    expect(known).toMatchObject({ sync: { store: state.store, seq: 0 }, conversations: [listed] })
  expect(changed?.sync.completeFrom).toBeGreaterThan(lastTime)
  expect(newest?.conversations[0]?.operationTime).toBe(im.conversations.lastTime)
  expect(newest?.conversations).toHaveLength(1000)
  const [ofChanged, ofAll] = [`chats since ${since}`, 'chats since 0']
  expect(asked).toEqual([ofChanged, ofAll, ofAll, ofChanged, ofAll, ofChanged])
  // Where the service keeps no history, the phone's own stays, and the next connection asks for all again.
  expect(none).toMatchObject({ sync: { store: '' }, conversations: [] })
})

test('the command that takes a message back isn’t a new message', async () => {
  write('打错了')
  im.send(bo, ann, custom('RC:RcCmd', { messageUId: 'uid' }))
  await town.clock.pass(1_000)
  expect(delivered).toMatchObject([{ text: '打错了' }])
})

test('of what was done with a chat only the note to other phones may come too fast', async () => {
  const mark = { conversationType: 'private', targetId: bo, marks: { readTime: 1, top: true } } as const
  odd.sendSyncReadStatusMessage = answering(20604)
  expect(await settled(transport.mark(mark))).toBe(true)
  odd.sendSyncReadStatusMessage = answering(-1)
  expect(await settled(transport.mark(mark))).toBe(false)
})

test.each([
  ['the history tells more of it', true],
  ['there is no history', false],
])('a message in which the service replaced a word counts as sent; %s', async (_, hasHistory) => {
  if (!hasHistory) odd.getRemoteHistoryMessages = answering(0, { list: [] })
  const message = { conversationType: 'private', targetId: bo, messageType: 'text', text: badWord } as const
  const parcel = { key: 'key', message, content: { text: badWord }, isKept: true, isAgain: false }
  const sending = transport.send(parcel)
  await town.clock.pass(100)
  const [sent] = im.conversations.history(ann, bo, 0, 1)
  expect(sent?.content.text).toBe('*')
  const more = hasHistory && { messageUId: sent?.uid, sentTime: sent?.time }
  // A field without a value would take away what the phone knows.
  expect(await sending).toStrictEqual({ code: 0, ...more })
})

test.each([
  [
    'the service has closed a quiet room, and opens it for who comes',
    () => {
      im.rooms.close('room')
      im.rooms.open('room')
      im.writeRoomEntries('room', { seats: '[]' })
    },
  ],
  [
    'the kit couldn’t enter it again',
    () => tellOfRooms({ rejoinedRoom: { chatroomId: 'room', errorCode: -1 } }),
  ],
])('who was put out of a chatroom comes back: %s', async (_, putOut) => {
  putOut()
  await town.clock.pass(100)
  expect(asked).toEqual(['out of room', 'into room', ['update', 'room', { seats: '[]' }]])
})

test('who was put out comes back once somebody has opened the chatroom again, unless they have left', async () => {
  const waitFor = async (ms: number) => {
    asked = []
    await town.clock.pass(ms)
    return asked
  }
  const close = async () => {
    im.rooms.close('room')
    await town.clock.pass(100)
  }
  await close()
  tellOfRooms({ chatroomDestroyed: 'room' })
  await town.clock.pass(100)
  expect(await waitFor(30_000)).toEqual(['into room'])
  im.rooms.open('room')
  im.writeRoomEntries('room', { seats: '[]' })
  expect(await waitFor(30_000)).toEqual(['into room', ['update', 'room', { seats: '[]' }]])

  await close()
  void rooms.leave(transport, 'room')
  expect(await waitFor(60_000)).toEqual(['out of room'])
})

test('who has left a chatroom isn’t brought back by a join that got no answer, nor taken out by such a leave', async () => {
  const { clock } = town
  odd = { joinExistChatRoom: answering(-1), quitChatRoom: answering(-1) }
  void rooms.join(transport, 'room')
  await clock.pass(0)
  void rooms.leave(transport, 'room')
  await clock.pass(500)
  expect(asked.splice(0)).toEqual(['into room', 'out of room'])
  await clock.pass(1_000)
  expect(asked.splice(0)).toEqual(['out of room'])
  odd = {}
  void rooms.join(transport, 'room')
  await clock.pass(60_000)
  expect(asked).toEqual(['into room'])
})
