import { afterEach, beforeEach, expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import type { ImConnectionStatus } from '../im_sdk'
import { FakeSocket } from './fake_socket'
import { noAnswer } from './im_link'
import { ImRooms } from './im_rooms'
import { ImSession } from './im_session'
import type { ImStore } from './im_store'

let clock: FakeClock
let sockets: FakeSocket[]
let statuses: ImConnectionStatus[]
let session: ImSession
/** The other window has gone. */
let giveTurn = () => {}

beforeEach(() => {
  clock = new FakeClock()
  sockets = []
  statuses = []
  session = new ImSession('token', {
    url: 'ws://im',
    clock,
    openSocket() {
      const socket = new FakeSocket()
      sockets.push(socket)
      return socket as unknown as WebSocket
    },
    network: { isOnline: true, onChange: () => () => {} },
    turn: {
      take: async () => {},
      wait: () =>
        new Promise((done) => {
          giveTurn = done
        }),
      end() {},
    },
    openStore: async () => ({ syncState: async () => ({}), marks: async () => [] }) as unknown as ImStore,
    roomsOf: () => new ImRooms(),
    onStatus: (status) => statuses.push(status),
    onDeliveries() {},
    onEntries() {},
  })
})

afterEach(() => session.close())

/** The service greets the newest socket. */
async function welcome(): Promise<void> {
  const socket = sockets.at(-1) as FakeSocket
  socket.open()
  for (const op of ['connect', 'sync']) {
    await settle()
    socket.answer(op)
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

test('a window rests while another one speaks, and goes on when that is gone or somebody writes here', async () => {
  void session.connect(30_000)
  await welcome()
  for (const wake of [() => giveTurn(), () => void session.link.ask('send')]) {
    const before = sockets.length
    sockets.at(-1)?.onclose({ code: 4002 })
    await clock.pass(60_000)
    expect([sockets.length, statuses.at(-1)]).toEqual([before, 'unconnected'])
    wake()
    await settle()
    await welcome()
    expect(statuses.at(-1)).toBe('connected')
  }
})
