import type { Sandbox } from '../core/sandbox'
import { Coupons } from './coupons'

export function install(sandbox: Sandbox): void {
  const coupons = sandbox.service(Coupons)

  sandbox.api.user('GET', '/api/v1/coupons/summary', ({ userId }) => {
    const all = coupons.of(userId).map((coupon) => coupons.statusOf(coupon))
    const availableCount = all.filter((status) => status === 'AVAILABLE').length
    return { availableCount, historyCount: all.length - availableCount }
  })
}
