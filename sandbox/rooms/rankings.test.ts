import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Diamonds } from '../wallet/diamonds'
import { withSeat } from './room'
import { Rooms } from './rooms'

const backEnd = useBackEnd()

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
  expect(scores()).toEqual(new Map([...before, [giver, 19]]))
})
