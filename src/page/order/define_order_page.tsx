/*
 * Builds the page entry for a page about one order. The order is parsed from the route before any
 * logic exists. If that fails, create gives no logic, and the view answers with an app bar and the
 * withoutOrder message instead of the real page.
 */
import type { ComponentChild } from 'preact'
import type { BaseLogic } from '../../lib_base/controller/base_logic'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { StateErrorWidget } from '../../lib_base/widgets/state/view_state_widget'
import { ServiceOrderDetailRouteArgs } from '../../model/order/service_order_route_args'
import { CommonAppBar } from '../common/bars/common_app_bar'
import css from './order_page_frame.module.css'

interface OrderPage<Logic extends BaseLogic> {
  /**
   * Runs after the order was parsed, so it need not deal with a missing one.
   */
  readonly create: (args: ServiceOrderDetailRouteArgs, route: Route) => Logic
  readonly view: (props: { readonly logic: Logic; readonly route: Route }) => ComponentChild
  /** Shown when the page was opened without an order. */
  readonly withoutOrder: string
}

/** A page about one order. */
export const defineOrderPage = <Logic extends BaseLogic>({
  create,
  view: View,
  withoutOrder,
}: OrderPage<Logic>) =>
  definePage({
    create: (route): Logic | undefined => {
      // Taken off its class and called bare, so tryParse must not depend on this.
      const { tryParse } = ServiceOrderDetailRouteArgs
      // Args handed over in the app win. The query is parsed when they yield null or undefined, as
      // when the page is opened by its address.
      const order = tryParse(route.args) ?? tryParse(route.query)
      return order && create(order, route)
    },
    view: ({ logic, route }) =>
      logic ? (
        <View logic={logic} route={route} />
      ) : (
        <main class={css.page}>
          <CommonAppBar />
          <div class={css.body}>
            <StateErrorWidget message={withoutOrder} />
          </div>
        </main>
      ),
  })
