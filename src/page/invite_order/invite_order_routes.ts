import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/invite-order/create', load: async () => (await import('./invite_order_page')).inviteOrderPage },
  {
    name: '/invite-order/confirm',
    load: async () => (await import('./invite_order_confirm_page')).inviteOrderConfirmPage,
  },
  {
    name: '/invite-order/coupon',
    load: async () => (await import('./invite_order_coupon_page')).inviteOrderCouponPage,
  },
]
