import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'
import { Coupons } from '../coupons/coupons'
import { Gifts } from '../gifts/gifts'
import { Orders } from '../orders/orders'
import { Diamonds } from '../wallet/diamonds'

/** A Sunday, half an hour before midnight. */
let now = Date.UTC(2026, 1, 1, 15, 30)
const backEnd = useBackEnd({ now: () => now })
let [me, her] = ['', '']
beforeAll(() => {
  ;[me = '', her = ''] = residentIds(backEnd.sandbox.service(Accounts))
  backEnd.sandbox.service(Diamonds).add(me, 100_000)
})

const board = async (type: string, period = 'DAY', as = her) =>
  (await backEnd.call('GET', `/api/v1/home/leaderboards?type=${type}&period=${period}&limit=20`, { as })).data
const scoreOf = async (type: string, period?: string): Promise<number> =>
  (await board(type, period)).selfRank.score

test('who is given and paid much comes first, until the day and the week are over', async () => {
  const before = {
    charm: await scoreOf('CHARM'),
    wealth: await scoreOf('WEALTH'),
    order: await scoreOf('ORDER'),
  }
  const gift = { giftId: 'rose', quantity: 100, giftScene: 'OUTSIDE_ROOM', sourceScene: '', sourceId: '' }
  backEnd.sandbox.service(Gifts).give(me, { ...gift, receiverId: her, clientRequestId: '' })
  const [skill] = backEnd.sandbox.service(Companions).publishedSkillsOf(her)
  const item = skill?.published.serviceItems[0]
  if (!skill || !item) throw new Error('she offers nothing')
  const orders = backEnd.sandbox.service(Orders)
  // The platform pays for its coupon.
  const couponId = backEnd.sandbox.service(Coupons).of(me)[0]?.id ?? ''
  const terms = { companionId: her, companionSkillId: skill.id, skillId: skill.skillId, couponId }
  const service = { serviceItemId: item.id, serviceItemName: item.name, unitPrice: 5000, unitName: '局' }
  const { id } = orders.open(me, { ...terms, ...service, quantity: 1, bonusQuantity: 0, payable: 4995 }, '')
  orders.accept(id, her)
  orders.requestComplete(id, her)
  expect(await scoreOf('ORDER')).toBe(before.order)
  orders.confirmComplete(id, me)

  const { items, selfRank } = await board('ORDER')
  expect(items[0]).toMatchObject({ userId: her, rank: 1, score: before.order + 5000, gapToPrevious: 0 })
  expect(items[1].gapToPrevious).toBe(items[0].score - items[1].score)
  expect(selfRank).toMatchObject({ rankLabel: '1', gapToTop20: 0 })
  expect(await scoreOf('CHARM')).toBe(before.charm + 1900)
  expect(await scoreOf('WEALTH')).toBe(before.wealth + 6900)

  now += 3_600_000
  expect([await scoreOf('ORDER'), await scoreOf('ORDER', 'WEEK')].every((score) => score < 600)).toBe(true)
})

test('who has nothing is told how far the list is; newcomers have a board of their own', async () => {
  now += 12 * 3_600_000
  const nobody = await board('ORDER', 'DAY', 'nobody')
  expect(nobody.selfRank).toMatchObject({ rankLabel: '暂未上榜', gapToTop20: nobody.items[19].score })
  const companions = backEnd.sandbox.service(Companions)
  const { items } = await board('NEWBIE', 'WEEK')
  expect(items.length).toBeGreaterThan(0)
  for (const { userId } of items) {
    expect(now - (companions.find(userId)?.approvedAt ?? 0)).toBeLessThan(31 * 86_400_000)
  }
})
