/*
 * Checks that a buyer whose order got no answer is led to that order, if the list shows it, and
 * doesn't pay twice. The fake back end reads its list, delay and clock from variables that the
 * tests change between calls, and counts list requests and sent ids. Preferences outlive the
 * single call, so a second call behaves like an app started anew, while tests that pass the same
 * `PaidRequests` stay within one run of the app.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure, ApiResult, LostAnswer } from '../../lib_base/net/api_result'
import { PaidRequests } from '../../lib_base/net/paid_requests'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { UnansweredOrders } from './unanswered_orders'

/**
 * 04:00 UTC is 12:00 at UTC+8, the local time in which the rows below give their `createTime`.
 */
const noon = Date.UTC(2026, 0, 31, 4)

let now = noon
/**
 * An array is answered as it is, 'refused' gives a 403, and undefined throws as if there were no
 * line.
 */
let list: JsonMap[] | 'refused' | undefined = []
/** How long the list takes. */
let listMs = 0
let asked = 0
/** The ids of what went out. */
let sent: string[] = []
let preferences = memoryPreferences()
beforeEach(() => {
  now = noon
  list = []
  listMs = 0
  asked = 0
  sent = []
  preferences = memoryPreferences()
})
afterEach(() => void vi.useRealTimers())

/**
 * The delay is read when the request comes in, the list only after the delay, so a test can change
 * either while a request is on its way.
 */
const http = new FakeHttp().on('GET /api/v1/service-orders', async () => {
  asked++
  if (listMs > 0) await new Promise((done) => setTimeout(done, listMs))
  if (!list) throw new Error('offline')
  if (list === 'refused') return new ApiResult(403, null, '暂时无法查看')
  return { items: list }
})

/** Each call is an app that has just been started, unless it has payments from before. */
async function order(
  quantity: number,
  answer: string | Error | Promise<string>,
  buyer = 'ann',
  payments = new PaidRequests(() => `${sent.length}`),
  isWanted?: () => boolean,
): Promise<string> {
  // A new object for each call keeps nothing in memory; what was sent earlier is known only
  // through the shared `preferences`.
  const orders = new UnansweredOrders('direct', (row) => [row.serviceItemId, row.quantity], {
    api: new ApiClient(http),
    payments,
    clock: { now: () => now },
    preferences,
  })
  // The id is noted before the outcome, so lost and refused tries count in `sent` too.
  const send = async (clientRequestId: string) => {
    sent.push(clientRequestId)
    if (answer instanceof Error) throw answer
    return answer
  }
  const found = ({ id }: { id: string }, isEarlier: boolean) => `${isEarlier ? 'earlier' : 'this'} ${id}`
  return orders.send(buyer, ['game', quantity], send, found, { isWanted }).catch(() => 'failed')
}

const row = (quantity: number, createTime: string, more = {}) => ({
  id: `${quantity}`,
  serviceItemId: 'game',
  quantity,
  createTime,
  orderStatus: 'WAIT_ACCEPT',
  ...more,
})
const lost = new LostAnswer(1006, '请求超时')

// The list is asked only when something unanswered is remembered, hence `asked` stays at 1 once
// order 2 is found. Order 3 is sent at 12:00:00.5 and listed at 12:00:00, which still matches
// because a second is allowed for the list's whole seconds. What ann sent doesn't concern bo, and
// nine minutes later it is still remembered.
test('an order that is there without an answer is found once, whatever is ordered next', async () => {
  list = [row(2, '2026-01-31T12:00:00'), row(1, '2026-01-31T11:59:00')]
  expect(await order(2, lost)).toBe('this 2')
  expect([await order(2, 'new'), asked]).toEqual(['new', 1])

  list = undefined
  now += 500
  expect(await order(3, lost)).toBe('failed')
  list = [row(3, '2026-01-31T12:00:00')]
  expect(await order(1, 'not this one', 'bo')).toBe('not this one')
  now += 9 * 60_000
  expect([await order(1, 'not yet'), await order(1, 'new')]).toEqual(['earlier 3', 'new'])
})

// The second try at 12:01 must not replace the remembered time of the first, or the row of
// 12:00:00 would look too old to match.
test('of two tries without an answer the first may be the order that is there', async () => {
  list = undefined
  await order(1, lost)
  now += 60_000
  await order(1, lost)
  list = [row(1, '2026-01-31T12:00:00')]
  expect(await order(1, 'new')).toBe('earlier 1')
})

// An unreachable list stops the new order, since the first may be there; a list that is refused
// does not.
test('after a new start nothing is paid for until somebody can say whether the first order is there', async () => {
  await order(1, lost)
  list = undefined
  expect(await order(2, 'new')).toBe('failed')
  list = 'refused'
  expect(await order(2, 'new')).toBe('new')
})

// The list takes 12 seconds. Within 10 the repeated order has gone out under its old id '0', while
// order 2 still waits. The later call for order 2 shares its result, so 'again' is never sent.
test('on a slow line another order waits for the list, however often it is asked for, and a repeated one not for long', async () => {
  const payments = new PaidRequests(() => `${sent.length}`)
  const next = (quantity: number, answer: string | Error) => order(quantity, answer, 'ann', payments)
  list = undefined
  await next(1, lost)
  list = []
  listMs = 12_000
  vi.useFakeTimers()
  const orders = [next(1, 'same'), next(2, 'new')]
  await vi.advanceTimersByTimeAsync(10_000)
  expect(sent).toEqual(['0', '0'])
  // Who has left the page meanwhile comes back to it.
  orders.push(next(2, 'again'))
  await vi.advanceTimersByTimeAsync(12_000)
  expect([await Promise.all(orders), sent.length]).toEqual([['same', 'new', 'new'], 3])
})

// `isThere` turns false before the look ends, and it is asked only after that, so only the first
// order was sent.
test('who has left while the list was on its way pays for nothing', async () => {
  await order(1, lost)
  let isThere = true
  const next = order(2, 'new', 'ann', undefined, () => isThere)
  isThere = false
  expect([await next, sent.length]).toEqual(['failed', 1])
})

// The first look would take 60 seconds. Once it has lasted too long a second one starts beside it,
// is answered at once, and lets the order go within 10 seconds.
test('back on the line nobody waits for the answer to a question that got lost', async () => {
  list = undefined
  await order(1, lost)
  list = []
  listMs = 60_000
  vi.useFakeTimers()
  const next = order(2, 'new')
  await vi.advanceTimersByTimeAsync(1_000)
  listMs = 0
  await vi.advanceTimersByTimeAsync(9_000)
  expect(sent.length).toBe(2)
  await next
})

// Order 2 replaces order 1 as the one that may be repeated, so without a list only order 2 goes
// out, again under '1'. A call for an order still on its way joins it. After exactly ten minutes
// nothing is remembered, and order 5 needs no list.
test('while nobody can say what is there, only the last order without an answer goes out again, under its old id', async () => {
  const payments = new PaidRequests(() => `${sent.length}`)
  const next = (quantity: number, answer: string | Error | Promise<string>) =>
    order(quantity, answer, 'ann', payments)
  list = undefined
  await next(1, lost)
  list = []
  await next(2, lost)
  list = undefined
  expect([await next(1, 'new'), await next(3, 'new'), await next(2, 'same')]).toEqual([
    'failed',
    'failed',
    'same',
  ])
  expect(sent).toEqual(['0', '1', '1'])

  list = []
  let arrive = (_: string) => {}
  const first = next(3, new Promise((done) => (arrive = done)))
  await settle()
  list = undefined
  const again = next(3, 'new')
  expect(await next(4, 'new')).toBe('failed')
  arrive('same')
  expect([await first, await again, sent.length]).toEqual(['same', 'same', 4])

  now += 10 * 60_000
  expect(await next(5, 'new')).toBe('new')
})

// Each case breaks one condition for a match: 11:59:58 is more than a second before the sending, a
// cancelled order is over, eleven minutes exceed the ten, and a plain refusal is forgotten at
// once. Otherwise the result would be 'earlier 1'.
test.each([
  ['was there before', lost, row(1, '2026-01-31T11:59:58'), 1],
  ['has been called off', lost, row(1, '2026-01-31T12:00:00', { orderStatus: 'CANCELED' }), 1],
  ['was sent long ago', lost, row(1, '2026-01-31T12:00:00'), 11],
  ['was refused', new ApiFailure(409, '价格有变动'), row(1, '2026-01-31T12:00:00'), 1],
])('an order that %s is no reason not to order', async (_, error, found, minutes) => {
  list = undefined
  expect(await order(1, error)).toBe('failed')
  list = [found]
  now += minutes * 60_000
  expect(await order(2, 'new')).toBe('new')
})
