/*
 * Follows one chat through the HTTP endpoints while the services change underneath it. Ann does
 * all the asking; the device, the ban and the closed account are set straight on the services, and
 * the block goes through its own endpoint. Each expectation builds on the state that the earlier
 * steps left, so the steps cannot be reordered.
 */
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { ImService } from './im_service'
import { SYSTEM } from './message'

const backEnd = useBackEnd()

test('a chat shows who the other one is, whether they are online, and whether one may write', async () => {
  const { sandbox } = backEnd
  const accounts = sandbox.service(Accounts)
  const im = sandbox.service(ImService)
  const [ann, bo] = [accounts.create({ nickname: '安' }).userId, accounts.create({ nickname: '波' }).userId]
  const ask = async (call: string, targetId: string) =>
    (await backEnd.call('GET', `/api/v1/im/${call}?targetId=${targetId}`, { as: ann })).data

  expect(await ask('get-simple-info', bo)).toMatchObject({ nickname: '波', available: false })
  // Online means no more than an attached device, so one that ignores its frames will do. It is
  // kept in a constant because detach compares by identity and would pass over an equal copy.
  const device = { deviceId: 'phone', push() {}, end() {} }
  im.attach(bo, device)
  expect(await ask('get-simple-info', bo)).toMatchObject({ available: true })
  im.detach(bo, device)
  expect(await ask('get-simple-info', bo)).toMatchObject({ available: false })

  expect(await ask('chat-info', bo)).toMatchObject({ banSendMsg: false, showInput: true, isBlocked: false })
  await backEnd.call('POST', `/api/v1/social/blacklist/${bo}`, { as: ann })
  // The ban is on ann, since banSendMsg tells of whoever asks, not of the target.
  accounts.update(ann, {
    banInfo: { banLogin: false, banRecharge: false, banOrder: false, banSendMsg: true },
  })
  expect(await ask('chat-info', bo)).toMatchObject({ banSendMsg: true, isBlocked: true })
  accounts.close(bo)
  expect(await ask('chat-info', bo)).toMatchObject({ showInput: false })

  const system = await ask('get-simple-info', SYSTEM)
  expect(system).toMatchObject({ uid: SYSTEM, nickname: '系统通知', available: true })
  expect((await fetch(system.avatar)).headers.get('content-type')).toBe('image/webp')
  expect(await ask('chat-info', SYSTEM)).toMatchObject({ showInput: false })
})
