import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Conversations } from '../im/conversations'
import { Diamonds } from '../wallet/diamonds'
import { Income } from '../wallet/income'

let now = Date.UTC(2026, 0, 31, 18, 5, 9)
const backEnd = useBackEnd({ now: () => now })
let [giver, receiver] = ['', '']
beforeAll(() => {
  const accounts = backEnd.sandbox.service(Accounts)
  const idOf = (mobile: string) => accounts.findBy('mobile', mobile)?.userId ?? ''
  ;[giver, receiver] = [idOf('13800000001'), idOf('13800000002')]
})

const get = (path: string) => backEnd.call('GET', path, { as: giver })
const send = (wish: object) =>
  backEnd.call('POST', '/api/v1/gift/send', {
    as: giver,
    body: { giftId: 'rose', receiverId: receiver, quantity: 2, sourceScene: 'CHAT', ...wish },
  })
const balance = async () => (await get('/api/v1/users/get-info')).data.diamonds

test('every gift of a list has its picture, and its effect if it has one', async () => {
  for (const scene of ['OUTSIDE_ROOM', 'VOICE_ROOM']) {
    const { gifts } = (await get(`/api/v1/gift/list?scene=${scene}`)).data
    expect(gifts.length).toBeGreaterThan(8)
    for (const { icon, animationResource } of gifts) {
      for (const url of [icon, animationResource?.url ?? icon]) {
        const reply = await fetch(url, { method: 'HEAD' })
        expect([url, reply.status]).toEqual([url, 200])
      }
    }
  }
})

test('a gift is paid once, and both people have it in their chat and their records', async () => {
  const before = await balance()
  const sent = await send({ clientRequestId: 'a' })
  expect(await send({ clientRequestId: 'a' })).toEqual(sent)
  expect(sent.data).toMatchObject({ success: true, remainingDiamonds: before - 38 })
  expect(await balance()).toBe(before - 38)
  expect(backEnd.sandbox.service(Income).balance(receiver)).toBe(266)
  const messages = backEnd.sandbox.service(Conversations).history(receiver, giver, 0, 20)
  expect(messages.filter(({ content }) => content.messageIdentifier === 'KQ:Gift')).toHaveLength(1)
  const received = await backEnd.call('POST', '/api/v1/gift/records/received', {
    as: receiver,
    body: { page: 1 },
  })
  expect(received.data).toMatchObject({
    total: 1,
    noMore: true,
    list: [
      { createTime: '2026-02-01T02:05:09', quantity: 2, gift: { name: '玫瑰' }, sender: { uid: giver } },
    ],
  })
  expect((await send({ receiverId: giver })).msg).toBe('不能给自己送礼物')
  // Gifts without a request id have nothing to do with each other.
  await send({})
  await send({})
  expect(await balance()).toBe(before - 3 * 38)
})

test.each([
  [{ giftId: 'whale' }, 402],
  [{ giftId: 'microphone' }, 404],
  [{ receiverId: 'nobody' }, 404],
  [{ quantity: -1 }, 400],
  [{ quantity: 0.5 }, 400],
])('%j is refused and costs nothing', async (wish, code) => {
  const before = await balance()
  expect((await send(wish)).code).toBe(code)
  expect(await balance()).toBe(before)
})

test('who gives much away in a day is told so, and then stopped until the next', async () => {
  backEnd.sandbox.service(Diamonds).add(giver, 9000)
  const give = async (quantity: number) => {
    const { code, msg, data } = await send({ giftId: 'crown', quantity, clientRequestId: '' })
    return code === 0 ? data.riskTip : msg
  }
  const told = [await give(5), await give(2), await give(1), await give(2)]
  now += 24 * 3_600_000
  told.push(await give(2))
  expect(told).toEqual(['', '', '今日打赏金额已较高，请理性消费', '今日打赏已达上限，请明日再试', ''])
})
