import { PagedList } from '../../../lib_base/controller/paged_list'
import type { OrderPrimaryTab, OrderStatusFilter } from '../../../model/order/order_center_route_args'
import { isOngoing, type OrderListItemResp } from '../../../model/order/order_list_models'
import type { AppOrderCenterApiService } from '../../../service/order/order_center_api_service'

interface OrderPage {
  readonly page: number
  readonly pageSize: number
}

const firstPage: OrderPage = { page: 1, pageSize: 50 }

const filters: Readonly<Record<OrderStatusFilter, (order: OrderListItemResp) => boolean>> = {
  all: () => true,
  ongoing: ({ orderStatus }) => isOngoing(orderStatus),
  completed: ({ orderStatus }) => orderStatus === 'completed',
}

/** The user's orders on one side and in one state, the newest first. */
export class OrderQuery {
  readonly list: PagedList<OrderListItemResp, OrderPage>
  readonly #orders: AppOrderCenterApiService
  /** An order has left, so the first of the next page has moved up to the last one. */
  #hasGap = false
  /** Orders that have changed since the first page was asked for. Its answer may not know of that. */
  #news: readonly OrderListItemResp[] = []

  constructor(
    owner: { readonly isAlive: boolean },
    orders: AppOrderCenterApiService,
    readonly tab: OrderPrimaryTab,
    readonly filter: OrderStatusFilter,
  ) {
    this.#orders = orders
    this.list = new PagedList(owner, (next = firstPage) => this.#load(next), {
      idOf: ({ id }) => id,
      name: '订单中心',
      about: () => `primaryTab=${tab} filter=${filter}`,
      fallback: { first: '加载订单列表失败', refresh: '加载订单列表失败', more: '更多订单加载失败' },
    })
  }

  /** An order that has changed takes its place, comes, or goes. */
  put(order: OrderListItemResp): void {
    const { list } = this
    if (list.isRefreshing) this.#news = [...this.#news, order]
    if (list.hasAnswer) list.items = this.#with(order, list.items, list.hasMore)
  }

  #with(order: OrderListItemResp, items: readonly OrderListItemResp[], hasMore: boolean) {
    // What came of a published wish takes the wish's place.
    const at = items.findIndex(({ id }) => id === order.id || id === order.sourceInviteOrderId)
    if (!filters[this.filter](order)) {
      if (at < 0) return items
      this.#hasGap = true
      return items.toSpliced(at, 1)
    }
    if (at >= 0) return items.with(at, order)
    const next = items.findIndex((other) => isOlder(other, order))
    // An order that is older than all of them comes with its page.
    if (next < 0 && hasMore) return items
    return items.toSpliced(next < 0 ? items.length : next, 0, order)
  }

  async #load(next: OrderPage) {
    const fillsGap = this.#hasGap && next.page > 1
    const asked = { ...next, page: fillsGap ? next.page - 1 : next.page }
    this.#hasGap = false
    const isFirst = next.page === 1
    if (isFirst) this.#news = []
    try {
      const answer = await this.#orders.fetchList({
        primaryTab: this.tab,
        statusFilter: this.filter,
        ...asked,
      })
      const page = Math.max(answer.page, asked.page)
      const pageSize = answer.pageSize >= 1 ? answer.pageSize : asked.pageSize
      const hasMore = page * pageSize < answer.total
      const items: readonly OrderListItemResp[] = answer.items.filter(filters[this.filter])
      return {
        items: isFirst ? this.#news.reduce((all, order) => this.#with(order, all, hasMore), items) : items,
        next: hasMore ? { page: page + 1, pageSize } : undefined,
      }
    } catch (error) {
      this.#hasGap ||= fillsGap
      throw error
    }
  }
}

/** Of two orders of one second the later has the higher number. */
const isOlder = (one: OrderListItemResp, other: OrderListItemResp): boolean =>
  one.createTime === other.createTime
    ? one.id.localeCompare(other.id, 'en', { numeric: true }) < 0
    : one.createTime < other.createTime
