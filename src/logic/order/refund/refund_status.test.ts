/*
 * Checks how a refund is put into words: the title for the one who asked and for the other side,
 * the time left until it takes effect, and the time of the application. The rows pass raw
 * upper-case JSON through fromJson first, so they cover the reading of the statuses together with
 * the lookup of the texts.
 */
import { expect, test } from 'vitest'
import { OrderDetailResp, OrderRefundInfoResp } from '../../../model/order/order_detail_models'
import { applyTimeText, countdownText, refundStatusOf } from './refund_status'

test.each([
  ['REJECTED', 'SERVING', true, '陪玩师拒绝退款请求'],
  ['REJECTED', 'SERVING', false, '已拒绝退款请求'],
  ['PENDING', 'SERVING', true, '申请退款已提交，等待陪玩师确认'],
  ['PENDING', 'SERVING', false, '下单用户申请退款，等待你的确认'],
  ['CLOSED', 'SERVING', true, '退款已关闭'],
  ['APPROVED', 'SERVING', false, '退款成功'],
  ['NONE', 'REFUNDED', true, '退款成功'],
  ['NONE', 'SERVING', true, '退款状态更新中'],
  ['CANCELLED', 'REFUNDED', true, '退款状态更新中'],
])('a refund that is %s, of an order that is %s, to who asked for it (%3$s): %s', (...row) => {
  const [processStatus, orderStatus, isApplicant, title] = row
  const detail = OrderDetailResp.fromJson({ refund: { processStatus }, orderStatus })
  expect(refundStatusOf(detail, isApplicant).title).toBe(title)
})

// The order is COMPLETED and the process is NONE, so refundStatus alone decides here: PARTIAL and
// FULL count as approved, and a missing one reads the same as NONE.
test.each([
  ['PARTIAL', '退款成功'],
  ['FULL', '退款成功'],
  ['NONE', '退款状态更新中'],
  [undefined, '退款状态更新中'],
])('what was given back without an application (%s) reads %s', (refundStatus, title) => {
  const refund = { processStatus: 'NONE', refundStatus }
  const detail = OrderDetailResp.fromJson({ refund, orderStatus: 'COMPLETED' })
  expect(refundStatusOf(detail, false).title).toBe(title)
})

/**
 * It has no offset and is read as UTC+8, which makes it the same instant as noon below.
 */
const asked = '2024-05-01T12:00:00'
const minute = 60_000
/** Noon in UTC+8. */
const noon = Date.UTC(2024, 4, 1, 4)

// The time left stays between zero and the window from application to deadline: 9999 minutes late
// gives 0, and a clock 9999 minutes early still gives the full 30 hours. A deadline with an offset
// is converted, so 05:30Z is 13:30 in UTC+8, 1 hour 30 after noon. One before the application, or
// one that can't be read, gives no text.
test.each([
  ['2024-05-02T18:00:00', 0, '剩余 30 小时 0 分'],
  ['2024-05-02T18:00:00', 29 * 60 + 59, '剩余 0 小时 1 分'],
  ['2024-05-02T18:00:00', 9999, '剩余 0 小时 0 分'],
  ['2024-05-02T18:00:00', -9999, '剩余 30 小时 0 分'],
  ['2024-05-01T05:30:00Z', 0, '剩余 1 小时 30 分'],
  ['2024-05-01T14:30:00+09:00', 0, '剩余 1 小时 30 分'],
  ['2024-05-01T11:00:00', 0, ''],
  ['', 0, ''],
  ['2024-5-2 18:00', 0, ''],
])(
  'a refund that takes effect at %s reads, %i minutes after the application: %s',
  (timeoutAt, after, text) => {
    const refund = { processStatus: 'PENDING', applyTime: asked, timeoutAt }
    expect(countdownText(OrderRefundInfoResp.fromJson(refund), noon + after * minute)).toBe(text)
    // The same times give nothing once the refund is answered, since only an awaited one has a
    // deadline.
    const answered = OrderRefundInfoResp.fromJson({ ...refund, processStatus: 'APPROVED' })
    expect(countdownText(answered, noon)).toBe('')
  },
)

test.each([
  [asked, '2024-05-01 12:00:00'],
  ['2024-5-1T10:00', '2024-5-1 10:00'],
])('applied for at %s: %s', (time, text) => expect(applyTimeText(time)).toBe(text))
