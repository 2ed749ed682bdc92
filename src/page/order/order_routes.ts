import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/orders/confirm', load: async () => (await import('./order_confirm_page')).orderConfirmPage },
  {
    name: '/orders/detail',
    load: async () => (await import('./detail/service_order_detail_page')).serviceOrderDetailPage,
  },
]
