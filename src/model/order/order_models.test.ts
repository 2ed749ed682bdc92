/*
 * Checks how order records cope with missing, oddly typed or differently named fields, and what a
 * quote request and a cancel reason send. The cases feed raw JSON to fromJson, or plain values to
 * toJson and submitReason, and compare the outcome.
 */
import { expect, test } from 'vitest'
import { submitReason } from './order_cancel_form'
import { OrderDetailResp, OrderRefundInfoResp } from './order_detail_models'
import { OrderActionAvailability, OrderListItemResp, OrderListResp } from './order_list_models'
import { OrderQuoteReq, OrderQuoteResp } from './order_quote_models'

// The id falls back to orderId, but serviceOrderId doesn't. The remaining quantity is 3 - 1 = 2
// when the server names none, stops at 0 for 3 - 5, and is taken as it is when named, even 4 of 3.
// A status matches without regard to outer spaces or case, but not with a hyphen for the
// underscore.
test.each([
  [{ serviceOrderId: 7 }, { id: '7', serviceOrderId: '7' }],
  [{ orderId: '7' }, { id: '7', serviceOrderId: '' }],
  [
    { quantity: '3', refundedQuantity: 1 },
    { remainingRefundQuantity: 2, totalServiceQuantity: 3 },
  ],
  [{ quantity: 3, refundedQuantity: 5 }, { remainingRefundQuantity: 0 }],
  [{ quantity: 3, remainingRefundQuantity: 4 }, { remainingRefundQuantity: 4 }],
  [{}, { quantity: 1, remainingRefundQuantity: 1, orderStatus: 'unknown' }],
  [{ orderStatus: ' serving ' }, { orderStatus: 'serving' }],
  [{ orderStatus: 'WAIT-ACCEPT' }, { orderStatus: 'unknown' }],
])('a row %j reads %j', (json, fields) => {
  // Compares just the fields that the case names.
  expect(OrderListItemResp.fromJson(json)).toMatchObject(fields)
})

test('rows stand under either name', () => {
  // The row that isn't an object is dropped, and size goes before pageSize.
  const page = OrderListResp.fromJson({ list: [{ id: 1 }, 'odd'], size: 5, pageSize: 9 })
  expect([page.items.length, page.pageSize, page.total]).toEqual([1, 5, 0])
})

test('what one may do with an order: numbers count there, and not in a quote', () => {
  // canWriteReview isn't sent here: it becomes true because canWriteCompanionReview does, while
  // the buyer's flag stays false.
  const flags = { canAccept: 2, canCancel: ' TRUE ', canRequestRefund: 'yes', canWriteCompanionReview: '1' }
  expect(OrderActionAvailability.fromJson(flags)).toMatchObject({
    canAccept: true,
    canCancel: true,
    canRequestRefund: false,
    canWriteReview: true,
    canWriteBuyerReview: false,
  })
  expect(OrderQuoteResp.fromJson({ balanceEnough: 2 }).balanceEnough).toBe(false)
})

test('a detail without its parts has empty ones', () => {
  // A review that isn't an object reads as undefined, whereas order and refund are always built,
  // with blank or unknown fields.
  const { order, refund, timeline, buyerReview } = OrderDetailResp.fromJson({
    timeline: 'odd',
    buyerReview: 3,
  })
  expect([order.id, refund.processStatus, timeline, buyerReview]).toEqual(['', 'unknown', [], undefined])
  expect(OrderRefundInfoResp.empty.processStatus).toBe('none')
  const { companionReview } = OrderDetailResp.fromJson({ companionReview: { liked: 0 } })
  expect(companionReview?.liked).toBe(false)
})

test('a quote asks for at least one unit, and names only what is known', () => {
  // The blank companion id is left out of the request, the other id is trimmed, and the quantity 0
  // is raised to 1.
  const wish = { companionUserId: ' ', companionSkillId: ' s ', serviceItemId: 'i', quantity: 0 }
  expect(OrderQuoteReq.toJson(wish)).toEqual({ companionSkillId: 's', serviceItemId: 'i', quantity: 1 })
  // A threshold in digits is read as a number; 12.5 isn't whole and becomes undefined rather than
  // being rounded.
  const coupon = OrderQuoteResp.fromJson({
    couponPreview: {
      availableCoupons: [{ thresholdAmountDiamond: '300' }, { thresholdAmountDiamond: 12.5 }],
    },
  }).couponPreview.availableCoupons
  expect(coupon.map(({ thresholdAmountDiamond }) => thresholdAmountDiamond)).toEqual([300, undefined])
})

// The custom text counts for 'other' alone and is trimmed; when blank, the label stands without a
// colon.
test.each([
  ['other', ' 下雨 ', '其他原因：下雨'],
  ['other', ' ', '其他原因'],
  ['companionNoReply', '下雨', '陪玩师没有回复'],
] as const)('cancelled for "%s" with "%s": %s', (reason, customText, text) => {
  expect(submitReason({ reason, customText })).toBe(text)
})
