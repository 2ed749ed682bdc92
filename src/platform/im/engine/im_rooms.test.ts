import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { ImRooms } from './im_rooms'
import type { ImTransport } from './im_transport'

test('a closed chatroom is tried again after a new session has begun meanwhile, too', async () => {
  const clock = new FakeClock()
  const rooms = new ImRooms(clock)
  let code = 0
  const joins: string[] = []
  const session = (name: string) => {
    const join = async () => {
      joins.push(name)
      return code
    }
    const entries = async () => ({ code: 0, entries: {} })
    return { isStopped: false, join, entries } as Partial<ImTransport> as ImTransport
  }
  const [first, second] = [session('first'), session('second')]
  await rooms.join(first, 'room')
  code = 23410
  rooms.enterAgain(first, () => {})
  await clock.pass(10_000)
  Object.assign(first, { isStopped: true })
  rooms.enterAgain(second, () => {})
  await settle()
  code = 0
  await clock.pass(60_000)
  expect(joins).toEqual(['first', 'first', 'second', 'second'])
})
