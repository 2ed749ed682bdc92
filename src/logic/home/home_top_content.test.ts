import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { UserManager } from '../../manager/user/user_manager'
import { UserResp } from '../../model/user/user_resp'
import { HomeApiService } from '../../service/home/home_api_service'
import { HomeTopContent } from './home_top_content'

const skillsPath = 'GET /api/v1/categories/home-skills'
let http: FakeHttp
let users: UserManager
let isDown = false

const userWith = (interestSkillIds: readonly string[], nickname = '') =>
  UserResp.anonymous.copyWith({ userId: 'u', token: 't', interestSkillIds, nickname })

beforeEach(() => {
  isDown = false
  users = new UserManager()
  users.user = userWith(['1'])
  http = new FakeHttp()
    .on(skillsPath, () =>
      isDown ? new ApiResult(500) : ['a', 'b', '', 'c', 'd', 'e'].map((id) => ({ id, name: id })),
    )
    .on('GET /api/v1/home/spotlight-companion', () =>
      isDown ? new ApiResult(500) : { companion: { userId: '7', avatarUrl: 'a.webp' } },
    )
})

async function start(): Promise<HomeTopContent> {
  const top = new HomeTopContent(users, new HomeApiService(new ApiClient(http)))
  top.open()
  await settle()
  return top
}

const skillLoads = () => http.requests.filter(({ url }) => url.endsWith('home-skills')).length

test('four skills and a companion; a failed reload keeps them', async () => {
  const top = await start()
  const shown = () => [top.categories.map(({ id }) => id).join(''), top.spotlightCompanion?.imageUrl]
  expect(shown()).toEqual(['abcd', 'a.webp'])
  isDown = true
  await top.reload()
  expect([...shown(), top.isSpotlightCompanionLoading]).toEqual(['abcd', 'a.webp', false])
})

test('new interests bring other skills, at once and also during a load', async () => {
  await start()
  users.user = userWith(['1'], '新名字')
  await settle()
  expect(skillLoads()).toBe(1)
  users.user = userWith(['2'])
  users.user = userWith(['2', '3'])
  users.user = userWith(['2', '3', '4'])
  await settle()
  expect(skillLoads()).toBe(3)
  users.user = UserResp.anonymous
  await settle()
  expect(skillLoads()).toBe(3)
})

test('a failed load is tried once more, and again when the user changes or comes back to the tab', async () => {
  isDown = true
  const top = await start()
  expect(skillLoads()).toBe(2)
  users.user = userWith(['1'], '新名字')
  await settle()
  expect(skillLoads()).toBe(3)
  isDown = false
  for (let time = 0; time < 2; time++) await top.loadCategories()
  expect([skillLoads(), top.categories.length]).toEqual([4, 4])
})
