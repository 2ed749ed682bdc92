/*
 * Shows the orders of one query as a scrolling column of cards, or a page state when there is no
 * list to show. The pane chooses between these from query.list, and its load is called here from
 * the buttons of the empty and error states alone. OrderList owns the scroller ref, which the
 * refresh wrapper fills and which the masonry and useSteadyPlace then read. Each row turns its
 * order into a card through the logic and sends taps back with that card.
 */
import { useRef } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import type { OrderCenterLogic } from '../../../logic/order/center/order_center_logic'
import type { OrderQuery } from '../../../logic/order/center/order_query'
import type { OrderListItemResp } from '../../../model/order/order_list_models'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { tapOrderAction } from './order_card_taps'
import { OrderCenterCard } from './order_center_card'
import css from './order_filter_pane.module.css'
import { useSteadyPlace } from './use_steady_place'

interface OrderFilterPaneProps {
  readonly logic: OrderCenterLogic
  readonly query: OrderQuery
  /**
   * Matters just until the first load begins. A pane that has loaded once keeps its content while
   * hidden.
   */
  readonly isShown: boolean
  readonly route: Route
}

/** The orders of one side in one state. */
export function OrderFilterPane({ isShown, ...props }: OrderFilterPaneProps) {
  const { list } = props.query
  // Nobody has looked at these orders yet, so nothing loads and no ring turns.
  if (!isShown && list.state === 'busy' && !list.isLoading) return null
  const reload = () => void list.load()
  return getPageStateView(list, () => <OrderList {...props} />, {
    emptyMessage: '暂无订单',
    emptyOnPressed: reload,
    errorActionLabel: '重新加载',
    errorOnPressed: reload,
  })
}

function OrderList({ logic, query, route }: Omit<OrderFilterPaneProps, 'isShown'>) {
  // Still null on the first render, as the element arrives through scrollerRef. That is why the
  // masonry below gets a function to ask for it later.
  const scroller = useRef<HTMLElement | null>(null)
  const { list, tab, filter } = query
  // Has to run on each render with the current items: it notes where a visible row stands before
  // the new rows are laid out and corrects scrollTop afterwards. If a row at 500 moves to 762
  // because a card of 242 and its gap of 20 came in above, the list scrolls 262 further.
  const placeOf = useSteadyPlace(list.items, scroller)
  return (
    <div class={css.list}>
      <CommonEasyRefresh
        controller={list.refreshController}
        onRefresh={list.refresh}
        onLoad={list.loadMore}
        loadAhead={600}
        scrollerRef={(element) => {
          scroller.current = element
        }}
        dataKey={`order_center_refresh_${tab}_${filter}`}
      >
        <div class={css.cards} data-key={`order_center_list_${tab}_${filter}`}>
          <VirtualMasonry
            items={list.items}
            columns={1}
            rowGap={20}
            columnGap={0}
            scroller={() => scroller.current}
            placeRef={(find) => {
              placeOf.current = find
            }}
            estimateHeight={() => 242}
            render={(order) => <Order order={order} logic={logic} query={query} route={route} />}
          />
        </div>
      </CommonEasyRefresh>
    </div>
  )
}

interface OrderProps extends Omit<OrderFilterPaneProps, 'isShown'> {
  readonly order: OrderListItemResp
}

function Order({ order, logic, query, route }: OrderProps) {
  // The view and both taps share this one card, so an action works on the same data the user saw.
  const card = logic.cardOf(order, query)
  return (
    <OrderCenterCard
      card={card}
      onAction={(action) => void tapOrderAction(logic, route, card, action)}
      onDetail={() => void logic.actions.openServiceOrderDetail(card)}
    />
  )
}
