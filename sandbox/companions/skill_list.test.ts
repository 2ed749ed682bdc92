import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Blacklist } from '../im/blacklist'
import { Companions, cheapestItem } from './companions'

const backEnd = useBackEnd()

const list = async (query: object) => {
  const path = `/api/v1/skill-companions?${new URLSearchParams({ skillId: 'canyon', size: '100', ...query })}`
  return (await backEnd.call('GET', path, { as: 'visitor' })).data
}
const idsOf = ({ companions }: { companions: { list: { companionSkillId: string }[] } }) =>
  companions.list.map(({ companionSkillId }) => companionSkillId)

test('each order is real, and who hides comes last and is not seen', async () => {
  const companions = backEnd.sandbox.service(Companions)
  const of = (id: string) => companions.findPublishedSkill(id)!
  const isSorted = (values: readonly number[]) =>
    values.every((value, at) => value >= (values[at - 1] ?? value))
  const orders = {
    ORDER_VOLUME_DESC: (id: string) => -of(id).orderCount,
    PRICE_ASC: (id: string) => cheapestItem(of(id).published)?.unitPrice ?? 0,
    NEWCOMER_FIRST: (id: string) => -(companions.find(of(id).userId)?.approvedAt ?? 0),
    ONLINE_FIRST: (id: string) => ['online', 'busy', 'offline'].indexOf(companions.stateOf(of(id).userId)),
  }
  for (const [sort, rank] of Object.entries(orders)) {
    const ids = idsOf(await list({ sort }))
    expect(ids.length).toBeGreaterThan(5)
    expect([sort, isSorted(ids.map(rank))]).toEqual([sort, true])
  }
  const [first = '', ...others] = idsOf(await list({}))
  expect(idsOf(await list({ sort: 'constructor' }))).toEqual([first, ...others])
  companions.set({ ...companions.find(of(first).userId)!, showsOnline: false })
  const last = (await list({})).companions.list.at(-1)
  expect(last).toMatchObject({ companionSkillId: first, online: false })
  expect(last.lastActiveAt).toBeUndefined()
})

test('who follows a price from the list finds the one service that it belongs to', async () => {
  const companions = backEnd.sandbox.service(Companions)
  const [{ companionSkillId = '' }] = (await list({})).companions.list
  const skill = companions.findPublishedSkill(companionSkillId)!
  const [item] = skill.published.serviceItems
  const serviceItems = [79, 39, 39].map((unitPrice, at) => ({ ...item!, id: `${at}`, unitPrice }))
  companions.setSkill({ ...skill, published: { ...skill.published, serviceItems } })
  expect((await list({})).companions.list[0].priceText).toMatch(/^39钻/)
  const { data } = await backEnd.call('GET', `/api/v1/users/${skill.userId}/space`, { as: 'visitor' })
  const { serviceItems: shown } = data.companion.skills.find(
    (each: { companionSkillId: string }) => each.companionSkillId === companionSkillId,
  )
  expect(shown.map((each: { isDefault: boolean }) => each.isDefault)).toEqual([false, true, false])
})

test('pages go on where the last one ended, and a gender is all that is asked for', async () => {
  const { companions } = await list({ size: '2', page: '2', gender: 'FEMALE' })
  const women = idsOf(await list({ gender: 'FEMALE' }))
  expect(companions).toMatchObject({ page: 2, size: 2, total: women.length, hasMore: women.length > 4 })
  expect(idsOf({ companions })).toEqual(women.slice(2, 4))
  const accounts = backEnd.sandbox.service(Accounts)
  expect(new Set(women.map((id) => accounts.find(id.split('-')[0] ?? '')?.gender))).toEqual(
    new Set(['FEMALE']),
  )
})

test('nobody is shown whom they blocked, or who blocked them', async () => {
  const [ann, bo, carl] = (await list({})).companions.list
  const blacklist = backEnd.sandbox.service(Blacklist)
  blacklist.set('visitor', ann.userId, true)
  blacklist.set(bo.userId, 'visitor', true)
  expect((await list({})).companions.list[0].userId).toBe(carl.userId)
})
