import { afterEach, beforeEach, expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import type { ImConnectionStatus } from '../im_sdk'
import { FakeSocket } from '../local/fake_socket'
import { LocalTransport } from '../local/local_transport'
import { ImRooms } from './im_rooms'
import { ImSession } from './im_session'
import type { ImStore } from './im_store'
import { noAnswer } from './im_transport'
import { ImUnstoredMarks } from './im_unstored_marks'

const store = {
  syncState: async () => ({}),
  marks: async () => [],
  unstoredMarks: new ImUnstoredMarks(),
  takeIn: () => Promise.reject(new Error('full')),
}
let clock: FakeClock
let sockets: FakeSocket[]
let statuses: ImConnectionStatus[]
let session: ImSession
/** Another window has taken the turn to speak. */
let isTaken: boolean
let isAlone: boolean
let isUsersOwn: boolean
/** Says that the other window has gone. */
let giveTurn = () => {}

beforeEach(() => {
  clock = new FakeClock()
  sockets = []
  statuses = []
  isTaken = false
  isAlone = true
  isUsersOwn = false
  session = new ImSession('token', {
    openTransport: (owner) =>
      new LocalTransport('token', owner, { naviServer: '', fileServer: '', clock, openSocket }),
    clock,
    network: { isOnline: true, onChange: () => () => {} },
    turn: {
      take: async () => {},
      wait: () =>
        new Promise((done) => {
          giveTurn = done
        }),
      end() {},
      isTaken: async () => isTaken,
      get isAlone() {
        return isAlone
      },
      get isUsersOwn() {
        return isUsersOwn
      },
    },
    openStore: async () => store as unknown as ImStore,
    roomsOf: () => new ImRooms(),
    onStatus: (status) => statuses.push(status),
    onDeliveries() {},
    onEntries() {},
  })
})

afterEach(() => session.close())

function openSocket(): WebSocket {
  const socket = new FakeSocket()
  sockets.push(socket)
  return socket as unknown as WebSocket
}

/** The service greets the newest socket. */
async function welcome(fields?: object): Promise<void> {
  const socket = sockets.at(-1) as FakeSocket
  socket.open()
  for (const op of ['connect', 'sync']) {
    await settle()
    socket.answer(op, fields)
  }
  await settle()
}

test('a connection that doesn’t come in time is reported, and comes as soon as it can', async () => {
  const connected = session.connect(30_000)
  await clock.pass(30_000)
  expect((await connected).code).toBe(noAnswer)
  expect([statuses, session.isBusy]).toEqual([['connecting', 'timeout'], false])

  const again = session.connect(30_000)
  await clock.pass(10_000)
  await welcome()
  expect((await again).code).toBe(0)
  expect(statuses.slice(2)).toEqual(['connecting', 'connected'])
})

test('on a phone without room for the list of chats there is a connection all the same', async () => {
  const connected = session.connect(30_000)
  await welcome({ store: 'new', conversations: [] })
  expect((await connected).code).toBe(0)
})

test('the window that the user is at has messaging back once the one behind has had its say', async () => {
  void session.connect(30_000)
  await welcome()
  isUsersOwn = true
  sockets.at(-1)?.onclose({ code: 4002 })
  await clock.pass(1_900)
  expect([sockets.length, statuses.at(-1)]).toEqual([1, 'unconnected'])
  await clock.pass(100)
  await welcome()
  expect(statuses.at(-1)).toBe('connected')
})

test('a window rests while another one speaks, and goes on when that is gone or somebody writes here', async () => {
  void session.connect(30_000)
  await welcome()
  const cases = [
    { closeCode: 4002, wake: () => giveTurn() },
    { closeCode: 4002, wake: () => void session.transport.reach() },
    // To the service the other window was another device, for which it threw this one out.
    { closeCode: 4001, wake: () => giveTurn() },
  ]
  for (const { closeCode, wake } of cases) {
    const before = sockets.length
    isTaken = true
    sockets.at(-1)?.onclose({ code: closeCode })
    await clock.pass(60_000)
    expect([sockets.length, statuses.at(-1)]).toEqual([before, 'unconnected'])
    wake()
    await settle()
    await welcome()
    expect(statuses.at(-1)).toBe('connected')
  }
  isTaken = false
  // The window that gave way may arrive at the service after this one.
  isAlone = false
  sockets.at(-1)?.onclose({ code: 4001 })
  await settle()
  await welcome()
  expect(session.transport.isOpen).toBe(true)

  isAlone = true
  sockets.at(-1)?.onclose({ code: 4001 })
  await settle()
  expect([statuses.at(-1), session.transport.isStopped]).toEqual(['kickedOfflineByOtherClient', true])
})
