import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { ImService } from '../im/im_service'
import { Rooms } from './rooms'

const backEnd = useBackEnd()

test('whose app started anew on the way to another room is in one room only', async () => {
  const { sandbox, ask } = backEnd
  const { userId } = sandbox.service(Accounts).create({ nickname: '路人' })
  const rooms = sandbox.service(Rooms)
  const [one, other] = rooms.all().map(({ id }) => id) as [string, string]
  for (const id of [other, one, other]) ask(userId, 'POST', `/api/v1/live-rooms/${id}/join`)
  sandbox.service(ImService).rooms.join(other, userId)
  await expect.poll(() => rooms.roomsOf(userId).map(({ id }) => id)).toEqual([other])
})
