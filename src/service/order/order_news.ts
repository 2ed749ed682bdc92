import { EventStream } from '../../lib_base/util/event_stream'
import type { OrderDetailResp } from '../../model/order/order_detail_models'

export interface OrderNews {
  readonly orderId: string
  readonly detail: OrderDetailResp
}

/**
 * Each order that the back end tells of, whoever in the app asked: what is done on one page shows on those below it.
 * An answer that a newer one has overtaken is no news.
 */
class OrderNewsStream extends EventStream<OrderNews> {
  #asked = 0
  readonly #told = new Map<string, number>()

  async follow(orderId: string, ask: () => Promise<OrderDetailResp>): Promise<OrderDetailResp> {
    const number = ++this.#asked
    const detail = await ask()
    if (number > (this.#told.get(orderId) ?? 0)) {
      this.#told.set(orderId, number)
      this.emit({ orderId, detail })
    }
    return detail
  }
}

export const orderNews = new OrderNewsStream()
