/*
 * Runs one sandbox behind a real HTTP origin and checks what clients get back: envelopes, repeated
 * requests, packed answers and the app's files. A temporary folder stands in for the built app,
 * and the handlers under `/api/t/` are registered before the first test. The tests share that
 * sandbox, its clock `now` and the lines in `printed`. The handlers that count share one counter,
 * so the numbers expected from them depend on the order of the sends.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Envelope, useBackEnd } from '../../tests/support/back_end'
import { ApiError, realNameRequired } from './api'
import { builtApp } from './files'

/**
 * Made while the module loads, not in a hook, because `builtApp(folder)` below already takes the
 * path.
 */
const folder = mkdtempSync(join(tmpdir(), 'sandbox-test-'))
mkdirSync(join(folder, 'assets'))
writeFileSync(join(folder, 'index.html'), 'the page')
writeFileSync(join(folder, 'assets/a.mp4'), '0123456789')
afterAll(() => rmSync(folder, { recursive: true }))

const printed: string[] = []
/**
 * The sandbox's clock. It stands still until a test moves it, so real waiting ages nothing.
 */
let now = Date.now()
const backEnd = useBackEnd({ now: () => now, app: builtApp(folder), print: (line) => printed.push(line) })

beforeAll(() => {
  const { api } = backEnd.sandbox
  api.user('GET', '/api/t/me', ({ userId }) => ({ userId }))
  api.guest('GET', '/api/t/things/:id', ({ params }) => params.id)
  api.guest('POST', '/api/t/echo', ({ body }) => body)
  let count = 0
  // The wait keeps the first request unanswered long enough for its twin to arrive. Had both run,
  // the counter would show it.
  api.user('POST', '/api/t/words', async () => {
    await new Promise((done) => setTimeout(done, 50))
    return ++count
  })
  api.user('POST', '/api/t/words/twice', () => {
    // A count of wrong tries outlasts the refusal.
    throw new ApiError(409, `${++count}`)
  })
  api.guest('POST', '/api/t/refuse', () => {
    throw realNameRequired()
  })
  api.guest('POST', '/api/t/break', () => {
    throw new Error('secret detail')
  })
})

test('every reply is a whole envelope', async () => {
  const { call } = backEnd
  expect(await call('GET', '/api/t/me', { as: 'anna' })).toEqual({
    code: 0,
    msg: '',
    data: { userId: 'anna' },
  })
  expect(await call('GET', '/api/t/me')).toEqual({ code: 401, msg: '登录已失效，请重新登录', data: null })
  // The encoded slash stays inside one segment while the route is matched, and is decoded only for
  // `params`.
  expect(await call('GET', '/api/t/things/a%2Fb')).toEqual({ code: 0, msg: '', data: 'a/b' })
  expect(await call('GET', '/api/t/nothing')).toEqual({ code: 404, msg: '接口不存在', data: null })
  expect(await call('POST', '/api/t/refuse')).toMatchObject({ code: 1012, data: null })
  expect(await call('POST', '/api/t/break')).toEqual({ code: 500, msg: '服务器异常，请稍后重试', data: null })
  // The caller sees a general message; the stack goes to `print` alone.
  expect(printed.join()).toContain('secret detail')
  // Five million characters exceed the limit of 102,400 bytes. The body is still read to its end,
  // so the client gets an envelope instead of a broken connection.
  expect(await call('POST', '/api/t/echo', { body: 'x'.repeat(5_000_000) })).toMatchObject({ code: 413 })
  // An array is valid JSON but no map, so `readJson` hands the handler an empty object.
  expect(await call('POST', '/api/t/echo', { body: ['no object'] })).toMatchObject({ code: 0, data: {} })
})

test('a request that a browser sends again is done once, also while the first is under way', async () => {
  // Gives the data of a success or the code of a refusal, so one list can hold both.
  const send = async (text: string, { as = 'anna', trace = 'one', path = '/api/t/words' } = {}) => {
    const headers = {
      'Content-Type': 'application/json',
      Authorization: `test:${as}`,
      'X-Client-Trace-Id': trace,
    }
    const reply = await fetch(backEnd.origin + path, {
      method: 'POST',
      headers,
      body: JSON.stringify({ text }),
    })
    const { code, data } = (await reply.json()) as Envelope
    return code === 0 ? data : code
  }
  expect(await Promise.all([send('a'), send('a')])).toEqual([1, 1])
  const refused = { path: '/api/t/words/twice' }
  // The first refused send raises the counter to 2. The second gets the kept refusal without
  // running the handler, which is why the next new request below gives 3 and not 4.
  expect([await send('a'), await send('a', refused), await send('a', refused)]).toEqual([1, 409, 409])
  // Whatever differs makes it another request.
  expect([await send('b'), await send('a', { as: 'ben' }), await send('a', { trace: 'two' })]).toEqual([
    3, 4, 5,
  ])
  // Eleven seconds on, the kept answer no longer counts, so the same request runs again.
  now += 11_000
  expect(await send('a')).toBe(6)
})

test('a long answer comes packed to who takes that, and reads the same to everybody', async () => {
  const get = async (length: number, encodings: string) => {
    const reply = await fetch(`${backEnd.origin}/api/t/echo`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'Accept-Encoding': encodings },
      body: JSON.stringify({ text: '好'.repeat(length) }),
    })
    expect(await reply.json()).toEqual({ code: 0, msg: '', data: { text: '好'.repeat(length) } })
    return reply.headers.get('Content-Encoding')
  }
  // Each of these characters takes 3 bytes: 1000 make about 3000, above the 1024 from which
  // `sendText` packs, while 100 stay near 340 with the envelope.
  expect(await get(1000, 'gzip, deflate, br')).toBe('gzip')
  // `q=0` means that the reader refuses gzip, though the header names it.
  expect(await get(1000, 'br, gzip;q=0')).toBe(null)
  expect(await get(1000, 'identity')).toBe(null)
  expect(await get(100, 'gzip')).toBe(null)
})

test('codes that the app acts on are only given through the functions that name them', () => {
  expect(() => new ApiError(1012, '余额不足')).toThrow('1012')
})

test('the app: its files in the parts that players ask for, and its page at its own address only', async () => {
  const get = async (path: string, range?: string) => {
    const reply = await fetch(backEnd.origin + path, { headers: range ? { Range: range } : {} })
    return `${reply.status} ${await reply.text()}`
  }
  expect(await get('/')).toBe('200 the page')
  expect(await get('/any/where')).toMatch(/^404 .*页面不存在/s)
  expect(await get('/assets/a.mp4')).toBe('200 0123456789')
  // Both ends of a range are included, so 2-4 is three bytes. The file's last offset is 9, which
  // puts a range from 10 outside it.
  expect(await get('/assets/a.mp4', 'bytes=2-4')).toBe('206 234')
  expect(await get('/assets/a.mp4', 'bytes=7-')).toBe('206 789')
  expect(await get('/assets/a.mp4', 'bytes=-2')).toBe('206 89')
  expect(await get('/assets/a.mp4', 'bytes=10-')).toBe('416 ')
  expect(await get('/assets/gone.js')).toBe('404 文件不存在')
  // With its slashes encoded this is a single segment, so `fetch` sends it as it stands instead of
  // resolving the dots itself.
  expect(await get('/%2e%2e%2f%2e%2e%2fetc%2fhost.conf')).not.toContain('order')
  expect(await get('/%')).toContain('404')
})
