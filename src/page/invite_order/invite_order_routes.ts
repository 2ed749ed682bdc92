/*
 * Ties the names under which these pages are opened to their entries. Each `load` imports its
 * module on demand, so a page's code isn't run before the page is first needed.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

/**
 * The names are matched as plain strings, such as '/invite-order/coupon' in the summary card, so a
 * renamed route has to be changed at its callers too.
 */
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
  {
    name: '/invite-order/detail',
    load: async () => (await import('./detail/invite_order_detail_page')).inviteOrderDetailPage,
  },
  {
    name: '/invite-order/hall',
    load: async () => (await import('./hall/invite_order_hall_page')).inviteOrderHallPage,
  },
  {
    name: '/invite-order/hall-tab',
    // Comes from the same module as the hall page, by another export.
    load: async () => (await import('./hall/invite_order_hall_page')).inviteOrderHallTab,
  },
]
