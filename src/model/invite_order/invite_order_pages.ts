import type { InviteOrderDetailRouteArgs, InviteOrderRouteArgs } from './invite_order_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/invite-order/create': (args?: InviteOrderRouteArgs) => void
    /** Those that nobody can open yet get their arguments with their pages. */
    '/invite-order/confirm': (args: never) => void
    '/invite-order/coupon': (args: never) => void
    '/invite-order/detail': (args: InviteOrderDetailRouteArgs) => void
    '/invite-order/hall': () => void
  }
}
