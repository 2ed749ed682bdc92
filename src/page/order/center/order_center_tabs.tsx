/*
 * Draws the two rows of tabs above the orders: one picks whose orders are listed, the other their
 * status. Both rows keep no state of their own. The selected value comes in as a prop, a tap
 * reports the tapped value through onSelect, and the highlight moves once the parent passes the
 * new value back.
 */
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { orderFilters } from '../../../logic/order/center/order_center_logic'
import type { OrderPrimaryTab, OrderStatusFilter } from '../../../model/order/order_center_route_args'
import { CommonTextIndicator } from '../../common/bars/common_text_indicator'
import css from './order_center_tabs.module.css'

const tabLabels: Readonly<Record<OrderPrimaryTab, string>> = { companion: '陪玩订单', mine: '我的订单' }

interface OrderPrimaryTabBarProps {
  /**
   * Drawn in this order. Each value is also its tab's key, so none may appear twice.
   */
  readonly tabs: readonly OrderPrimaryTab[]
  readonly selected: OrderPrimaryTab
  readonly onSelect: (tab: OrderPrimaryTab) => void
}

export const OrderPrimaryTabBar = ({ tabs, selected, onSelect }: OrderPrimaryTabBarProps) => (
  <Tabs class={css.tabs} data-key="order_center_primary_tab_bar">
    {tabs.map((tab) => (
      <Tab
        key={tab}
        isSelected={tab === selected}
        data-key={`order_center_primary_tab_${tab}`}
        onClick={() => onSelect(tab)}
      >
        <CommonTextIndicator
          text={tabLabels[tab]}
          textKey={`order_center_primary_label_${tab}`}
          indicatorKey={`order_center_primary_indicator_${tab}`}
          gap={4}
          indicatorWidth={8}
          indicatorHeight={2}
          indicatorBackground="#23c562"
          selected={tab === selected}
          animated
        />
      </Tab>
    ))}
  </Tabs>
)

/**
 * Supplies the texts alone: which filters appear, and in what order, is up to orderFilters. A
 * status added to the type without a text here fails to compile.
 */
const filterLabels: Readonly<Record<OrderStatusFilter, string>> = {
  all: '全部订单',
  ongoing: '进行中的订单',
  completed: '完结订单',
}

interface OrderFilterBarProps {
  readonly selected: OrderStatusFilter
  readonly onSelect: (filter: OrderStatusFilter) => void
}

export const OrderFilterBar = ({ selected, onSelect }: OrderFilterBarProps) => (
  <Tabs class={css.filters} data-key="order_center_filter_bar">
    {orderFilters.map((filter) => (
      <Tab
        key={filter}
        isSelected={filter === selected}
        data-ink=""
        data-key={`order_center_filter_${filter}`}
        onClick={() => onSelect(filter)}
      >
        {filterLabels[filter]}
      </Tab>
    ))}
  </Tabs>
)
