import type { UserCall } from '../core/api'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Coupons, couponLists } from './coupons'

export function install(sandbox: Sandbox): void {
  const coupons = sandbox.service(Coupons)

  sandbox.api.user('GET', '/api/v1/coupons/summary', ({ userId }) => {
    const statuses = coupons.of(userId).map((coupon) => coupons.statusOf(coupon))
    return {
      availableCount: statuses.filter((status) => status === 'AVAILABLE').length,
      historyCount: statuses.filter((status) => couponLists[status] === 'past').length,
    }
  })

  const list =
    (name: 'open' | 'past') =>
    ({ userId, body: { statuses, page, pageSize } }: UserCall) => {
      const wanted = coupons.of(userId).filter((coupon) => {
        const status = coupons.statusOf(coupon)
        return Array.isArray(statuses) ? statuses.includes(status) : couponLists[status] === name
      })
      const { items, hasMore, ...rest } = numberedPage(wanted, page, pageSize, 50)
      return { ...rest, noMore: !hasMore, list: items.map((coupon) => coupons.show(coupon)) }
    }
  sandbox.api.user('POST', '/api/v1/coupons/list', list('open'))
  sandbox.api.user('POST', '/api/v1/coupons/history', list('past'))
}
