/*
 * Checks in two tables what cardOf makes of an order: first the status text with the buttons in
 * their order, then single fields. The orders start as JSON and pass through fromJson, so its
 * defaults and conversions take part in the results.
 */
import { expect, test } from 'vitest'
import { OrderListItemResp } from '../../../model/order/order_list_models'
import { cardOf } from './order_card'

const orders = { tab: 'mine', filter: 'all' } as const
const served = { tab: 'companion', filter: 'all' } as const

/**
 * The id comes first so that a row can replace it, as those with '' and null do.
 */
const show = (json: object, query: typeof orders | typeof served = orders) =>
  cardOf(OrderListItemResp.fromJson({ id: '7', ...json }), query)

/**
 * may('canCancel') gives { canCancel: true }.
 */
const may = (...flags: readonly string[]) => Object.fromEntries(flags.map((flag) => [flag, true]))

// Refund and review flags outrank the order status in the text: SERVING with canRejectRefund reads
// 退款待处理. An order can be placed again only when it is over and offers no other button.
test.each([
  [orders, 'SERVING', [], '服务中', ''],
  [orders, 'COMPLETED', [], '已完成', '再次下单'],
  [orders, 'UNKNOWN', [], '未知状态', ''],
  [orders, 'WAIT_ACCEPT', ['canCancel'], '待接单', '取消订单'],
  [orders, 'SERVING', ['canCancel', 'canConfirmComplete'], '服务中', '确认完成'],
  [served, 'SERVING', ['canRejectRefund', 'canRequestComplete'], '退款待处理', '发起完成 退款详情'],
  [orders, 'SERVING', ['canRequestSupport'], '退款处理中', '退款详情'],
  [orders, 'COMPLETED', ['canViewReview'], '已评价', '查看评价'],
  [orders, 'COMPLETED', ['canViewReview', 'canWriteBuyerReview'], '已完成', '写评价 查看评价'],
  [served, 'COMPLETED', ['canWriteCompanionReview'], '已完成', '评价玩家'],
])('%j in %s that allows %j is "%s" and offers "%s"', (query, orderStatus, flags, status, labels) => {
  const card = show({ orderStatus, actions: may(...flags) }, query)
  // Joined with spaces, the labels are checked for order as well, and no buttons give ''.
  expect([card.statusText, card.actions.map(({ label }) => label).join(' ')]).toEqual([status, labels])
})

// A time with a fraction loses its zone too, since the text is cut at the dot; without a fraction
// the Z stays.
test.each([
  [orders, { displayStatus: '待确认完成', actions: may('canApproveRefund') }, { statusText: '待确认完成' }],
  [orders, { createTime: '2024-05-01T12:30:00.000+08:00' }, { createTimeText: '2024-05-01 12:30:00' }],
  [orders, { createTime: '2024-05-01T12:30:00Z' }, { createTimeText: '2024-05-01 12:30:00Z' }],
  [orders, { createTime: '昨天' }, { createTimeText: '昨天' }],
  [orders, { createTime: ' ' }, { createTimeText: '--' }],
  [served, { companionNickname: '星野' }, { nickname: '玩家' }],
  [served, { buyerAvatarUrl: 'b', companionAvatarUrl: 'c' }, { coverUrl: 'b' }],
  [orders, { sourceType: 'INVITE', companionNickname: '星野' }, { nickname: '暂无陪玩师接单' }],
  [orders, { sourceType: 'INVITE', companionUserId: 'c' }, { nickname: '陪玩师', sourceLabel: '约单发起' }],
  [orders, { companionUserId: 'c' }, { nickname: '陪玩师待分配' }],
  [orders, { skillName: '云峡争锋', priceDisplayText: '30钻/局' }, { skillSummary: '云峡争锋 / 30钻/局' }],
  [orders, {}, { skillSummary: '未配置服务' }],
  [orders, { orderStatus: 'SELECTED' }, { canOpenDetail: false }],
  [orders, { orderStatus: 'REFUNDED', id: '' }, { canOpenDetail: false }],
  [orders, { orderStatus: 'REFUNDED', id: null, orderId: 9 }, { canOpenDetail: true, serviceOrderId: '9' }],
])('%j of %j shows %j', (query, json, fields) => {
  expect(show(json, query)).toMatchObject(fields)
})
