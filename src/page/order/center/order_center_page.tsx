/*
 * Shows the user's orders in two nested pagers: the outer one has a page for each visible side,
 * the inner one a page for each filter. The logic holds the selected tab and filter;
 * useFollowedPage links each pager's position to them. All sides share the one selected filter, so
 * changing sides keeps it. Every combination of side and filter has its own pane and query, but at
 * most one pane is active at a time.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { OrderCenterLogic, orderFilters } from '../../../logic/order/center/order_center_logic'
import { OrderCenterRouteArgs, type OrderPrimaryTab } from '../../../model/order/order_center_route_args'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import css from './order_center_page.module.css'
import { OrderFilterBar, OrderPrimaryTabBar } from './order_center_tabs'
import { OrderFilterPane } from './order_filter_pane'
import { turnMs, useFollowedPage } from './use_followed_page'

export const orderCenterPage = definePage({
  // The route's arguments are parsed here, once for each page opened, so the logic starts with the
  // tab and filter they may ask for.
  create: (route) => new OrderCenterLogic(OrderCenterRouteArgs.tryParse(route.args)),
  view: ({ logic, route }) => <OrderCenterPage logic={logic} route={route} />,
})

interface OrderCenterProps {
  readonly logic: OrderCenterLogic
  readonly route: Route
}

function OrderCenterPage({ logic, route }: OrderCenterProps) {
  const { selectedPrimaryTab, visiblePrimaryTabs } = logic
  // Given no onSelect, unlike the inner pager. The selected tab has to be among the visible ones,
  // or indexOf gives -1.
  const pages = useFollowedPage(visiblePrimaryTabs.indexOf(selectedPrimaryTab))
  return (
    <main class={css.page} data-key="order_center_page">
      <CommonAppBar
        appBarKey="order_center_app_bar"
        backButtonKey="order_center_back_button"
        title={<span data-key="order_center_page_title">订单</span>}
        actions={
          visiblePrimaryTabs.includes('companion') && (
            <button
              type="button"
              class={css.guide}
              data-ink=""
              data-key="order_center_guide_button"
              onClick={() => logic.showPlaceholderToast()}
            >
              接单秘籍
            </button>
          )
        }
      />
      <OrderPrimaryTabBar
        tabs={visiblePrimaryTabs}
        selected={selectedPrimaryTab}
        onSelect={(tab) => logic.selectPrimaryTab(tab)}
      />
      <SnapPager scroll={pages} class={css.primaryPages} dataKey="order_center_primary_page_view">
        {visiblePrimaryTabs.map((tab) => (
          <PrimaryPane key={tab} tab={tab} logic={logic} route={route} />
        ))}
      </SnapPager>
    </main>
  )
}

/** One side's orders: a page for each state they may be in. */
function PrimaryPane({ tab, logic, route }: OrderCenterProps & { readonly tab: OrderPrimaryTab }) {
  // False for the sides not selected: their pane is made inert, so it takes neither taps nor focus
  // while it lies out of view.
  const isActive = tab === logic.selectedPrimaryTab
  // Each side has its own inner pager, yet all read the same selectedFilter. That is why the hook
  // is told whether this side is seen.
  const pages = useFollowedPage(orderFilters.indexOf(logic.selectedFilter), {
    isSeen: isActive,
    // Reports a page reached in the pager back to the logic. The index is sure to name a filter,
    // as the pager's pages are made from this very list.
    onSelect: (index) => logic.selectFilter(orderFilters[index]!),
  })
  return (
    <section class={css.pane} data-key={`order_center_primary_pane_${tab}`} inert={!isActive}>
      <OrderFilterBar
        selected={logic.selectedFilter}
        onSelect={(filter) => {
          // The logic is told first, so the bar marks the new filter at once while the pager is
          // still turning towards it.
          logic.selectFilter(filter)
          pages.goTo(orderFilters.indexOf(filter), turnMs)
        }}
      />
      <SnapPager scroll={pages} class={css.filterPages} dataKey={`order_center_filter_page_view_${tab}`}>
        {orderFilters.map((filter) => {
          // Both must match: with the filter alone, the same filter's pane on the other side would
          // count as shown too.
          const isShown = isActive && filter === logic.selectedFilter
          return (
            <div key={filter} data-key={`order_center_filter_pane_${tab}_${filter}`} inert={!isShown}>
              <OrderFilterPane
                logic={logic}
                query={logic.queryFor(tab, filter)}
                isShown={isShown}
                route={route}
              />
            </div>
          )
        })}
      </SnapPager>
    </section>
  )
}
