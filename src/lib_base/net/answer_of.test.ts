/*
 * Calls `answerOf` through an `ApiClient` over fake HTTP, which covers the way from a raw reply to
 * a parsed value or a thrown failure. The failures divide into refusals and lost answers, where
 * nobody knows whether the request was carried out. The last test shows what that difference is
 * for: `PaidRequests` goes by it when an order is repeated.
 */
import { expect, test, vi } from 'vitest'
import { HttpError } from '../../platform/http/http_engine'
import { logger } from '../log/x_log'
import { FakeHttp, RawReply } from '../testing/fake_http'
import { answerOf } from './answer_of'
import { ApiClient } from './api_client'
import { ApiFailure, ApiResult, LostAnswer } from './api_result'
import { PaidRequests } from './paid_requests'
import { ClientRequestIdUtil } from './request_id'

const question = { name: '空间请求', about: 'userId=7', path: '/space', fallback: '加载失败' }
const asking = (answer: () => unknown) => new ApiClient(new FakeHttp().on('GET /space', answer))

test('an answer comes parsed, and its lines tell of the request and of the answer', async () => {
  const lines: string[] = []
  const info = vi.spyOn(logger, 'info').mockImplementation((line) => void lines.push(line))
  const api = asking(() => [1, 2])
  const parser = (data: unknown) => (data as number[]).length
  const answer = await answerOf(api, {
    ...question,
    trace: 'space',
    parser,
    describe: (count) => `count=${count}`,
  })
  info.mockRestore()
  expect(answer).toBe(2)
  // The trace id ends in a number that changes with each run, so long runs of digits are replaced
  // by T.
  expect(lines.map((line) => line.replace(/\d{10,}/, 'T'))).toEqual([
    '空间请求开始: traceId=space_T userId=7',
    '空间请求成功: traceId=space_T userId=7 count=2',
  ])
})

test('a success without data is a failure only for who needs data', async () => {
  const api = asking(() => null)
  // Its answer would turn up in the results if null were ever parsed.
  const parser = () => 'never'
  await expect(answerOf(api, { ...question, parser })).rejects.toThrow('加载失败')
  expect(await answerOf(api, { ...question, parser, whenEmpty: 'nothing' })).toBe('nothing')
  expect(await answerOf(api, question)).toBeUndefined()
})

test.each([
  ['a refusal', () => new ApiResult(1, undefined, '余额不足'), '余额不足', false],
  ['a refusal without a word', () => new ApiResult(1), '加载失败', false],
  [
    'a broken line',
    () => {
      throw new HttpError('connectionError', 'x')
    },
    '网络异常，请检查网络后重试',
    true,
  ],
  ['a gateway that gave up', () => new RawReply('<html>', 502), '数据解析错误，请稍后重试', true],
  ['an unreadable reply', () => new RawReply('<html>'), '解析接口响应失败', true],
])('%s is told to the user; whether it was done is %s', async (_, answer, message, isLost) => {
  // A failure is caught as a value; an answer that came through by mistake would fail the next
  // check.
  const error = await answerOf(asking(answer), question).catch((error: unknown) => error)
  expect(error).toBeInstanceOf(ApiFailure)
  expect((error as Error).message).toBe(message)
  expect(error instanceof LostAnswer).toBe(isLost)
})

test('only the unchanged repeat of an order whose answer was lost has the same id', async () => {
  const payments = new PaidRequests((what) => ClientRequestIdUtil.build(what, 'order'))
  const ids: string[] = []
  const order = (what: string, error?: Error) =>
    payments
      .send('me', [what], async (id) => {
        // Noted before the error is thrown, so that failed sends count too.
        ids.push(id)
        if (error) throw error
      })
      .catch(() => {})
  const lost = new LostAnswer(1006, '请求超时')
  await order('a', lost)
  await order('a', lost)
  await order('a')
  await order('a', new ApiFailure(1, '余额不足'))
  await order('a', lost)
  await order('b')
  await order('a')
  const firstAt = ids.map((id) => ids.indexOf(id))
  // Each number is the place where that id first appeared. Two lost answers and the repeat that
  // succeeds share id 0. The success settles it, so the next order gets id 3, and the refusal
  // settles that one. The fifth send is lost under id 4; 'b' has id 5 and leaves it alone, so the
  // last 'a' takes up 4 again.
  expect(firstAt).toEqual([0, 0, 0, 3, 4, 5, 4])
})
