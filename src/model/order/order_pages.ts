import type { OrderCenterRouteArgs } from './order_center_route_args'
import type { OrderConfirmRouteArgs } from './order_confirm_route_args'
import type { OrderRefundRouteArgs, ServiceOrderDetailRouteArgs } from './service_order_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/orders/confirm': (args: OrderConfirmRouteArgs) => void
    '/orders/center': (args?: OrderCenterRouteArgs) => void
    '/orders/detail': (args: ServiceOrderDetailRouteArgs) => void
    '/orders/refund/apply': (args: OrderRefundRouteArgs) => void
    '/orders/refund/detail': (args: OrderRefundRouteArgs) => void
  }
}
