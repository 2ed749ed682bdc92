import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { BlacklistUser } from '../../model/settings/blacklist_user'
import { ImApiGateway } from '../../service/im/im_api_gateway'
import { BlacklistPageLogic } from './blacklist_page_logic'

const people = [{ targetUserId: '7', name: '安' }, { user_id: '8' }, { userId: '9' }]

async function open(data: unknown) {
  const http = new FakeHttp().on('GET /api/v1/social/blacklist', () => data)
  const logic = new BlacklistPageLogic(new ImApiGateway(new ApiClient(http)))
  logic.open()
  await settle()
  return { http, logic, names: () => logic.users.items.map(({ displayName }) => displayName) }
}

test.each([[people], [{ items: people }]])('%j is a list of those with an id', async (data) => {
  const { names } = await open(data)
  expect(names()).toEqual(['安', '用户 9'])
})

test('each is unblocked by one request, and stays when that fails', async () => {
  const { http, logic, names } = await open(people)
  const [ann, nine] = logic.users.items
  const answer = http.late('DELETE /api/v1/social/blacklist/7', () => undefined)
  http.on('DELETE /api/v1/social/blacklist/9', () => new ApiResult(500))
  const removed = [ann!, ann!, nine!].map((user) => logic.removeUser(user))
  expect([...logic.removingIds]).toEqual(['7', '9'])
  await removed[2]
  expect([toasts.at(-1), [...logic.removingIds]]).toEqual(['解除拉黑失败，请稍后重试', ['7']])
  answer()
  await Promise.all(removed)
  expect([names(), http.requests.length, toasts.at(-1)]).toEqual([['用户 9'], 3, '已解除拉黑'])
})

test.each([
  [1_760_000_000, 1_760_000_000_000],
  ['1760000000000', 1_760_000_000_000],
  ['2026-01-31T12:00:00Z', Date.UTC(2026, 0, 31, 12)],
  [0, undefined],
  [-1, undefined],
  ['soon', undefined],
])('blocked at %s', (blocked_at, time) => {
  expect(BlacklistUser.fromJson({ blocked_at }).blockedAt).toBe(time)
})
