/*
 * Registers the gift records page, which can be opened without arguments.
 */
import type { GiftRecordRouteArgs } from './gift_record_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/gift/records': (args?: GiftRecordRouteArgs) => void
  }
}
