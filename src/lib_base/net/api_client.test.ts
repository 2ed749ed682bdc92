import { afterEach, expect, test, vi } from 'vitest'
import { HttpError } from '../../platform/http/http_engine'
import { logger } from '../log/x_log'
import { FakeClock } from '../testing/fake_clock'
import { FakeHttp, RawReply } from '../testing/fake_http'
import { ApiClient } from './api_client'
import { ApiRealNameAuthRequiredHandledException, ApiUnauthorizedHandledException } from './api_errors'
import { ApiResult } from './api_result'
import { apiResultOf } from './api_result_of'

const path = '/api/v1/gift/send'
const keep = (data: unknown) => data

function setUp() {
  const http = new FakeHttp()
  const clock = new FakeClock()
  const client = new ApiClient(http, clock)
  client.configureBaseUrl('http://api.test')
  return { http, clock, client }
}

afterEach(() => void vi.restoreAllMocks())

test('a request carries its trace id, the common headers and the token', async () => {
  const { http, client } = setUp()
  http.on(`POST ${path}`, ({ body }) => body).on('GET /a', ({ query }) => query)
  client.configureAppHeaderProvider(() => ({
    platform: ' android ',
    channel: ' ',
    'x-client-trace-id': 'mine',
  }))
  client.configureAuthTokenProvider(() => ' t1 ')
  const sent = await client.postTyped(path, keep, { data: { giftId: '7' } })
  expect(sent).toEqual(new ApiResult(0, { giftId: '7' }, ''))
  const [request] = http.requests
  expect(request).toMatchObject({ method: 'POST', url: `http://api.test${path}` })
  expect(request?.headers).toEqual({
    'Content-Type': 'application/json',
    'X-Client-Trace-Id': expect.stringMatching(/^api_post_api_v1_gift_send_ztntfp_[a-z0-9]+$/),
    platform: 'android',
    Authorization: 't1',
  })

  client.configureAppHeaderProvider(() => Promise.reject(new Error('no device')))
  client.configureAuthTokenProvider(() => '  ')
  const query = { pageSize: 20, page: 1, cursor: undefined }
  const listed = await client.getTyped('/a', keep, { queryParameters: query })
  expect(listed.data).toEqual({ page: '1', pageSize: '20' })
  expect(http.requests[1]?.headers).toEqual({
    'Content-Type': 'application/json',
    'X-Client-Trace-Id': expect.stringMatching(/^api_get_a_gi7iv0_/),
  })

  const named = { method: 'get', path: '/a', parser: keep } as const
  await client.requestTyped({ ...named, requestTraceId: ' a b/c ' })
  await client.requestTyped({ ...named, requestTraceId: '***' })
  expect(http.requests.slice(2).map((each) => each.headers['X-Client-Trace-Id'])).toEqual([
    'a_b_c',
    expect.stringMatching(/^api_get_a_/),
  ])
})

test('what is asked just before a logout is asked by who was signed in', async () => {
  const { http, client } = setUp()
  http.on(`POST ${path}`, () => ({}))
  let token = 'old'
  client.configureAuthTokenProvider(() => token)
  const asked = client.postTyped(path, keep)
  token = ''
  await asked
  expect(http.requests[0]?.headers.Authorization).toBe('old')
})

test('what was asked ahead answers the first who wants it, if that is the same user, soon, and it came', async () => {
  const { http, client, clock } = setUp()
  let count = 0
  http.on('GET /a', () => ++count)
  let token = 'ann'
  client.configureAuthTokenProvider(() => token)
  const ask = async (queryParameters = { size: 10, cursor: undefined }) =>
    (await client.getTyped('/a', keep, { queryParameters })).data
  const askAhead = () => client.askAhead({ path: '/a', queryParameters: { size: 10 } })

  askAhead()
  expect(await ask({ size: 20, cursor: undefined })).toBe(2)
  expect([await ask(), await ask()]).toEqual([1, 3])

  askAhead()
  token = 'bo'
  expect(await ask()).toBe(5)
  token = 'ann'
  expect(await ask()).toBe(6)

  askAhead()
  await clock.pass(60_000)
  expect(await ask()).toBe(8)

  http.on('GET /a', () => new Promise(() => {}))
  askAhead()
  await clock.pass(10_000)
  http.on('GET /a', () => 'by a line that works')
  expect(await ask()).toBe('by a line that works')

  for (const fail of [() => Promise.reject(new HttpError('connectionError')), () => new ApiResult(503)]) {
    http.on('GET /a', fail)
    askAhead()
    await clock.pass(1)
    http.on('GET /a', () => 'at last')
    expect(await ask()).toBe('at last')
  }
})

test('the unauthorized hook is asked once and decides', async () => {
  const { http, client } = setUp()
  http.on(`GET ${path}`, () => new ApiResult(401, undefined, '登录已失效'))
  const get = () => client.getTyped(path, keep)
  const hook = vi.fn<NonNullable<ApiClient['unauthorizedHandler']>>()
  client.unauthorizedHandler = hook
  client.configureAuthTokenProvider(() => 'old')

  hook.mockResolvedValueOnce('retry')
  expect((await get()).code).toBe(401)
  expect(http.requests).toHaveLength(2)
  expect(http.requests[0]?.headers).toEqual(http.requests[1]?.headers)
  expect(hook).toHaveBeenCalledTimes(1)
  expect(hook.mock.lastCall?.[0].request).toMatchObject({ path, token: 'old' })

  hook.mockResolvedValueOnce('consume')
  await expect(get()).rejects.toBeInstanceOf(ApiUnauthorizedHandledException)
  hook.mockRejectedValueOnce(new Error('broken hook'))
  expect((await get()).msg).toBe('登录已失效')
})

test('the real-name hook is left out where the request says so', async () => {
  const { http, client } = setUp()
  http.on(`POST ${path}`, () => new ApiResult(1012))
  client.realNameAuthRequiredHandler = async () => 'consume'
  await expect(client.postTyped(path, keep)).rejects.toBeInstanceOf(ApiRealNameAuthRequiredHandledException)
  const requestOptions = { handleRealNameAuthRequired: false }
  expect((await client.postTyped(path, keep, { requestOptions })).code).toBe(1012)
})

test('log lines name the query keys, never values, and tell slow from failed', async () => {
  const { http, client, clock } = setUp()
  const lines: string[] = []
  for (const level of ['debug', 'info', 'warning', 'error'] as const)
    vi.spyOn(logger, level).mockImplementation((message: string) => void lines.push(`${level} ${message}`))
  const after = (ms: number, answer: () => unknown) => async () => {
    await clock.pass(ms)
    return answer()
  }
  const get = async (answer: () => unknown) => {
    http.on('GET /a', answer)
    await client.getTyped('/a', keep, { queryParameters: { phone: '138', code: '42' } }).catch(() => {})
    return lines
      .splice(0)
      .at(-1)
      ?.replace(/traceId=\S+/, 'traceId=x')
  }
  const common = (ms: number) =>
    `traceId=x method=GET path=/a elapsedMs=${ms} queryKeys=code,phone hasBody=false retryAfterUnauthorized=false`
  expect(await get(after(799, () => 1))).toBe(`debug API 请求完成: ${common(799)} code=0`)
  expect(await get(after(800, () => 1))).toBe(`warning API 请求耗时过慢: ${common(800)} code=0`)
  expect(await get(after(900, () => new ApiResult(7, undefined, '余额不足')))).toBe(
    `warning API 请求业务失败: ${common(900)} code=7 msg=余额不足`,
  )
  const fail = (kind: 'cancel' | 'connectionError') => () => Promise.reject(new HttpError(kind))
  expect(await get(fail('cancel'))).toBe(`info API 请求已取消: ${common(0)} code=-`)
  expect(await get(fail('connectionError'))).toBe(
    `error API 请求异常: ${common(0)} code=- errorType=HttpError`,
  )
  client.realNameAuthRequiredHandler = () => Promise.reject(new Error('no page'))
  http.on('GET /a', () => new ApiResult(1012))
  await client.getTyped('/a?orderId=o7', keep)
  expect(lines).toHaveLength(3)
  expect(lines.join()).not.toContain('o7')
})

test('the server clock follows the newest usable date header', async () => {
  const { http, client, clock } = setUp()
  const receive = async (date: string) => {
    http.on('GET /a', () => new RawReply('{"code":0}', 200, { date }))
    await client.getTyped('/a', keep)
  }
  await receive('Sun, 6 Nov 1994 08:49:37 GMT')
  await receive('Sun, 06 Nov 1994 08:49:37 UTC')
  expect(client.serverNowUtc).toBeUndefined()
  await receive('Sun, 06 Nov 1994 12:00:00 GMT')
  await clock.pass(1500)
  const time = () => new Date(client.serverNowUtc ?? 0).toISOString().slice(11)
  expect(time()).toBe('12:00:01.500Z')
  // Headers tell whole seconds: countdowns don't jump with every reply.
  await receive('Sun, 06 Nov 1994 12:00:01 GMT')
  expect(time()).toBe('12:00:01.500Z')
  await receive('Sun, 06 Nov 1994 12:00:02 GMT')
  expect(time()).toBe('12:00:02.000Z')
  await receive('Sun, 06 Nov 1994 11:00:00 GMT')
  expect(time()).toBe('11:00:00.000Z')
  // A phone that sleeps measures nothing.
  const asleep = clock.elapsed()
  clock.elapsed = () => asleep
  await clock.pass(30 * 60_000)
  expect(time()).toBe('11:30:00.000Z')
})

test('a request without a reply throws, or becomes a result where that is asked for', async () => {
  const { http, client } = setUp()
  http.on('GET /a', () => Promise.reject(new HttpError('receiveTimeout')))
  await expect(client.getTyped('/a', keep)).rejects.toThrow(HttpError)
  const result = await apiResultOf(client.getTyped('/a', keep))
  expect(result).toEqual(new ApiResult(1006, undefined, '请求超时，请稍后重试', false))
  const handled = Promise.reject(new ApiUnauthorizedHandledException())
  await expect(apiResultOf(handled)).rejects.toBeInstanceOf(ApiUnauthorizedHandledException)
})
