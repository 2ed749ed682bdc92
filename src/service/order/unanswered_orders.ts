import { TimeoutError } from '../../lib_base/controller/time_limit'
import type { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure, LostAnswer } from '../../lib_base/net/api_result'
import type { PaidRequestOptions, PaidRequests } from '../../lib_base/net/paid_requests'
import { briefly } from '../../lib_base/net/send_or_find'
import { readEncodedMap, readReal } from '../../lib_base/util/record_reader'
import { isOver, type OrderListItemResp, type OrderListResp } from '../../model/order/order_list_models'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import { serverTime } from '../system/server_time'
import { AppOrderCenterApiService } from './order_center_api_service'

/** By then buyers have seen for themselves whether their order is there. */
const REMEMBERED_MS = 10 * 60_000

export interface UnansweredOrdersOptions {
  readonly api: ApiClient
  readonly payments: PaidRequests
  readonly clock?: Pick<Clock, 'now'>
  readonly preferences?: Preferences
}

export interface UnansweredOrderOptions<T> extends PaidRequestOptions<T> {
  /** For orders that differ in more than the list of them tells. */
  readonly paidAs?: readonly unknown[]
  /** Whether the buyer is still where they asked for it. */
  readonly isWanted?: () => boolean
}

/**
 * Leads buyers to an order whose answer never came, if it is there, in place of letting them pay for two: at once, and
 * for ten minutes before they order anything else, also when the app was started anew meanwhile. What goes out again,
 * and under which id, is the business of `PaidRequests`.
 *
 *   readonly #unanswered = new UnansweredOrders('direct', ({ serviceItemId, quantity }) => [serviceItemId, quantity], { api, payments })
 *   const id = await this.#unanswered.send(userId, ['i1', 2], (id) => service.create(wish, id), (order) => order.id)
 */
export class UnansweredOrders {
  readonly #orders: AppOrderCenterApiService

  constructor(
    private readonly kind: 'direct' | 'invite',
    /** All that makes one order different from another, as the list of them tells it. */
    private readonly whatOf: (order: OrderListItemResp) => readonly unknown[],
    private readonly options: UnansweredOrdersOptions,
  ) {
    this.#orders = new AppOrderCenterApiService(options.api)
  }

  /**
   * `answerFor` makes of an order that is there what its answer would have been. When it `isEarlier`, the buyer must
   * learn that it isn't the one that they have just asked for.
   */
  async send<T>(
    buyerId: string,
    what: readonly unknown[],
    send: (clientRequestId: string) => Promise<T>,
    answerFor: (order: OrderListItemResp, isEarlier: boolean) => T | Promise<T>,
    { paidAs = what, isWanted, ...payment }: UnansweredOrderOptions<T> = {},
  ): Promise<T> {
    const { payments } = this.options
    const isRepeat = () => payments.isRepeat(buyerId, paidAs)
    const look = () => this.#find(buyerId, !isRepeat())
    const earlier = await payments.lookFirst(buyerId, paidAs, look).catch((error) => {
      // A back end that refuses its list keeps nobody from ordering.
      const isRefused = error instanceof ApiFailure && !(error instanceof LostAnswer)
      if (isRefused || isRepeat()) return undefined
      // Under a new id it would be paid on top of the one that may be there.
      throw error
    })
    if (earlier) return answerFor(earlier, true)
    // On a slow line the look takes long. By now somebody else may be signed in, and would pay.
    if (isWanted?.() === false) throw new TimeoutError()
    this.#remember(buyerId, what)
    try {
      const answer = await payments.send(buyerId, paidAs, send, payment)
      this.#forget(buyerId, what)
      return answer
    } catch (error) {
      if (error instanceof LostAnswer) {
        const arrived = await this.#find(buyerId).catch(() => undefined)
        if (arrived) return answerFor(arrived, JSON.stringify(this.whatOf(arrived)) !== JSON.stringify(what))
      } else this.#forget(buyerId, what)
      throw error
    }
  }

  /**
   * Where nothing can be ordered without the answer, it `mustKnow`, however long the line takes. Back on the line a new
   * look is sooner there than one that was lost.
   */
  async #find(buyerId: string, mustKnow = false): Promise<OrderListItemResp | undefined> {
    const sent = this.#sentBy(buyerId)
    if (sent.size === 0) return undefined
    const newest = { primaryTab: 'mine', statusFilter: 'all', page: 1, pageSize: 20 } as const
    const look = async (earlier: readonly Promise<OrderListResp>[] = []): Promise<OrderListResp> => {
      const looks = [...earlier, this.#orders.fetchList(newest)]
      return briefly(Promise.race(looks)).catch((error) => {
        if (mustKnow && error instanceof TimeoutError) return look(looks)
        throw error
      })
    }
    const { items } = await look()
    const order = items.find((each) => {
      const sentAt = sent.get(JSON.stringify(this.whatOf(each))) ?? Number.POSITIVE_INFINITY
      // The list tells its times in whole seconds.
      return !isOver(each.orderStatus) && (serverTime(each.createTime) ?? 0) > sentAt - 1000
    })
    if (order) {
      this.#forget(buyerId, this.whatOf(order))
      this.options.payments.forget(buyerId)
    }
    return order
  }

  // What this phone remembers: when it sent what, in the server's time

  #sentBy(buyerId: string): ReadonlyMap<string, number> {
    const stored = readEncodedMap(this.#preferences.get(this.#keyOf(buyerId))) ?? {}
    const sent = Object.entries(stored).map(([what, at]) => [what, readReal(at)] as const)
    return new Map(sent.filter(([, at]) => this.#now - at < REMEMBERED_MS))
  }

  #remember(buyerId: string, what: readonly unknown[]): void {
    // The first time counts: that order may be there as well as the last one.
    this.#store(buyerId, new Map([[JSON.stringify(what), this.#now], ...this.#sentBy(buyerId)]))
  }

  #forget(buyerId: string, what: readonly unknown[]): void {
    const sent = new Map(this.#sentBy(buyerId))
    sent.delete(JSON.stringify(what))
    this.#store(buyerId, sent)
  }

  #store(buyerId: string, sent: ReadonlyMap<string, number>): void {
    if (sent.size === 0) this.#preferences.remove(this.#keyOf(buyerId))
    else this.#preferences.set(this.#keyOf(buyerId), JSON.stringify(Object.fromEntries(sent)))
  }

  #keyOf = (buyerId: string) => `veltrano_unanswered_${this.kind}_orders_v1:${buyerId}`

  get #preferences(): Preferences {
    return this.options.preferences ?? browserPreferences
  }

  get #now(): number {
    return this.options.api.serverNowUtc ?? (this.options.clock ?? systemClock).now()
  }
}
