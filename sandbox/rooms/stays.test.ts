/*
 * Checks how rooms keep their members: who moves on ends up in one room, and a change to a big
 * room stays cheap.
 */
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { ImService } from '../im/im_service'
import type { Member } from './room'
import { Rooms } from './rooms'

const backEnd = useBackEnd()

test('whose app started anew on the way to another room is in one room only', async () => {
  const { sandbox, ask } = backEnd
  const { userId } = sandbox.service(Accounts).create({ nickname: '路人' })
  const rooms = sandbox.service(Rooms)
  const [one, other] = rooms.all().map(({ id }) => id) as [string, string]
  for (const id of [other, one, other]) ask(userId, 'POST', `/api/v1/live-rooms/${id}/join`)
  // Joining alone leaves the user in both rooms. Stays takes them out of the earlier one when its
  // timer finds them in the new chatroom, hence the polling below.
  sandbox.service(ImService).rooms.join(other, userId)
  await expect.poll(() => rooms.roomsOf(userId).map(({ id }) => id)).toEqual([other])
})

test('what happens in a full room takes work for each of its people, not for each pair of them', () => {
  const { sandbox } = backEnd
  const rooms = sandbox.service(Rooms)
  const { id } = rooms.all()[0]!
  let looks = 0
  const guest = (at: number): Member => ({
    deviceId: '',
    get userId() {
      looks++
      return `guest-${at}`
    },
  })
  rooms.change(id, { members: Array.from({ length: 500 }, (_, at) => guest(at)) })
  // Filling the room reads the ids too, so the count starts again.
  looks = 0
  rooms.change(id, { heat: 520 })
  // Ten looks a person make 5,000; comparing each pair would take about 250,000.
  expect(looks).toBeLessThan(500 * 10)
})
