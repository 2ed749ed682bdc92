import type { UserCall } from '../core/api'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { type CouponStatus, Coupons } from './coupons'

const open: readonly CouponStatus[] = ['AVAILABLE', 'LOCKED']
const past: readonly CouponStatus[] = ['USED', 'EXPIRED', 'REVOKED']

export function install(sandbox: Sandbox): void {
  const coupons = sandbox.service(Coupons)
  const listOf = (userId: string, statuses: readonly unknown[]) =>
    coupons.of(userId).filter((coupon) => statuses.includes(coupons.statusOf(coupon)))

  sandbox.api.user('GET', '/api/v1/coupons/summary', ({ userId }) => ({
    availableCount: listOf(userId, ['AVAILABLE']).length,
    historyCount: listOf(userId, past).length,
  }))

  const list =
    (usual: readonly CouponStatus[]) =>
    ({ userId, body }: UserCall) => {
      const wanted = listOf(userId, Array.isArray(body.statuses) ? body.statuses : usual)
      const { items, hasMore, ...page } = numberedPage(wanted, body.page, body.pageSize, 50)
      return { ...page, noMore: !hasMore, list: items.map((coupon) => coupons.show(coupon)) }
    }
  sandbox.api.user('POST', '/api/v1/coupons/list', list(open))
  sandbox.api.user('POST', '/api/v1/coupons/history', list(past))
}
