/*
 * Tests ImProfileStore through a real ImApiGateway and ApiClient, with HTTP, the clock and the
 * preferences replaced. Counted requests show what came from the cache, and time is moved by hand.
 * The preferences outlive a store, so a second start() within a test acts like a restart of the
 * app on the same device. The last test covers the gateway's own calls.
 */
import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { memoryPreferences, type Preferences } from '../../platform/preferences/preferences'
import { ImApiGateway } from './im_api_gateway'
import { ImProfileStore } from './im_profile_store'

let http: FakeHttp
let api: ImApiGateway
let clock: FakeClock
let preferences: Preferences
let me: string

beforeEach(() => {
  http = new FakeHttp().on('GET /api/v1/im/get-simple-info', ({ query }) => ({
    uid: query.targetId,
    nickname: `n-${query.targetId}`,
  }))
  api = new ImApiGateway(new ApiClient(http))
  clock = new FakeClock()
  preferences = memoryPreferences()
  me = 'me'
})

function start(): ImProfileStore {
  const store = new ImProfileStore({ currentUserId: () => me, api, preferences, clock })
  store.open()
  return store
}

const refuse = () => http.on('GET /api/v1/im/get-simple-info', () => new ApiResult(500, undefined, '维护中'))

test('a prefetch asks once for each person, for four at a time, and the next start knows them', async () => {
  let running = 0
  let most = 0
  http.on('GET /api/v1/im/get-simple-info', async ({ query }) => {
    most = Math.max(most, ++running)
    // Holding each answer back lets the requests overlap; without it `most` could not show the
    // limit.
    await settle()
    running--
    return { uid: query.targetId, nickname: `n-${query.targetId}` }
  })
  const ids = Array.from({ length: 10 }, (_, at) => `${at}`)
  const profiles = await start().prefetchProfiles([' 3 ', ...ids, ''])
  expect([http.requests.length, most, profiles.size]).toEqual([10, 4, 10])

  const next = start()
  expect(next.getCachedProfile(' 7 ')?.nickname).toBe('n-7')
  // '7' comes from the stored text and the two calls for 'new' share one request, so 10 becomes
  // 11.
  await Promise.all([next.getSingleProfile('7'), next.getSingleProfile('new'), next.getSingleProfile('new')])
  expect(http.requests).toHaveLength(11)
})

test('after a failure nobody asks again for five minutes, unless forced; lists show a stand-in', async () => {
  refuse()
  const store = start()
  await expect(store.getSingleProfile('a')).rejects.toThrow('维护中')
  await expect(store.getSingleProfile('a')).rejects.toThrow('用户资料请求退避中')
  expect((await store.prefetchProfiles(['a'])).get('a')).toMatchObject({ nickname: 'a', available: false })
  expect(http.requests).toHaveLength(1)
  await expect(store.getSingleProfile('a', { forceRefresh: true })).rejects.toThrow('维护中')
  // The forced failure started the back-off anew at the same clock time. After exactly 300,000 ms
  // it is over, because its end must lie after the present moment to hold a request back.
  await clock.pass(300_000)
  http.on('GET /api/v1/im/get-simple-info', () => ({ uid: 'a', nickname: 'Anna' }))
  expect((await store.prefetchProfiles(['a'])).get('a')?.nickname).toBe('Anna')
})

test('for those who are away it asks again, but once a minute unless forced', async () => {
  http.on('GET /api/v1/im/get-simple-info', () => ({ uid: 'a', nickname: 'Anna', available: false }))
  const store = start()
  // The calls fall at 0, 59,999 and 60,000 ms. The second still finds the profile fresh and the
  // third does not, hence two requests.
  for (const wait of [0, 59_999, 1]) {
    await clock.pass(wait)
    await store.prefetchProfiles(['a'])
  }
  expect(http.requests).toHaveLength(2)
  await store.getSingleProfile('a')
  expect(http.requests).toHaveLength(2)
  await store.getSingleProfile('a', { forceRefresh: true })
  expect(http.requests).toHaveLength(3)
})

test('a list hears of a new name after ten minutes at the latest', async () => {
  const store = start()
  await store.prefetchProfiles(['a'])
  http.on('GET /api/v1/im/get-simple-info', () => ({ uid: 'a', nickname: 'Anna' }))
  const names: unknown[] = []
  // getSingleProfile takes an available profile of any age, so `store` keeps 'n-a'. The prefetch
  // at 600,000 ms finds the stored profile too old and asks, and only that new store learns
  // 'Anna'.
  for (const wait of [599_999, 1]) {
    await clock.pass(wait)
    names.push((await store.getSingleProfile('a'))?.nickname)
    names.push((await start().prefetchProfiles(['a'])).get('a')?.nickname)
  }
  expect(names).toEqual(['n-a', 'n-a', 'n-a', 'Anna'])
})

test('nobody sees the profiles of another user, nor what was asked for by them', async () => {
  const store = start()
  await store.getSingleProfile('a')
  let answer: (profile: object) => void = () => {}
  http.on('GET /api/v1/im/get-simple-info', () => new Promise((done) => (answer = done)))
  const late = store.getSingleProfile('b')
  // The handler has to run first, or `answer` would still be the empty function.
  await settle()

  me = ''
  // A view that is still open asks before the cache is cleared.
  expect(store.getCachedProfile('a')).toBeUndefined()
  // The look above already replaced the cache by nobody's, so the store must remember whose text
  // to erase.
  store.clearCache()
  me = 'other'
  answer({ uid: 'b', nickname: 'Ben' })
  // The caller still gets the answer, but the cache it was asked for has been replaced, so it is
  // not kept.
  expect((await late)?.nickname).toBe('Ben')
  expect(store.getCachedProfiles(['a', 'b']).size).toBe(0)
  me = 'me'
  expect(store.getCachedProfiles(['a', 'b']).size).toBe(0)
})

// The last text is a map of maps, so it gets past the isMap checks and reaches the snapshot's own
// parsing.
test.each(['no json', '[1]', '{"a":{"profile":{"roles":1}}}'])(
  'a stored text like %s leaves the store empty and usable',
  async (text) => {
    preferences.set('im_profile_cache_v1_me', text)
    const store = start()
    expect(store.getCachedProfile('a')).toBeUndefined()
    expect((await store.getSingleProfile('a'))?.nickname).toBe('n-a')
    expect(start().getCachedProfile('a')?.nickname).toBe('n-a')
  },
)

test('blocking names its target, and a chat without data is an error', async () => {
  http.on('POST /api/v1/social/blacklist/a%2Fb', () => undefined)
  http.on('DELETE /api/v1/social/blacklist/a%2Fb', () => new ApiResult(500))
  http.on('GET /api/v1/im/chat-info', () => undefined)
  await api.blockUser(' a/b ')
  await expect(api.unblockUser('a/b')).rejects.toThrow('解除拉黑失败，请稍后重试')
  await expect(api.blockUser(' ')).rejects.toThrow('缺少拉黑对象')
  await expect(api.fetchChatInfo('a')).rejects.toThrow('获取会话信息失败')
  // The blank id never reached HTTP, so only the block, the unblock and the chat count.
  expect(http.requests).toHaveLength(3)
})
