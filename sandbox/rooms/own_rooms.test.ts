/*
 * Checks when an open room ends, on a back end driven through its routes and services. The first
 * test passes time by calling closeDeserted with seconds, so it needn't wait; the second makes a
 * transaction fail and looks at who still hears the room.
 */
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { ImService } from '../im/im_service'
import { OwnRooms } from './own_rooms'
import { emptySeats } from './room'
import { Rooms } from './rooms'

const backEnd = useBackEnd()
const minute = 60

test('a room that its owner has left closes half an hour later, once nobody is in it', () => {
  const { sandbox, ask } = backEnd
  const [owner, guest] = ['房主', '客人'].map(
    (nickname) => sandbox.service(Accounts).create({ nickname }).userId,
  ) as [string, string]
  const [rooms, own] = [sandbox.service(Rooms), sandbox.service(OwnRooms)]
  const sample = rooms.all()[0]!
  const nobody = { seats: emptySeats, members: [] }
  // The copy must lose isSample, since closeDeserted passes over sample rooms.
  const { isSample: _, ...fields } = sample
  const { id } = rooms.add({ ...fields, ...nobody, ownerUserId: owner, isOpen: false })
  const go = (userId: string, way: 'open' | 'join' | 'leave') =>
    ask(userId, 'POST', `/api/v1/live-rooms/${id}/${way}`)
  const isOpen = () => rooms.find(id)?.isOpen

  go(owner, 'open')
  // This hour doesn't count, because the owner is still inside.
  own.closeDeserted(60 * minute)
  go(owner, 'leave')
  own.closeDeserted(29 * minute)
  go(guest, 'join')
  // The absence is now 29 + 2 = 31 minutes, over the limit, but the guest keeps the room open.
  own.closeDeserted(2 * minute)
  expect(isOpen()).toBe(true)
  go(owner, 'join')
  // A look while the owner is back sets the count to zero, so the next 29 minutes start afresh.
  own.closeDeserted(minute)
  go(owner, 'leave')
  go(guest, 'leave')
  own.closeDeserted(29 * minute)
  expect(isOpen()).toBe(true)
  own.closeDeserted(minute)
  expect(isOpen()).toBe(false)

  rooms.change(sample.id, nobody)
  own.closeDeserted(60 * minute)
  expect(rooms.find(sample.id)?.isOpen).toBe(true)
})

test('a room whose closing can’t be kept is open to those who hear it as before', () => {
  const { sandbox } = backEnd
  const [rooms, { rooms: heard }] = [sandbox.service(Rooms), sandbox.service(ImService)]
  const { id } = rooms.liveliest()[0]!
  heard.join(id, 'listener')
  const close = () => rooms.change(id, { isOpen: false })
  // The change is made first and the error comes after it, so the transaction has something to
  // undo.
  const fail = () => {
    close()
    throw new Error('the disk is full')
  }
  expect(() => sandbox.world.transaction(fail)).toThrow('full')
  expect([heard.exists(id), heard.members(id).has('listener')]).toEqual([true, true])
  close()
  expect([heard.exists(id), heard.members(id).size]).toEqual([false, 0])
})
