/*
 * Checks that the coupon history follows its filter even when answers arrive out of order, and
 * that a coupon's history line fits its status. The fake back end holds each answer until the test
 * lets it go.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { CouponListItemResp } from '../../model/coupon/coupon_models'
import { CouponHistoryLogic } from './coupon_logic'

test('the list shows what the chosen filter says, also when an older answer comes last', async () => {
  const answers: (() => void)[] = []
  const http = new FakeHttp().on('POST /api/v1/coupons/history', async ({ body }) => {
    // The request hangs here until the test calls its entry in answers.
    await new Promise<void>((arrive) => answers.push(arrive))
    return { list: [{ id: `${body.statuses}` }] }
  })
  const logic = new CouponHistoryLogic({ api: new ApiClient(http) })
  logic.open()
  for (const filter of ['used', 'used', 'expired'] as const) logic.updateFilter(filter)
  await settle()
  // Opening asks once, then used and expired once each; the repeated used returns early.
  expect(answers).toHaveLength(3)
  // Newest first, so the answers for used and for all come too late and must be dropped.
  for (const arrive of answers.toReversed()) {
    arrive()
    await settle()
  }
  expect(logic.coupons.items.map(({ id }) => id)).toEqual(['EXPIRED'])
  logic.updateFilter('all')
  await settle()
  answers.at(-1)?.()
  await settle()
  expect(logic.coupons.items.map(({ id }) => id)).toEqual(['USED,EXPIRED,REVOKED'])
})

// The time is cut to minutes, a missing one reads as dashes, the status may be in lower case, and
// an expired coupon has no line.
test.each([
  [{ status: 'USED', usedAt: '2025-03-01T08:05:09' }, '使用时间：2025-03-01 08:05'],
  [{ status: 'USED', revokeReason: '活动结束' }, '使用时间：--'],
  [{ status: 'revoked', usedAt: '2025-03-01' }, '原因：已作废'],
  [{ status: 'REVOKED', revokeReason: '活动结束' }, '原因：活动结束'],
  [{ status: 'EXPIRED' }, ''],
])('of %j the history says "%s"', (json, text) => {
  expect(CouponListItemResp.fromJson(json).historyText).toBe(text)
})
