/*
 * Runs `FollowRelationLogic` against a fake back end whose state is the set `followed`: lists,
 * flags and the following total are worked out from it at each request. A test starts with bo
 * followed, bo and cy as followers, and the followers tab loaded. `shown` boils labels and lists
 * down to strings such as 'idle bo+,cy-', where + means followed, so one comparison covers the
 * whole page.
 */
import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { FollowRelationLogic } from './follow_relation_logic'

/** Whom the user follows. */
let followed: Set<string>
let http: FakeHttp
let logic: FollowRelationLogic

const person = (userId: string) => ({ userId, following: followed.has(userId) })

beforeEach(async () => {
  followed = new Set(['bo'])
  http = new FakeHttp()
    .on('GET /api/v1/social/follows/following', () => ({ records: [...followed].map(person) }))
    .on('GET /api/v1/social/follows/followers', () => ({ records: ['bo', 'cy'].map(person) }))
    .on('GET /api/v1/social/follows/summary', () => ({ followingTotal: followed.size, followerTotal: 2 }))
    .on('POST /api/v1/social/follows/cy', () => void followed.add('cy'))
    .on('DELETE /api/v1/social/follows/bo', () => void followed.delete('bo'))
  logic = new FollowRelationLogic({ initialTab: 'followers' }, { api: new ApiClient(http) })
  logic.open()
  await settle()
})

const shown = () => ({
  ...logic.labels,
  ...Object.fromEntries(
    Object.entries(logic.tabs.lists).map(([tab, { items, state }]) => [
      `${tab}List`,
      `${state} ${items.map(({ user, following }) => user.userId + (following ? '+' : '-'))}`,
    ]),
  ),
})

test('two quick taps follow once, and every list and number knows of it', async () => {
  const cy = logic.tabs.lists.followers.items[1]!
  await logic.tabs.select('following')
  // The second call comes while the first still runs for cy, so it sends nothing. Its item also
  // says "not followed", so without that guard it would post again.
  await Promise.all([logic.handleRelationAction(cy), logic.handleRelationAction(cy)])
  // The reloads that follow a change aren't awaited by the action, so they need this time to
  // arrive.
  await settle()
  expect(http.requests.filter(({ method }) => method === 'POST')).toHaveLength(1)
  expect(shown()).toEqual({
    following: '我关注的人（2）',
    followers: '我的粉丝（2）',
    followingList: 'idle bo+,cy+',
    followersList: 'idle bo+,cy+',
  })
})

test('the last one unfollowed leaves an empty list at once, whatever older answers still say', async () => {
  await logic.tabs.select('following')
  const [bo] = logic.tabs.lists.following.items
  const old = [
    http.late('GET /api/v1/social/follows/following', () => ({
      records: [{ userId: 'bo', following: true }],
    })),
    http.late('GET /api/v1/social/follows/summary', () => ({ followingTotal: 1, followerTotal: 2 })),
  ]
  void logic.tabs.list.reload()
  void logic.loadSummary()
  // The old requests must be out before the next handlers are set, or they would get the newer
  // answers.
  await settle()
  const arrive = [
    http.late('GET /api/v1/social/follows/following', () => ({ records: [] })),
    http.late('GET /api/v1/social/follows/summary', () => ({ followingTotal: 0, followerTotal: 2 })),
  ]
  await logic.handleRelationAction(bo!)
  for (const answer of old) answer()
  await settle()
  const after = {
    following: '我关注的人（0）',
    followers: '我的粉丝（2）',
    followingList: 'empty ',
    followersList: 'idle bo-,cy-',
  }
  // The old answers are in by now and count for nothing. What shows is worked out by the logic
  // itself: 1 less 1 is 0, and bo is filtered out.
  expect(shown()).toEqual(after)
  for (const answer of arrive) answer()
  await settle()
  expect(shown()).toEqual(after)
})

test('what the back end refuses changes nothing but tells why', async () => {
  http.on('DELETE /api/v1/social/follows/bo', () => new ApiResult(500))
  const before = shown()
  // Bo is followed, so this sends the DELETE. Lists and totals are touched only after a success,
  // so there is nothing to roll back.
  await logic.handleRelationAction(logic.tabs.lists.followers.items[0]!)
  expect([shown(), toasts.at(-1)]).toEqual([before, '取消关注失败，请稍后重试'])
})
