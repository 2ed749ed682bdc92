/*
 * Checks the order service on a fake back end: what it sends, how it words a refusal, and what it
 * makes of a change whose answer is lost. `start` serves a single route and keeps the calls that
 * reach it. The last test swaps the answer of the order's GET route instead, which decides what
 * the service finds when it looks the order up.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult, LostAnswer } from '../../lib_base/net/api_result'
import { type FakeCall, FakeHttp, RawReply } from '../../lib_base/testing/fake_http'
import { AppOrderCenterApiService } from './order_center_api_service'

const orders = '/api/v1/service-orders'

/** The service on a back end that answers with what it was asked. */
function start(route: string, answer: (call: FakeCall) => unknown = () => ({ order: { id: '1' } })) {
  const calls: FakeCall[] = []
  const http = new FakeHttp().on(route, (call) => {
    calls.push(call)
    return answer(call)
  })
  return { service: new AppOrderCenterApiService(new ApiClient(http)), calls }
}

/**
 * Five tags go in and three come out: the blank one is dropped, ' b ' is trimmed, and 'd' is one
 * too many.
 */
const form = { role: 'buyer', content: ' 好 ', tags: ['a', ' ', ' b ', 'c', 'd'], tagCodes: [] } as const

// Stars are held between 1 and 5, so 9 goes out as 5 and 0 as 1. Blank content is left out of the
// body. A companion's review carries `liked` and drops the rating, even though the form has one.
test.each([
  [
    { ...form, rating: 9 },
    { rating: 5, content: '好', tags: ['a', 'b', 'c'], tagCodes: [] },
  ],
  [
    { ...form, rating: 0, content: ' ', tags: [] },
    { rating: 1, tags: [], tagCodes: [] },
  ],
  [
    { ...form, role: 'companion', liked: true, rating: 3, tags: [] } as const,
    { liked: true, content: '好', tags: [], tagCodes: [] },
  ],
])('a review %j goes out as %j', async (review, body) => {
  // The id is trimmed first and escaped afterwards, so its slash doesn't split the path.
  const { service, calls } = start(`POST ${orders}/a%2Fb/reviews`)
  await service.review(' a/b ', review)
  expect(calls[0]?.body).toEqual(body)
})

test('a list asks for sensible pages only', async () => {
  const { service, calls } = start(`GET ${orders}`, () => ({ items: [] }))
  await service.fetchList({ primaryTab: 'mine', statusFilter: 'ongoing', page: 0, pageSize: -1 })
  // Page 0 becomes 1 and the size -1 becomes 50; numbers reach the back end as text.
  expect(calls[0]?.query).toEqual({ primaryTab: 'MINE', statusFilter: 'ONGOING', page: '1', pageSize: '50' })
})

test('a refund names its reasons, and an order that isn’t named is never asked for', async () => {
  const { service, calls } = start(`POST ${orders}/1/refunds/2/reject`)
  const reasons = { reason: ' 其他 ', description: ' 已玩 ', evidenceUrls: ['u', ''] }
  await service.rejectRefund('1', ' 2 ', reasons)
  expect(calls[0]?.body).toEqual({ reason: '其他', description: '已玩', evidenceUrls: ['u'] })

  await expect(service.fetchDetail(' ')).rejects.toThrow('订单 ID 不能为空')
  await expect(service.approveRefund('1', '')).rejects.toThrow('退款 ID 不能为空')
  await expect(service.rejectRefund('1', '2', { ...reasons, reason: '' })).rejects.toThrow('拒绝理由不能为空')
  await expect(service.requestRefund('1', { ...reasons, quantity: 1, reason: ' ' })).rejects.toThrow(
    '退款原因不能为空',
  )
  // Only the complete refusal at the top was sent. The four calls with a blank text failed before
  // any request.
  expect(calls).toHaveLength(1)
})

test.each([
  [new ApiResult(409, null, ' 订单已取消 '), '订单已取消'],
  [new ApiResult(0, null, ''), '订单操作失败'],
])('a refusal %j is told as "%s"', async (reply, message) => {
  // The back end's own message reaches the user; an empty one gives way to the service's fallback.
  const { service } = start(`POST ${orders}/1/accept`, () => reply)
  await expect(service.accept('1')).rejects.toThrow(message)
})

type Change = (orders: AppOrderCenterApiService) => Promise<unknown>
/**
 * Pieces of an order as the back end spells them. The parser turns 'SERVING' into the 'serving'
 * that the service compares with, and fills in what is absent.
 */
const serving = { orderStatus: 'SERVING' }
const canAsk = { actions: { canRequestComplete: true } }
const paidBack = { refund: { processStatus: 'PENDING' } }
const refused = { refund: { processStatus: 'REJECTED' } }
const disputed = { refund: { processStatus: 'REJECTED', supportRequested: true } }
const reasons = { reason: '已服务完毕', description: '玩了两局', evidenceUrls: [] }

// A row holds the request, the change, an order that shows the change and one that doesn't. For a
// completion request, an order in service counts only when it can't be requested again and no
// refund is pending or in dispute, hence the three rows with different orders before it.
test.each<[string, Change, object, object]>([
  ['POST accept', (orders) => orders.accept('1'), serving, { orderStatus: 'WAIT_ACCEPT' }],
  ['POST complete-request', (orders) => orders.requestComplete('1'), serving, { ...serving, ...canAsk }],
  ['POST complete-request', (orders) => orders.requestComplete('1'), serving, { ...serving, ...paidBack }],
  ['POST complete-request', (orders) => orders.requestComplete('1'), serving, { ...serving, ...disputed }],
  ['POST confirm-complete', (orders) => orders.confirmComplete('1'), { orderStatus: 'COMPLETED' }, serving],
  ['POST cancel', (orders) => orders.cancel('1', ''), { orderStatus: 'CANCELED' }, serving],
  ['POST reviews', (orders) => orders.review('1', form), { buyerReview: {} }, { companionReview: {} }],
  [
    'PUT buyer-review',
    (orders) => orders.editBuyerReview('1', form),
    { buyerReview: { canEditOnce: false } },
    { buyerReview: { canEditOnce: true } },
  ],
  [
    'POST refunds/r/approve',
    (orders) => orders.approveRefund('1', 'r'),
    { refund: { processStatus: 'APPROVED' } },
    paidBack,
  ],
  ['POST refunds/r/reject', (orders) => orders.rejectRefund('1', 'r', reasons), refused, paidBack],
  [
    'POST refunds/r/support',
    (orders) => orders.requestRefundSupport('1', 'r'),
    { refund: { supportRequested: true } },
    refused,
  ],
])('%s without an answer is done when the order says so', async (call, change, after, before) => {
  const [method, action] = call.split(' ')
  // An empty 502 tells nothing about the change: it may have gone through or not.
  const http = new FakeHttp().on(`${method} ${orders}/1/${action}`, () => new RawReply('', 502))
  const service = new AppOrderCenterApiService(new ApiClient(http))
  // The order shows the change, so the call succeeds in spite of the 502.
  http.on(`GET ${orders}/1`, () => after)
  await change(service)
  // An order without the change and a look that fails as well end alike: the caller hears that the
  // answer was lost.
  for (const answer of [() => before, () => new RawReply('', 502)]) {
    http.on(`GET ${orders}/1`, answer)
    await expect(change(service)).rejects.toBeInstanceOf(LostAnswer)
  }
})
