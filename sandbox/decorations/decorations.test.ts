import { beforeEach, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Gifts } from '../gifts/gifts'
import { Diamonds } from '../wallet/diamonds'

const DAY = 24 * 3_600_000
let now = Date.UTC(2026, 0, 31, 18)
const backEnd = useBackEnd({ now: () => now })
let [ann, bo] = ['', '']
beforeEach(() => {
  const accounts = backEnd.sandbox.service(Accounts)
  ;[ann, bo] = ['Ann', 'Bo'].map((nickname) => accounts.create({ nickname }).userId) as [string, string]
  backEnd.sandbox.service(Diamonds).add(ann, 1000)
})

const see = async (as: string, type: string) =>
  (await backEnd.call('GET', `/api/v1/decorations/mall?type=${type}`, { as })).data
const ask = (action: string, body: object) =>
  backEnd.call('POST', `/api/v1/decorations/${action}`, { as: ann, body })
const buy = (itemId: string, optionId: string, clientRequestId: string) =>
  ask('purchase', { type: 'AVATAR_FRAME', itemId, optionId, clientRequestId })
const stateOf = (page: { items: { itemId: string }[] }, itemId: string) =>
  page.items.find((item) => item.itemId === itemId)

test('what somebody buys is paid once, is on at once when nothing was, and others see it', async () => {
  const bought = await buy('frame-cat', 'week', '1')
  expect(await buy('frame-cat', 'week', '1')).toEqual(bought)
  expect(bought.data.balanceDiamonds).toBe(912)
  const { data } = await buy('frame-moon', 'week', '2')
  expect([stateOf(data, 'frame-cat'), stateOf(data, 'frame-moon')]).toMatchObject([
    // Without options to buy, the app tells how long the user still has it.
    { status: 'USING', secondaryLabel: '剩余7天', purchaseOptions: [] },
    { status: 'OWNED' },
  ])
  const seen = async () => {
    const paths = [`/api/v1/im/get-simple-info?targetId=${ann}`, `/api/v1/users/${ann}/space`]
    const [simple, space] = await Promise.all(paths.map((path) => backEnd.call('GET', path, { as: bo })))
    return [simple?.data.avatarFrame?.name, space?.data.profile.avatarFrame?.name]
  }
  expect(await seen()).toEqual(['喵喵耳朵', '喵喵耳朵'])
  await ask('equip', { type: 'AVATAR_FRAME', itemId: 'frame-moon' })
  expect(await seen()).toEqual(['枕月而眠', '枕月而眠'])
  await ask('unequip', { type: 'AVATAR_FRAME' })
  expect(await seen()).toEqual([undefined, undefined])
})

test('a week more is added to the one that runs; after the last nobody wears it', async () => {
  await buy('frame-cat', 'week', '1')
  now += 6 * DAY
  await buy('frame-cat', 'week', '2')
  now += 7 * DAY
  expect(stateOf(await see(ann, 'AVATAR_FRAME'), 'frame-cat')).toMatchObject({
    status: 'USING',
    secondaryLabel: '剩余1天',
  })
  now += DAY
  expect(stateOf(await see(ann, 'AVATAR_FRAME'), 'frame-cat')).toMatchObject({ status: 'EXPIRED' })
  expect(
    (await backEnd.call('GET', '/api/v1/users/get-info', { as: ann })).data.avatarFrameSnapshot,
  ).toBeNull()
  expect((await ask('equip', { itemId: 'frame-cat' })).code).toBe(403)
  expect(stateOf((await buy('frame-cat', 'week', '3')).data, 'frame-cat')).toMatchObject({ status: 'USING' })
})

test('nothing is charged for what one can’t have', async () => {
  expect((await buy('frame-wings', 'forever', '1')).code).toBe(402)
  expect((await buy('frame-flame', 'week', '2')).code).toBe(403)
  expect((await buy('frame-cat', 'year', '3')).code).toBe(404)
  expect((await buy('frame-cat', 'forever', '4')).code).toBe(0)
  expect((await buy('frame-cat', 'week', '5')).code).toBe(400)
  expect((await ask('equip', { itemId: 'frame-moon' })).code).toBe(403)
  expect((await see(ann, 'AVATAR_FRAME')).balanceDiamonds).toBe(120)

  // Who leads a board of the home has what that promises.
  const order = {
    giftId: 'crown',
    receiverId: ann,
    quantity: 2,
    giftScene: 'OUTSIDE_ROOM',
    sourceScene: 'CHAT',
  }
  const diamonds = backEnd.sandbox.service(Diamonds)
  diamonds.add(ann, 500)
  diamonds.add(bo, 2000)
  backEnd.sandbox.service(Gifts).give(bo, { ...order, sourceId: ann, clientRequestId: '' })
  expect((await buy('frame-flame', 'week', '6')).code).toBe(0)
  // And has it for as long again once the board is settled: 402 asks for money.
  now += 7 * DAY
  expect((await buy('frame-flame', 'week', '7')).code).toBe(402)
  now += 7 * DAY
  expect((await buy('frame-flame', 'week', '8')).code).toBe(403)
  // Whose answer was lost, and who asks again, has paid.
  expect((await buy('frame-flame', 'week', '6')).code).toBe(0)
})

test('every picture and effect of the mall is there', async () => {
  const types = ['AVATAR_FRAME', 'CHAT_BUBBLE', 'ENTRY_BANNER', 'MOUNT']
  const pages = await Promise.all(types.map((type) => see(ann, type)))
  const urls = new Set(JSON.stringify(pages).match(/http:[^"]+\/media\/[^"]+/g))
  expect(urls.size).toBeGreaterThan(35)
  const replies = await Promise.all([...urls].map((url) => fetch(url, { method: 'HEAD' })))
  expect(replies.filter(({ status }) => status !== 200).map(({ url }) => url)).toEqual([])
})
