/*
 * Ties the address of each invite order page to the arguments it takes and the result it gives
 * back. It consists of types alone, so nothing here runs.
 */
import type {
  InviteOrderConfirmRouteArgs,
  InviteOrderCouponRouteArgs,
  InviteOrderDetailRouteArgs,
  InviteOrderRouteArgs,
} from './invite_order_route_args'

/**
 * Merges into the router's own NamedPages interface.
 */
declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/invite-order/create': (args?: InviteOrderRouteArgs) => void
    '/invite-order/confirm': (args: InviteOrderConfirmRouteArgs) => void
    /** True after a choice. */
    '/invite-order/coupon': (args: InviteOrderCouponRouteArgs) => boolean
    '/invite-order/detail': (args: InviteOrderDetailRouteArgs) => void
    '/invite-order/hall': () => void
    /** The hall within the home page. */
    '/invite-order/hall-tab': () => void
  }
}
