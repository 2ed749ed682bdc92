import { afterEach, beforeEach, expect, test } from 'vitest'
import { Accounts } from '../../../../sandbox/accounts/accounts'
import { ImService } from '../../../../sandbox/im/im_service'
import { NearRongcloud } from '../../../../tests/support/near/near_rongcloud'
import { settle } from '../../../lib_base/testing/fake_clock'
import { RongcloudConnection } from './rongcloud_connection'
import type { RongcloudKit } from './rongcloud_kit'

let town: NearRongcloud
let ann: string
let told: unknown[]
let connection: RongcloudConnection
/** With this the service ends a connection, in place of its usual code. */
let endCode: number
const kicked = 31010

beforeEach(() => {
  town = new NearRongcloud()
  ann = town.person('ann')
  told = []
  endCode = kicked
  const { clock } = town
  const kit: RongcloudKit = {
    ...town.kit,
    addEventListener(event, listen) {
      const hear = (code: number) => (listen as (code: number) => void)(code === kicked ? endCode : code)
      town.kit.addEventListener(event, event === kit.Events.DISCONNECT ? (hear as typeof listen) : listen)
    },
    async destroy() {
      told.push('destroyed')
      await town.kit.destroy()
    },
  }
  let loads = 0
  const load = async () => {
    if (loads++ === 0) throw new TypeError('no network')
    return kit
  }
  const owner = {
    setUp: () => {},
    greet: async () => {
      const { code } = await connection.connect(kit, town.signIn(ann, 'phone').imToken)
      return code === 0 || code === 30002
    },
    onOpen: (_: unknown, keptRooms: boolean) => told.push(keptRooms ? 'open, still in its rooms' : 'open'),
    onLost: () => told.push('lost'),
    onRefused: (code: number) => told.push(code),
  }
  connection = new RongcloudConnection(owner, load, clock)
})
afterEach(async () => {
  connection.stop()
  await town.close()
})

test('a first connection that fails is tried again, which the kit does only for later ones', async () => {
  const { clock, line } = town
  line.set('cut')
  void connection.check()
  const asked = connection.ask(async () => ({ code: 0 }))
  await clock.pass(5500)
  line.set('open')
  await clock.pass(5000)
  expect([told, await asked]).toEqual([['lost', 'lost', 'open'], { code: 0 }])

  // Whoever waits behind a request that the service passes over has their turn some time.
  const silent = connection.ask(async () => ({ code: -1 }))
  await clock.pass(10_000)
  expect((await silent).code).toBe(30002)

  line.set('cut')
  await clock.pass(60_000)
  expect(told.splice(0).at(-1)).toBe('lost')
  line.set('open')
  await clock.pass(5000)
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
    endCode = Number(code)
    void connection.check()
    await town.clock.pass(5500)
    town.sandbox.service(Accounts).signOut(ann)
    await town.clock.pass(100)
    expect(told.at(-1)).toBe(refusal)
  }
})

test('who signs out or gives way to another window while the kit connects isn’t brought back', async () => {
  const { clock, line } = town
  const im = town.sandbox.service(ImService)
  const beginToConnect = async (waitMs: number) => {
    line.set('dead')
    void connection.check()
    await clock.pass(waitMs)
  }
  const arrive = async () => {
    line.set('open')
    await clock.pass(60_000)
  }
  await beginToConnect(5000)
  connection.rest()
  await arrive()
  expect([im.isOnline(ann), told.splice(0)]).toEqual([false, ['lost']])

  void connection.reach()
  await clock.pass(100)
  expect([im.isOnline(ann), told.splice(0)]).toEqual([true, ['open']])
  connection.rest()
  await settle()
  await beginToConnect(1000)
  connection.stop()
  await arrive()
  expect([im.isOnline(ann), told]).toEqual([false, ['destroyed']])
})

test('who gives way while the kit connects, and is needed again before it has, comes back', async () => {
  const { clock, line } = town
  line.set('dead')
  void connection.check()
  await clock.pass(5000)
  connection.rest()
  const reached = connection.reach()
  line.set('open')
  await clock.pass(60_000)
  expect(await Promise.race([reached, settle()])).toBe(true)
})
