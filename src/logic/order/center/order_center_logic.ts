import { BaseLogic, type BaseLogicOptions } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../../manager/user/user_manager'
import type { OrderCardViewData } from '../../../model/order/order_card_view_data'
import {
  type OrderCenterRouteArgs,
  OrderPrimaryTab,
  OrderStatusFilter,
} from '../../../model/order/order_center_route_args'
import type { OrderListItemResp } from '../../../model/order/order_list_models'
import { AppOrderCenterApiService } from '../../../service/order/order_center_api_service'
import type { OrderNews } from '../../../service/order/order_news'
import { followOrders } from '../order_follower'
import { cardOf } from './order_card'
import { OrderCardActions } from './order_card_actions'
import { OrderQuery } from './order_query'

const orderTabs = Object.keys(OrderPrimaryTab) as readonly OrderPrimaryTab[]
export const orderFilters = Object.keys(OrderStatusFilter) as readonly OrderStatusFilter[]

export interface OrderCenterLogicOptions extends BaseLogicOptions {
  readonly users?: UserManager
}

/** The orders that the user has placed, and those that they serve; of each all, the open and the completed ones. */
export class OrderCenterLogic extends BaseLogic {
  @reactive accessor selectedPrimaryTab: OrderPrimaryTab
  @reactive accessor selectedFilter: OrderStatusFilter
  readonly actions: OrderCardActions
  readonly #users: UserManager
  readonly #orders = new AppOrderCenterApiService(this.api)
  readonly #queries: readonly OrderQuery[]

  constructor(
    { initialTab, initialFilter }: Required<OrderCenterRouteArgs>,
    options: OrderCenterLogicOptions = {},
  ) {
    super({ viewState: 'idle', ...options })
    this.#users = options.users ?? registry.find(UserManager)
    this.#queries = orderTabs.flatMap((tab) =>
      orderFilters.map((filter) => new OrderQuery(this, this.#orders, tab, filter)),
    )
    this.actions = new OrderCardActions(this.#orders, this)
    this.selectedPrimaryTab = this.#allowed(initialTab)
    this.selectedFilter = initialFilter
  }

  protected override onInit(): void {
    followOrders(this, (news) => this.#take(news), this.#orders)
    void this.#selectedQuery.list.load()
  }

  get currentUserId(): string {
    return this.#users.userId.trim()
  }

  /** Only who acts as a companion has orders to serve. */
  get visiblePrimaryTabs(): readonly OrderPrimaryTab[] {
    return orderTabs.filter((tab) => this.#allowed(tab) === tab)
  }

  selectPrimaryTab(tab: OrderPrimaryTab): void {
    if (this.#allowed(tab) === this.selectedPrimaryTab) return
    this.selectedPrimaryTab = this.#allowed(tab)
    void this.#selectedQuery.list.loadIfNeeded()
  }

  selectFilter(filter: OrderStatusFilter): void {
    if (filter === this.selectedFilter) return
    this.selectedFilter = filter
    void this.#selectedQuery.list.loadIfNeeded()
  }

  queryFor(tab: OrderPrimaryTab, filter: OrderStatusFilter): OrderQuery {
    return this.#queries.find((query) => query.tab === tab && query.filter === filter)!
  }

  cardOf = (order: OrderListItemResp, query: OrderQuery): OrderCardViewData =>
    cardOf(order, query, this.actions.runningOn(order.id))

  orderOf = ({ orderId, primaryTab, statusFilter }: OrderCardViewData): OrderListItemResp | undefined =>
    this.queryFor(primaryTab, statusFilter).list.items.find(({ id }) => id === orderId)

  refreshPage = ({ primaryTab, statusFilter }: OrderCardViewData): void => {
    if (this.isAlive) void this.queryFor(primaryTab, statusFilter).list.reload()
  }

  /** For when a new order may have come. The lists out of sight load when they are shown. */
  refreshTab = (card: OrderCardViewData): void => {
    if (!this.isAlive) return
    for (const { tab, filter, list } of this.#queries)
      if (tab === card.primaryTab && filter !== card.statusFilter) list.clear()
    this.refreshPage(card)
  }

  showPlaceholderToast = (): void => AppToast.show('功能建设中')

  get #selectedQuery(): OrderQuery {
    return this.queryFor(this.selectedPrimaryTab, this.selectedFilter)
  }

  #allowed(tab: OrderPrimaryTab): OrderPrimaryTab {
    return this.#users.user.shouldShowCompanionProfilePanel ? tab : 'mine'
  }

  #take({ orderId, detail }: OrderNews): void {
    const { order, actions, displayStatus, orderStatus } = detail
    const changed = order.copyWith({
      actions,
      displayStatus,
      orderStatus: orderStatus === 'unknown' ? order.orderStatus : orderStatus,
      id: order.id || orderId,
      serviceOrderId: order.serviceOrderId || orderId,
    })
    const tab = order.companionUserId === this.currentUserId ? 'companion' : 'mine'
    for (const query of this.#queries) if (query.tab === tab) query.put(changed)
  }
}
