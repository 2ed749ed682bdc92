/*
 * Drives the social routes through a running back end, as three newcomers who are created once and
 * shared by the tests. Ties made in one test can still stand in the next, so counts rely on the
 * order of the tests. Accounts that a single test needs, such as the one it closes, are created
 * inside it.
 */
import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Diamonds } from '../wallet/diamonds'

/**
 * The clock stands still at noon UTC, which the answers show as 20:00 local time. Ties made here
 * therefore all carry the same time.
 */
const backEnd = useBackEnd({ now: () => Date.UTC(2026, 0, 31, 12) })
/** Newcomers, whom nobody knows. */
let [ann, bo, cy] = ['', '', '']
const create = (nickname: string) =>
  backEnd.sandbox.service(Accounts).create({ nickname, needCompleteProfile: false }).userId
beforeAll(() => {
  ;[ann, bo, cy] = ['安', '波', '西'].map(create) as [string, string, string]
})

const ask = (as: string, path: string, method: 'GET' | 'POST' | 'DELETE' = 'GET') =>
  backEnd.ask(as, method, `/api/v1/social/${path}`).data

test('who follows whom stands in both people’s lists, and blocking ends it on both sides', () => {
  ask(ann, `follows/${bo}`, 'POST')
  ask(cy, `follows/${bo}`, 'POST')
  ask(bo, `follows/${cy}`, 'POST')
  expect(ask(bo, 'follows/summary')).toEqual({ followingTotal: 1, followerTotal: 2 })
  expect(ask(ann, 'follows/following').records).toMatchObject([
    { user: { userId: bo, nickname: '波' }, following: true, followedAt: '2026-01-31T20:00:00' },
  ])
  // Two followers at one a page: the first page must announce more, the second must not.
  const [first, second] = [1, 2].map((page) => ask(bo, `follows/followers?pageSize=1&page=${page}`))
  expect([first, second]).toMatchObject([
    { total: 2, noMore: false },
    { total: 2, noMore: true },
  ])
  // Both follows have the same time, so which page holds whom is left open; the records are
  // compared by user id instead.
  const followers = [...first.records, ...second.records]
  expect(Object.fromEntries(followers.map(({ user, following }) => [user.userId, following]))).toEqual({
    [ann]: false,
    [cy]: true,
  })

  for (const other of [ann, cy]) ask(bo, `blacklist/${other}`, 'POST')
  expect(ask(bo, 'follows/summary')).toEqual({ followingTotal: 0, followerTotal: 0 })
  expect(ask(cy, 'follows/following').records).toEqual([])
  // Ann was blocked first and Cy second, so the latest first means Cy, then Ann.
  expect(ask(bo, 'blacklist').items).toMatchObject([
    { userId: cy, nickname: '西' },
    { userId: ann, nickname: '安' },
  ])
  ask(bo, `blacklist/${cy}`, 'DELETE')
  expect(ask(bo, 'blacklist').items).toHaveLength(1)
})

test('a visit stands in both people’s records', () => {
  backEnd.ask(ann, 'GET', `/api/v1/users/${cy}/space`)
  expect(ask(ann, 'visit-records/viewed').records).toMatchObject([
    { user: { userId: cy }, visitTime: '2026-01-31T20:00:00' },
  ])
  expect(ask(cy, 'visit-records/visitors').records).toMatchObject([{ user: { userId: ann } }])
  expect(ask(cy, 'visit-records/viewed').records).toEqual([])
})

test('people are found by a part of their name, and first by their id', () => {
  // This name contains Ann's id, so one keyword matches her by id and the other account by name.
  const userId = create(`Mi ${ann}`)
  const find = (query: string) => {
    const { records, total } = backEnd.ask(bo, 'GET', `/api/v1/search/users?${query}`).data
    return [records.map((user: { userId: string }) => user.userId), total]
  }
  expect(find(`keyword=${ann}`)).toEqual([[ann, userId], 2])
  expect(find(`keyword=${ann}&pageSize=1&page=2`)).toEqual([[userId], 2])
  // The keyword decodes to " mI ", which is trimmed and lowercased to "mi" before it is looked
  // for.
  expect(find('keyword=%20mI%20')).toEqual([[userId], 1])
  expect(find('keyword=%20')).toEqual([[], 0])
})

test('a closed account is neither found, followed, visited nor given anything any more', () => {
  const gone = create('走了')
  ask(gone, `follows/${ann}`, 'POST')
  backEnd.sandbox.service(Accounts).close(gone)
  for (const keyword of [gone, '注销', '走了']) {
    expect(backEnd.ask(bo, 'GET', `/api/v1/search/users?keyword=${keyword}`).data.total).toBe(0)
  }
  // The follow made before closing stays in Ann's list, but can't be returned.
  expect(ask(ann, 'follows/followers').records).toMatchObject([{ canFollow: false }])
  ask(ann, `follows/${gone}`, 'POST')
  expect(ask(ann, 'follows/summary').followingTotal).toBe(0)
  // With diamonds to spend, a lack of them can't be what refuses the gift.
  backEnd.sandbox.service(Diamonds).add(ann, 5000)
  const gift = { giftId: 'tea', receiverId: gone, quantity: 1 }
  expect(backEnd.ask(ann, 'POST', '/api/v1/gift/send', gift).code).toBe(404)
  expect(backEnd.ask(ann, 'GET', `/api/v1/users/${gone}/space`).code).toBe(404)
})
