/*
 * Lists the order pages by path, each with a loader that imports its module when called.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

/**
 * The imports stay inside the load functions: a static import here would pull every order page in
 * along with this list.
 */
export const routes: readonly NamedPageEntry[] = [
  { name: '/orders/confirm', load: async () => (await import('./order_confirm_page')).orderConfirmPage },
  {
    name: '/orders/detail',
    load: async () => (await import('./detail/service_order_detail_page')).serviceOrderDetailPage,
  },
  {
    name: '/orders/refund/apply',
    load: async () => (await import('./refund/order_refund_apply_page')).orderRefundApplyPage,
  },
  {
    name: '/orders/refund/detail',
    load: async () => (await import('./refund/order_refund_detail_page')).orderRefundDetailPage,
  },
  {
    name: '/orders/center',
    load: async () => (await import('./center/order_center_page')).orderCenterPage,
  },
]
