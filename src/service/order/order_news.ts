import { EventStream } from '../../lib_base/util/event_stream'
import type { OrderDetailResp } from '../../model/order/order_detail_models'

export interface OrderNews {
  readonly orderId: string
  readonly detail: OrderDetailResp
}

/**
 * Each order that the back end tells of, whoever in the app asked: what is done on one page shows on those below it.
 */
class OrderNewsStream extends EventStream<OrderNews> {
  #asked = 0
  /** For each order, the number up to which reads may be older than its newest answer. */
  readonly #told = new Map<string, number>()

  /** What was read while somebody changed the order may be from before that, so it is read again. */
  async read(orderId: string, ask: () => Promise<OrderDetailResp>): Promise<OrderDetailResp> {
    const number = ++this.#asked
    const detail = await ask()
    if (number <= (this.#told.get(orderId) ?? 0)) return this.read(orderId, ask)
    return this.#tell(orderId, detail, number)
  }

  async change(orderId: string, ask: () => Promise<OrderDetailResp>): Promise<OrderDetailResp> {
    return this.#tell(orderId, await ask(), this.#asked)
  }

  #tell(orderId: string, detail: OrderDetailResp, number: number): OrderDetailResp {
    this.#told.set(orderId, number)
    this.emit({ orderId, detail })
    return detail
  }
}

export const orderNews = new OrderNewsStream()
