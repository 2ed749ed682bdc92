import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/coupon', load: async () => (await import('./coupon_page')).couponPage },
  { name: '/coupon/history', load: async () => (await import('./coupon_history_page')).couponHistoryPage },
]
