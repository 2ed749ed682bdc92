import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Posts } from '../posts/posts'
import { Visits } from '../social/visits'
import { Companions } from './companions'
import { Reviews } from './reviews'

const backEnd = useBackEnd()
let me = ''
let her = ''
beforeAll(() => {
  ;[me = '', her = ''] = residentIds(backEnd.sandbox.service(Accounts))
})

const spaceOf = async (userId: string, as = me) =>
  (await backEnd.call('GET', `/api/v1/users/${userId}/space`, { as })).data

test('what one does to the other shows in the space at once, and once however often it is done', async () => {
  const follow = () => backEnd.call('POST', `/api/v1/social/follows/${her}`, { as: me })
  const before = await spaceOf(her)
  await follow()
  await follow()
  const followed = await spaceOf(her)
  expect(followed.social).toEqual({ following: true, blocked: false })
  expect(followed.profile.followerCount - before.profile.followerCount).toBe(before.social.following ? 0 : 1)

  await backEnd.call('POST', `/api/v1/social/blacklist/${her}`, { as: me })
  expect((await spaceOf(her)).social).toEqual({ following: false, blocked: true })
  expect((await follow()).code).toBe(403)
  await backEnd.call('DELETE', `/api/v1/social/blacklist/${her}`, { as: me })
  expect((await spaceOf(her)).social).toEqual({ following: false, blocked: false })
})

test('a visit is remembered, a look at oneself is none', async () => {
  await spaceOf(her)
  await spaceOf(me)
  const visits = backEnd.sandbox.service(Visits)
  expect(visits.from(me).map(({ to }) => to)).toEqual([her])
  expect(visits.to(me)).toEqual([])
})

test('services stand skill by skill, also where all of them are one list', async () => {
  const { skills } = (await spaceOf(her)).companion
  const items: { id: string; sortOrder: number }[] = skills.flatMap(
    (skill: { serviceItems: object[] }) => skill.serviceItems,
  )
  expect(items.length).toBeGreaterThan(skills.length)
  expect(items.toSorted((a, b) => a.sortOrder - b.sortOrder)).toEqual(items)
  expect(new Set(items.map(({ sortOrder }) => sortOrder)).size).toBe(items.length)
})

test('of each skill the newest five reviews show', async () => {
  const [first, second] = backEnd.sandbox.service(Companions).publishedSkillsOf(her)
  const reviews = backEnd.sandbox.service(Reviews)
  const [newest] = reviews.ofSkill(first!.id)
  for (const at of [2, 6, 3, 1, 4, 5])
    reviews.write({ ...newest!, orderId: `${at}`, createdAt: newest!.createdAt + at })
  const shown = (await spaceOf(her)).reviewWall.items.map(({ id }: { id: string }) => id)
  expect(shown.slice(0, 5)).toEqual(['6', '5', '4', '3', '2'])
  expect(shown).not.toContain('1')
  expect(shown).toContain(reviews.ofSkill(second!.id)[0]!.orderId)
})

test('hidden skills are gone, a pause closes the others, and who hides is not seen online', async () => {
  const companions = backEnd.sandbox.service(Companions)
  const [first, ...others] = companions.skillsOf(her)
  if (!first || others.length === 0) throw new Error('she has several skills')
  companions.setSkill({ ...first, isOnShelf: false })
  companions.set({ ...companions.find(her)!, acceptsOrders: false, showsOnline: false })
  const { companion, profile } = await spaceOf(her)
  expect(companion.skills.map((skill: { companionSkillId: string }) => skill.companionSkillId)).toEqual(
    others.map(({ id }) => id),
  )
  expect(companion.skills[0].acceptOrderStatus).toBe('UNAVAILABLE')
  expect(profile).toMatchObject({ onlineVisibilityStatus: 'HIDDEN', online: false })
  expect(profile.lastActiveAt).toBeUndefined()
})

test('posts come page by page, also when one is deleted in between, and only by their author', async () => {
  const posts = backEnd.sandbox.service(Posts)
  const author = residentIds(backEnd.sandbox.service(Accounts)).find((id) => posts.by(id).length > 2) ?? ''
  const page = async (cursor = '') =>
    (await backEnd.call('GET', `/api/v1/dynamics/users/${author}?pageSize=1&cursor=${cursor}`, { as: me }))
      .data
  const ids = posts.by(author).map(({ id }) => id)
  const first = await page()
  const remove = (as: string) => backEnd.call('DELETE', `/api/v1/dynamics/${first.items[0].id}`, { as })
  expect((await remove(author === me ? her : me)).code).toBe(403)
  expect((await remove(author)).code).toBe(0)
  const second = await page(first.nextCursor)
  expect([first, second].map(({ items }) => items[0].id)).toEqual(ids.slice(0, 2))
})
