import { afterEach, beforeEach, expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { RongcloudConnection } from './rongcloud_connection'
import type { RongcloudKit } from './rongcloud_kit'

let clock: FakeClock
let told: unknown[]
/** What the kit will answer to each connect. */
let codes: number[]
let listeners: Map<string, (code: number) => void>
let connection: RongcloudConnection
/** What the kit waits for while it connects. */
let connecting: Promise<void> | undefined
let isConnected: boolean

const kit = {
  Events: { CONNECTED: 'connected', SUSPEND: 'suspend', DISCONNECT: 'disconnect' },
  addEventListener: (event: string, listen: () => void) => listeners.set(event, listen),
  async connect() {
    const code = codes.shift() ?? 0
    await connecting
    connecting = undefined
    isConnected = code === 0
    listeners.get(isConnected ? 'connected' : 'disconnect')?.(code)
    return { code, data: { userId: 'ann' } }
  },
  /** Like the real kit, it takes itself for connected after a disconnect that came while it connected. */
  async disconnect() {
    const isConnecting = connecting !== undefined
    await connecting
    listeners.get('disconnect')?.(2)
    isConnected = isConnecting
    if (isConnecting) listeners.get('connected')?.(0)
  },
  async destroy() {
    told.push('destroyed')
  },
} as unknown as RongcloudKit

beforeEach(() => {
  clock = new FakeClock()
  told = []
  codes = []
  listeners = new Map()
  connecting = undefined
  let loads = 0
  const load = async () => {
    if (loads++ === 0) throw new TypeError('no network')
    return kit
  }
  const owner = {
    setUp: () => {},
    greet: async () => {
      const { code } = await connection.connect(kit, 'token')
      return code === 0 || code === 30002
    },
    onOpen: (_: unknown, keptRooms: boolean) => told.push(keptRooms ? 'open, still in its rooms' : 'open'),
    onLost: () => told.push('lost'),
    onRefused: (code: number) => told.push(code),
  }
  connection = new RongcloudConnection(owner, load, clock)
})
afterEach(() => connection.stop())

test('a first connection that fails is tried again, which the kit does only for later ones', async () => {
  codes = [30007]
  void connection.check()
  const asked = connection.ask(async () => ({ code: 0 }))
  await settle()
  for (let at = 0; at < 2; at++) await clock.pass(5000)
  expect([told, await asked]).toEqual([['lost', 'lost', 'open'], { code: 0 }])

  // Whoever waits behind a request that the service passes over has their turn some time.
  const silent = connection.ask(async () => ({ code: -1 }))
  await clock.pass(10_000)
  expect((await silent).code).toBe(30002)

  listeners.get('suspend')?.(30011)
  await clock.pass(60_000)
  expect(told.splice(0).at(-1)).toBe('lost')
  listeners.get('connected')?.(0)
  await settle()
  expect(told).toEqual(['open, still in its rooms'])
})

test('the service’s refusals arrive in the engine’s codes', async () => {
  for (const [code, refusal] of [
    [31004, 31004],
    [31020, 31004],
    [31009, 31009],
    [31011, 31009],
    [31010, 31010],
  ]) {
    void connection.check()
    await clock.pass(5000)
    listeners.get('disconnect')?.(Number(code))
    expect(told.at(-1)).toBe(refusal)
  }
})

test('who signs out or gives way to another window while the kit connects isn’t brought back', async () => {
  let arrive = () => {}
  const beginToConnect = async () => {
    connecting = new Promise((done) => {
      arrive = done
    })
    void connection.check()
    await clock.pass(5000)
  }
  await beginToConnect()
  connection.rest()
  arrive()
  await settle()
  expect([isConnected, told.splice(0)]).toEqual([false, ['lost']])

  void connection.reach()
  await settle()
  expect([isConnected, told.splice(0)]).toEqual([true, ['open']])
  connection.rest()
  await settle()
  await beginToConnect()
  connection.stop()
  arrive()
  await settle()
  expect([isConnected, told]).toEqual([false, ['destroyed']])
})
