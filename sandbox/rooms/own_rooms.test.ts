import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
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
  const { isSample: _, ...fields } = sample
  const { id } = rooms.add({ ...fields, ...nobody, ownerUserId: owner, isOpen: false })
  const go = (userId: string, way: 'open' | 'join' | 'leave') =>
    ask(userId, 'POST', `/api/v1/live-rooms/${id}/${way}`)
  const isOpen = () => rooms.find(id)?.isOpen

  go(owner, 'open')
  own.closeDeserted(60 * minute)
  go(owner, 'leave')
  own.closeDeserted(29 * minute)
  go(guest, 'join')
  own.closeDeserted(2 * minute)
  expect(isOpen()).toBe(true)
  go(owner, 'join')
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
