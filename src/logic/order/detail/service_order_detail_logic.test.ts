import { beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../../lib_base/controller/registry'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import { settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp, RawReply } from '../../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../../lib_base/testing/note_opened_pages'
import { toasts } from '../../../lib_base/testing/toasts'
import { EventStream } from '../../../lib_base/util/event_stream'
import { ImSessionManager } from '../../../manager/im/im_session_manager'
import { ServiceOrderDetailLogic } from './service_order_detail_logic'

const navigator = noteOpenedPages()

const path = '/api/v1/service-orders/7'
const order = { id: '7', buyerUserId: 'ann', companionUserId: 'bo' }
let http = new FakeHttp()

beforeEach(() => {
  vi.clearAllMocks()
  registry.delete(ImSessionManager)
  registry.put(ImSessionManager, { messageStream: new EventStream() } as unknown as ImSessionManager)
  http = new FakeHttp()
})

async function open(detail: object, userId = 'bo') {
  http.on(`GET ${path}`, () => ({ order, ...detail }))
  const api = new ApiClient(http)
  const logic = new ServiceOrderDetailLogic({ serviceOrderId: ' 7 ' }, { api, users: { userId } })
  logic.open()
  await settle()
  return logic
}

test('two quick taps accept once; after a refusal the order is shown as it stands, and a lost network hides nothing', async () => {
  const logic = await open({ displayStatus: '待接单' })
  http.on(`POST ${path}/accept`, () => ({ order, displayStatus: '服务中' }))
  await Promise.all([logic.acceptOrder(), logic.acceptOrder()])
  expect(http.requests.filter(({ method }) => method === 'POST')).toHaveLength(1)
  expect([logic.detail?.displayStatus, toasts]).toEqual(['服务中', ['已接单']])

  // The companion's other phone was first.
  http.on(`GET ${path}`, () => ({ order, displayStatus: '待确认完成' }))
  http.on(`POST ${path}/complete-request`, () => new ApiResult(409, undefined, '订单状态已更新'))
  await logic.requestComplete()
  expect([logic.detail?.displayStatus, logic.isActing, toasts.at(-1)]).toEqual([
    '待确认完成',
    false,
    '订单状态已更新',
  ])

  for (const call of [`GET ${path}`, `POST ${path}/complete-request`])
    http.on(call, () => new RawReply('', 502))
  await logic.requestComplete()
  expect([logic.detail?.displayStatus, logic.isIdle]).toEqual(['待确认完成', true])

  // Who has left the page believes that the order is done, so they are told of the failure.
  const before = toasts.length
  const left = logic.requestComplete()
  logic.close()
  await left
  expect(toasts).toHaveLength(before + 1)
})

test.each([
  ['bo', {}, 'companion'],
  ['ann', {}, 'buyer'],
  ['bo', { canWriteBuyerReview: true }, 'buyer'],
  ['ann', { canWriteCompanionReview: true }, 'companion'],
])('%s, who may write %j, reviews as the %s', async (userId, actions, role) => {
  expect((await open({ actions: { canWriteReview: true, ...actions } }, userId)).reviewRole).toBe(role)
})

test('who comes back from a refund sees what became of the order', async () => {
  const logic = await open({ actions: { canRequestRefund: true } })
  await logic.openRefundDetail()
  expect([navigator.push.mock.calls, toasts.at(-1)]).toEqual([[], '当前订单暂无退款详情'])

  navigator.push.mockImplementation(async () => {
    http.on(`GET ${path}`, () => ({ order, refund: { refundId: 'r' } }))
  })
  await logic.openRefundApply()
  expect(logic.hasRefund).toBe(true)
  await logic.openRefundApply()
  expect(toasts.at(-1)).toEqual('当前订单不可申请退款')
})
