/*
 * Checks the boards of a room through their route, with a clock that the tests move by hand. The
 * first test compares the givers before and after a gift, the second counts the entries as days
 * pass.
 */
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Diamonds } from '../wallet/diamonds'
import { withSeat } from './room'
import { Rooms } from './rooms'

const DAY = 24 * 3_600_000
/**
 * Late in January on purpose: one day on is the same month, two days on is February. Both tests
 * share this clock, and the second leaves it moved.
 */
let now = Date.UTC(2026, 0, 30, 4)
const backEnd = useBackEnd({ now: () => now })

test('a room’s board of givers names nobody who was only given something', () => {
  const { sandbox, ask } = backEnd
  const rooms = sandbox.service(Rooms)
  const { id } = rooms.all()[0]!
  const [giver, guest] = ['送礼的', '收礼的'].map(
    (nickname) => sandbox.service(Accounts).create({ nickname }).userId,
  ) as [string, string]
  const scores = () => {
    const { data } = ask(giver, 'GET', `/api/v1/live-rooms/${id}/rankings?type=CONTRIBUTION&period=DAY`)
    const items: readonly { userId: string; score: number }[] = data.items
    return new Map(items.map(({ userId, score }) => [userId, score]))
  }
  const before = scores()
  expect(before.size).toBeGreaterThan(1)
  for (const userId of [giver, guest]) ask(userId, 'POST', `/api/v1/live-rooms/${id}/join`)
  rooms.change(id, withSeat(rooms.find(id)!, 5, guest))
  sandbox.service(Diamonds).add(giver, 100)
  const gift = { giftId: 'rose', quantity: 1, receiverUserIds: [guest], clientRequestId: '1' }
  expect(ask(giver, 'POST', `/api/v1/live-rooms/${id}/gifts/send`, gift).code).toBe(0)
  // The rose adds 19 for its giver and leaves the other scores alone. If it were also taken for an
  // unrecorded gift, the guest would turn up as a giver.
  expect(scores()).toEqual(new Map([...before, [giver, 19]]))
})

test('a room’s boards begin anew with each day and each month', () => {
  const { id } = backEnd.sandbox.service(Rooms).all()[1]!
  const sizes = () =>
    ['DAY', 'MONTH'].map((period) => {
      const path = `/api/v1/live-rooms/${id}/rankings?type=CHARM&period=${period}`
      return backEnd.ask('reader', 'GET', path).data.items.length
    })
  const [size] = sizes()
  expect(size).toBeGreaterThan(1)
  // On the first day, day and month cover the same gifts.
  expect(sizes()).toEqual([size, size])
  now += DAY
  expect(sizes()).toEqual([0, size])
  now += DAY
  expect(sizes()).toEqual([0, 0])
})
