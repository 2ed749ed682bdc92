import { Lifetime } from '../../lib_base/controller/lifetime'
import { registry } from '../../lib_base/controller/registry'
import { share } from '../../lib_base/controller/shared'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import { orderIdOfNotice } from '../../model/im/im_message_action_util'
import { AppOrderCenterApiService } from '../../service/order/order_center_api_service'
import { type OrderNews, orderNews } from '../../service/order/order_news'

/**
 * Shows a page whatever becomes of the user's orders: what is done to them in the app, and what the other side does.
 *
 *   followOrders(this, ({ orderId, detail }) => …)
 */
export function followOrders(
  owner: Lifetime,
  show: (news: OrderNews) => void,
  orders = new AppOrderCenterApiService(),
): void {
  share(owner, OrderNotices, () => new OrderNotices(orders))
  owner.listen(orderNews, show)
}

/** Asks after each order of which the back end sends notice, once for all pages. */
class OrderNotices extends Lifetime {
  constructor(orders: AppOrderCenterApiService) {
    super()
    this.listen(registry.find(ImSessionManager).messageStream, (message) => {
      const orderId = orderIdOfNotice(message)
      // A failure is in the log, and the page can be pulled down.
      if (orderId) void orders.fetchDetail(orderId).catch(() => {})
    })
  }
}
