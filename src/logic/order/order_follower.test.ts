/*
 * Tests that pages following orders get the news of them, with the back end's answers held back by
 * hand. Pages follow through `followOrders`, messages go out on one shared stream, and each
 * request the fake back end gets leaves a resolver in `answers`. A test thus decides when and in
 * which order requests are answered. The stream outlives the tests, so they close their pages
 * before they end.
 */
import { beforeEach, expect, test } from 'vitest'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { leavesNothing } from '../../lib_base/testing/leaves_nothing'
import { EventStream } from '../../lib_base/util/event_stream'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import type { ImMessage } from '../../platform/im/im_message'
import { AppOrderCenterApiService } from '../../service/order/order_center_api_service'
import { followOrders } from './order_follower'

class Page extends Lifetime {
  readonly seen: string[] = []
}

const messageStream = new EventStream<ImMessage>()
const notice = (extra: object) =>
  messageStream.emit({ messageType: 'text', text: '', extra: JSON.stringify(extra) } as ImMessage)

let answers: ((detail: object) => void)[] = []
/**
 * The promise stays open until a test calls its resolver. `answers` is in the order of the
 * requests, so `answers[0]` belongs to the first.
 */
const answer = () => new Promise((done) => answers.push(done))
const http = new FakeHttp()
  .on('GET /api/v1/service-orders/7', answer)
  .on('POST /api/v1/service-orders/7/accept', answer)
const orders = new AppOrderCenterApiService(new ApiClient(http))
const open = () => {
  const page = new Page()
  followOrders(page, ({ orderId, detail }) => page.seen.push(`${orderId} ${detail.displayStatus}`), orders)
  return page
}

beforeEach(() => {
  answers = []
  registry.delete(ImSessionManager)
  // Must be there before a page opens, because the first `followOrders` looks up the manager to
  // listen to its stream.
  registry.put(ImSessionManager, { messageStream } as ImSessionManager)
})

test('a notice is asked after once for all pages, and not at all when none is left', () =>
  leavesNothing(async () => {
    const [below, above] = [open(), open()]
    notice({ bizType: 'ORDER_STATUS', serviceOrderId: '7' })
    notice({ bizType: 'OTHER', serviceOrderId: '7' })
    await settle()
    // Two pages and two notices make one request: the pages share the listener, and the notice of
    // type OTHER yields no order.
    expect(answers).toHaveLength(1)
    answers[0]?.({ displayStatus: '待接单' })
    await settle()
    expect([below.seen, above.seen]).toEqual([['7 待接单'], ['7 待接单']])

    above.close()
    below.close()
    notice({ bizType: 'ORDER_STATUS', serviceOrderId: '7' })
    await settle()
    expect(answers).toHaveLength(1)
  }))

test('a notice with a button tells of its order, too', async () => {
  const page = open()
  const fields = { content: '已接单', extra: { bizType: 'ORDER_STATUS', serviceOrderId: '7' } }
  const custom = { messageType: 'nativeCustom', messageIdentifier: 'KQ:SysNotify', fields }
  messageStream.emit(custom as unknown as ImMessage)
  await settle()
  expect(answers).toHaveLength(1)
  page.close()
})

test('what is done counts more than what was read meanwhile, which is read again', async () => {
  const page = open()
  const accepting = orders.accept('7')
  notice({ bizType: 'ORDER_STATUS', serviceOrderId: '7' })
  notice({ bizType: 'ORDER_STATUS', serviceOrderId: '7' })
  await settle()
  // The accept was sent first, then one read for each notice, so the third resolver belongs to the
  // second read.
  const [accept, early, late] = answers
  early?.({ displayStatus: '待接单' })
  await settle()
  accept?.({ displayStatus: '服务中' })
  await accepting
  late?.({ displayStatus: '待接单' })
  await settle()
  // The late read began before the accept was answered, so its 待接单 isn't shown over 服务中. It leads
  // to a fourth request instead, whose answer is shown.
  expect(page.seen).toEqual(['7 待接单', '7 服务中'])
  answers[3]?.({ displayStatus: '待确认完成' })
  await settle()
  expect(page.seen.at(-1)).toBe('7 待确认完成')
  page.close()
})
