/*
 * Builds answers with a few skills and services and checks which services can be ordered, in which
 * order they come and which is the default. The last tests cover the shapes that "companion" may
 * take and the limits of the user's numbers.
 */
import { expect, test } from 'vitest'
import { CompanionSpaceProfileResp } from './companion_space_profile_resp'

const item = (id: string, unitPrice: number, sortOrder: number, more: object = {}) => ({
  id,
  unitPrice,
  sortOrder,
  ...more,
})
const skill = (companionSkillId: string, serviceItems: readonly object[], more: object = {}) => ({
  companionSkillId,
  acceptOrderStatus: 'AVAILABLE',
  serviceItems,
  ...more,
})
const spaceOf = (...skills: readonly object[]) =>
  CompanionSpaceProfileResp.fromJson({ companion: { skills } })

test('a closed skill keeps its services, and none of them can be ordered', () => {
  const space = spaceOf(
    skill('closed', [item('a', 10, 1)], { acceptOrderStatus: 'UNAVAILABLE' }),
    skill('open', [item('b', 10, 1, { canOrder: '0' }), item('c', 10, 2)]),
  )
  // 'a' is closed by its skill, 'b' by its own '0'.
  expect(space.serviceItems.map(({ id, canOrder }) => [id, canOrder])).toEqual([
    ['a', false],
    ['b', false],
    ['c', true],
  ])
  // The full list above still has 'a', but asking by the closed skill gives nothing.
  expect(space.serviceItemsForSkill('closed')).toEqual([])
  expect(space.orderableServiceItemsForSkill(' open ').map(({ id }) => id)).toEqual(['c'])
  expect(space.firstOrderableSkill?.id).toBe('open')
})

test('the default service is the one that says so, else the first', () => {
  const space = spaceOf(
    skill('one', [item('b', 50, 1), item('a', 50, 1), item('c', 50, 9, { isDefault: true })]),
    skill('two', [item('e', 40, 2), item('d', 30, 9)]),
  )
  // 'c' stands last with 9 but is marked as default. In 'two' nothing is marked, so 'e' wins by
  // its sort order 2, although 'd' costs less.
  expect(space.defaultServiceItemForSkill('one')?.id).toBe('c')
  expect(space.defaultServiceItemForSkill('two')?.id).toBe('e')
  // 'a' and 'b' share the sort order 1, so their ids decide.
  expect(space.serviceItemsForSkill('one').map(({ id }) => id)).toEqual(['a', 'b', 'c'])
})

test('prices have no blanks and always a unit', () => {
  const [own, made] = spaceOf(
    skill('s', [item('a', 5, 1, { priceText: '9 钻 / 局' }), item('b', 0, 2)]),
  ).serviceItems
  // A given text only loses its blanks. Without one, the text is made from the price and the unit
  // 次.
  expect([own?.priceText, made?.priceText]).toEqual(['9钻/局', '0钻/次'])
})

test.each([
  ['companion only says so, the skills lie beside it', { companion: true, skills: [skill('s', [])] }, ['s']],
  ['companion only says so, there are no skills', { companion: true }, []],
  ['no companion', { skills: [skill('s', [])] }, []],
])('%s', (_, json, ids) => {
  // Skills beside "companion" count only when that key holds a yes or no.
  expect(CompanionSpaceProfileResp.fromJson(json).skills.map(({ id }) => id)).toEqual(ids)
})

test('numbers are read from texts and kept in their bounds', () => {
  const { user } = CompanionSpaceProfileResp.fromJson({ profile: { vipLevel: 99, followerCount: '12' } })
  // 99 is cut to 15, and a user without nickname and id gets the fallback name.
  expect([user.vipLevel, user.followerCount, user.displayName]).toEqual([15, 12, '未知用户'])
})
