import { expect, test } from 'vitest'
import { OrderDetailResp } from '../../../model/order/order_detail_models'
import { summaryOf, timelineTimeText } from './order_summary'

const people = {
  buyerUserId: 'ann',
  buyerNickname: '小北',
  buyerAvatarUrl: 'north',
  companionUserId: 'bo',
  companionNickname: '月亮',
  companionAvatarUrl: 'moon',
}

test.each([
  ['ann', people, { peerName: '月亮', peerAvatarUrl: 'moon' }],
  ['bo', people, { peerName: '小北', peerAvatarUrl: 'north' }],
  ['bo', { ...people, buyerNickname: ' ', skillName: '云峡争锋' }, { peerName: '云峡争锋' }],
  ['support', people, { peerName: '月亮' }],
  ['support', { ...people, companionNickname: '' }, { peerName: '小北' }],
  ['', { payableAmountDiamond: 100, quantity: 3 }, { peerName: '陪玩服务', priceText: '33钻/单' }],
  ['', { payableAmountDiamond: 100, quantity: 0 }, { priceText: '100钻/单' }],
  [
    '',
    { priceDisplayText: '39钻/局', serviceItemName: '一局' },
    { priceText: '39钻/局', serviceText: '一局' },
  ],
])('to "%s" an order %j reads %j', (userId, order, summary) => {
  expect(summaryOf(OrderDetailResp.fromJson({ order }), userId)).toMatchObject(summary)
})

test('the back end’s own word for a status goes first', () => {
  const statusText = (displayStatus: string) =>
    summaryOf(OrderDetailResp.fromJson({ displayStatus, orderStatus: 'EXPIRED' }), '').statusText
  expect([statusText('退款处理中'), statusText(' ')]).toEqual(['退款处理中', '已失效'])
})

test.each([
  ['2024-05-01T12:30:00.000Z', '2024-05-01 12:30:00'],
  ['2024-05-01', '2024-05-01'],
])('%s on the timeline: %s', (time, text) => expect(timelineTimeText(time)).toBe(text))
