/*
 * Tests both sides of a refund against a fake back end: applying for it, and following it until it
 * is answered. `apply` and `follow` set the detail the back end returns, open the logic and wait
 * until it has loaded. Tests then change `detail` or the routes of `http` to let the order move
 * on, and count the requests in `sent` to see that nothing goes out twice. Clock, picker and
 * uploads are fakes as well, so time passes and pictures arrive only as a test wants.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../../lib_base/controller/registry'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import type { Route } from '../../../lib_base/routers/route'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp, RawReply } from '../../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../../lib_base/testing/note_opened_pages'
import { toasts } from '../../../lib_base/testing/toasts'
import { EventStream } from '../../../lib_base/util/event_stream'
import { ImSessionManager } from '../../../manager/im/im_session_manager'
import { OrderRefundApplyLogic } from './order_refund_apply_logic'
import { OrderRefundDetailLogic } from './order_refund_detail_logic'

const navigator = noteOpenedPages()

const path = '/api/v1/service-orders/7'
const page = { isOpen: true } as Route
const order = { id: '7', buyerUserId: 'ann', companionUserId: 'bo' }
let http = new FakeHttp()
let detail: object = {}
const sent = () => http.requests.filter(({ method }) => method === 'POST')

beforeEach(() => {
  vi.clearAllMocks()
  registry.delete(ImSessionManager)
  registry.put(ImSessionManager, { messageStream: new EventStream() } as unknown as ImSessionManager)
  // `detail` is read at each request, not when the route is set, so a test can change the order
  // between two loads.
  http = new FakeHttp().on(`GET ${path}`, () => detail)
})

/** What the user picks next, by its path; "broken" is one that can't be uploaded. */
let photos: readonly string[] = []
/**
 * Keeps to `maxAssets` like a real picker: with room for two, a choice of three gives the first
 * two.
 */
const picker = {
  pickImages: vi.fn(async ({ maxAssets }: { maxAssets: number }) =>
    photos.slice(0, maxAssets).map((path) => ({ path, mimeType: 'image/png', type: 'image' as const })),
  ),
}
const uploads = {
  uploadLocalFile: vi.fn(async (path: string) => {
    if (path === 'broken') throw new Error('上传失败')
    return { accessUrl: `http://${path}` }
  }),
}
const args = { serviceOrderId: '7' }
const optionsFor = (userId: string, clock = new FakeClock()) => ({
  api: new ApiClient(http),
  users: { userId },
  clock,
  picker,
  uploads,
})

async function apply(fields: object, userId = 'ann', refund = {}) {
  detail = { order: { ...order, ...fields }, actions: { canRequestRefund: true }, refund }
  const logic = new OrderRefundApplyLogic(args, page, optionsFor(userId))
  logic.open()
  await settle()
  return logic
}

// With 100 diamonds for three units, one is worth 33 and two are worth 67. With 50 for four and
// one already refunded, the next brings 25 - 13 = 12, as 12.5 was rounded up the first time. If no
// quantity is known, the whole price comes back. The number of units stays between 1 and 999.
test.each([
  [{ payableAmountDiamond: 100, totalServiceQuantity: 3, remainingRefundQuantity: 1 }, [1, 33]],
  [{ payableAmountDiamond: 100, totalServiceQuantity: 3, remainingRefundQuantity: 2 }, [2, 67]],
  [
    { payableAmountDiamond: 50, totalServiceQuantity: 4, refundedQuantity: 1, remainingRefundQuantity: 1 },
    [1, 12],
  ],
  [{ payableAmountDiamond: 100, totalServiceQuantity: 0, quantity: 0, remainingRefundQuantity: 0 }, [1, 100]],
  [{ remainingRefundQuantity: 5000 }, [999, 0]],
])('of %j all that is left is asked for at first', async (fields, wanted) => {
  const logic = await apply(fields)
  expect([logic.quantity, logic.refundAmountDiamond]).toEqual(wanted)
  logic.updateQuantity(0)
  expect(logic.quantity).toBe(1)
})

test('pictures are uploaded one by one, none twice, three at most; a broken one keeps out no other', async () => {
  const { evidence } = (await apply({})).form
  // The first 'a' is uploaded, 'broken' leaves a toast, and the second 'a' is skipped because its
  // path is already there.
  photos = ['a', 'broken', 'a']
  await evidence.add(page)
  expect([evidence.urls, toasts]).toEqual([['http://a'], ['上传失败']])
  photos = ['a', 'b', 'c']
  await evidence.add(page)
  expect(picker.pickImages.mock.lastCall?.[0]).toMatchObject({ maxAssets: 2 })
  // One place is left, so the picker gives only 'a' again. It is skipped, 'c' isn't reached, and
  // the place stays free.
  await evidence.add(page)
  expect([evidence.urls, evidence.hasRoom]).toEqual([['http://a', 'http://b'], true])
  evidence.removeAt(0)
  expect(evidence.urls).toEqual(['http://b'])
})

test('an application says what is missing, and goes out once', async () => {
  const logic = await apply({})
  const { form } = logic
  await logic.submit()
  form.reason = '不想下单了'
  await logic.submit()
  expect(toasts).toEqual(['请选择退款理由', '请填写退款情况说明'])
  form.description.text = ' 等了一个小时 '
  http.on(`POST ${path}/refunds`, () => ({ order, refund: { refundId: 'r' } }))
  // Both calls start before any answer. The first sets `isSubmitted` before it waits, so the
  // second returns at once and a single request goes out.
  await Promise.all([logic.submit(), logic.submit()])
  expect(sent().map(({ body }) => JSON.parse(String(body)))).toEqual([
    { quantity: 1, reason: '不想下单了', description: '等了一个小时', evidenceUrls: [] },
  ])
  // The refund page replaces the form's page, so going back doesn't lead to a form that was
  // already sent.
  expect(navigator.replace.mock.calls).toEqual([['/orders/refund/detail', args, page]])
})

test.each([
  ['names its applicant', 'bo'],
  ['doesn’t say whose it is', ''],
])(
  'an application whose answer is lost isn’t sent again once one is there that %s',
  async (_, applyUserId) => {
    // An earlier refund by the same applicant is there from the start. Its id is the known one, so
    // it can't pass for the new application.
    const logic = await apply({}, 'bo', { refundId: 'before', applyUserId: 'bo' })
    expect(logic.reasonOptions[0]).toBe('下单用户同意退款')
    logic.form.reason = '其他'
    logic.form.description.text = '临时有事'
    // The back end has answered, so this try is known to have failed, and its message is shown.
    http.on(`POST ${path}/refunds`, () => new ApiResult(409, undefined, '请稍后'))
    await logic.submit()
    expect([toasts.at(-1), logic.isSubmitted]).toEqual(['请稍后', false])

    // Now the answer is lost, and so is the look whether the application arrived. The logic can't
    // tell, and leaves the form open for another try.
    const broken = () => new RawReply('', 502)
    http.on(`POST ${path}/refunds`, broken).on(`GET ${path}`, broken)
    await logic.submit()
    expect([sent().length, logic.isSubmitted]).toEqual([2, false])
    http.on(`GET ${path}`, () => detail)
    const show = (refund: object) => {
      detail = { order, actions: { canRequestRefund: true }, refund }
    }
    // A new id, but applied for by the other side: that isn't this application, so a third request
    // is sent.
    show({ refundId: 'of the other one', applyUserId: 'ann' })
    await logic.submit()
    expect([sent().length, logic.isSubmitted]).toEqual([3, false])
    // A new refund that names this user, or nobody, counts as the lost application. It is found
    // before anything is sent, so there is no fourth request, and the last call ends at once
    // because `isSubmitted` is set.
    show({ refundId: 'r', applyUserId })
    logic.updateQuantity(1)
    await logic.submit()
    await logic.submit()
    expect([sent().length, navigator.replace.mock.calls.length]).toEqual([3, 1])
  },
)

test('on a dead line an application can be tried again soon after its answer is given up', async () => {
  const logic = await apply({})
  logic.form.reason = '其他'
  logic.form.description.text = '临时有事'
  // Set after the detail has loaded. The reads now never settle, so `submit` can end only by
  // giving them up.
  http.on(`POST ${path}/refunds`, () => new RawReply('', 502)).on(`GET ${path}`, () => new Promise(() => {}))
  vi.useFakeTimers()
  const submitted = logic.submit()
  // It looks whether the application has arrived, and how the order stands.
  await vi.advanceTimersByTimeAsync(20_000)
  // The limits must have run out by now: fake timers still pending would no longer fire, and
  // `submitted` would hang.
  vi.useRealTimers()
  await submitted
  expect([toasts.length, logic.isSubmitted]).toEqual([1, false])
})

async function follow(refund: object, userId: string, actions: object = {}, clock?: FakeClock) {
  detail = { order, refund: { refundId: 'r', applyUserId: 'ann', ...refund }, actions }
  // Without a clock, `optionsFor` makes its own, so only the test of the countdown has to pass
  // one.
  const logic = new OrderRefundDetailLogic(args, optionsFor(userId, clock))
  logic.open()
  await settle()
  return logic
}

test('the time left goes down by the minute, until the refund is answered', async () => {
  const clock = new FakeClock(Date.UTC(2026, 0, 1, 4))
  // The time has no zone and is read as UTC+8: 13:00 there is 05:00 UTC, one hour after the
  // clock's 04:00.
  const refund = { processStatus: 'PENDING', timeoutAt: '2026-01-01T13:00:00' }
  const logic = await follow(refund, 'bo', { canApproveRefund: true }, clock)
  expect(logic.countdownText).toBe('剩余 1 小时 0 分')
  await clock.pass(60_000)
  await logic.refreshDetail()
  // The refresh brings a new refund object and starts the ticker anew; one pending timer shows
  // that the old one was stopped.
  expect([logic.countdownText, clock.pendingCount]).toEqual(['剩余 0 小时 59 分', 1])
  http.on(`POST ${path}/refunds/r/approve`, () => ({ order, refund: { processStatus: 'APPROVED' } }))
  await logic.approveRefund()
  // The approved refund has no deadline, so the text is empty and no timer is left.
  expect([logic.countdownText, clock.pendingCount, toasts.at(-1)]).toEqual(['', 0, '退款成功'])
})

test('a refusal needs a reason, words and a picture, and begins anew after going back', async () => {
  const logic = await follow({ processStatus: 'PENDING' }, 'bo', { canRejectRefund: true })
  logic.enterRejectForm()
  logic.rejection!.reason = '其他'
  logic.exitRejectForm()
  logic.enterRejectForm()
  // The reason chosen before going back is gone with the old form, so the reason is asked for
  // again.
  await logic.submitRejectRefund()
  logic.rejection!.reason = '已服务完毕'
  logic.rejection!.description.text = '玩完了'
  await logic.submitRejectRefund()
  expect(toasts).toEqual(['请选择拒绝理由', '请上传退款凭证'])
  photos = ['a']
  await logic.rejection!.evidence.add(page)
  http.on(`POST ${path}/refunds/r/reject`, () => ({ order, refund: { processStatus: 'REJECTED' } }))
  await logic.submitRejectRefund()
  // The answer carries no `actions`, so refusing is no longer allowed, and that closes the form.
  expect([logic.rejection, logic.refund.processStatus]).toEqual([undefined, 'rejected'])
})

test('customer service is asked once, and its page opens also when that fails', async () => {
  const logic = await follow({ processStatus: 'REJECTED' }, 'ann', { canRequestSupport: true })
  http.on(`POST ${path}/refunds/r/support`, () => new ApiResult(409, undefined, '请稍后'))
  // The second call finds the first one acting and returns, so there is one request and one page,
  // even though the request fails.
  await Promise.all([logic.openRefundSupport(), logic.openRefundSupport()])
  expect([sent().length, toasts]).toEqual([1, ['请稍后']])
  const about = { source: 'order_refund_detail_support', orderId: '7', refundId: 'r' }
  expect(navigator.push.mock.calls).toEqual([['/settings/customer-service', about, undefined]])

  http.on(`POST ${path}/refunds/r/support`, () => ({
    order,
    refund: { refundId: 'r', supportRequested: true },
  }))
  await logic.openRefundSupport()
  await logic.openRefundSupport()
  // After the failure the next call asks again, which makes two requests. The one after it sees
  // `supportRequested` and only opens the page, the third time in all.
  expect([sent().length, navigator.push.mock.calls.length]).toEqual([2, 3])
})
