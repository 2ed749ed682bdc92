import { Accounts } from '../accounts/accounts'
import { Companions } from '../companions/companions'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Blacklist } from '../im/blacklist'
import type { Order, Terms } from './order'
import { Orders } from './orders'
import { type Price, priceOf, type Wish } from './pricing'

/** Nobody means more at once. */
const MOST_UNITS = 99

/** So far a phone's clock may be behind, in milliseconds: then the time of its requests is before what it was told. */
const CLOCK_LAG = 1500

/** A price, and from when on a buyer was told it. */
interface ToldPrice {
  readonly payable: number
  /** Epoch milliseconds. */
  readonly since: number
}

/** Where buyers ask for a price and order at it. */
export class Checkout {
  readonly #sandbox: Sandbox
  readonly #orders: Orders
  /** For each buyer and wish, the oldest first. */
  readonly #told: Table<readonly ToldPrice[]>

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#orders = sandbox.service(Orders)
    this.#told = sandbox.world.table('told_prices')
  }

  /** A number of units that nobody can order becomes the nearest one that can be. */
  quote(buyerId: string, wish: Wish): Price {
    const quantity = Math.min(MOST_UNITS, Math.max(1, Math.trunc(wish.quantity) || 1))
    const price = this.#price(buyerId, { ...wish, quantity })
    const { payable } = price.terms
    const key = keyOf(buyerId, wish, price.terms)
    const told = this.#told.get(key) ?? []
    if (told.at(-1)?.payable !== payable)
      this.#told.set(key, [...told, { payable, since: this.#sandbox.now() }])
    return price
  }

  /** Orders and pays, once however often it is asked for. */
  place(buyerId: string, wish: Wish, clientRequestId: string): Order {
    const earlier = this.#orders
      .of(buyerId, 'buyer')
      .find((order) => order.clientRequestId === clientRequestId)
    if (earlier && clientRequestId !== '') return earlier

    const { quantity } = wish
    if (!Number.isInteger(quantity) || quantity < 1 || quantity > MOST_UNITS)
      throw new ApiError(400, `下单数量为1到${MOST_UNITS}`)
    const { terms } = this.#price(buyerId, wish)
    refuseUnfit(this.#sandbox, buyerId, terms)
    // Nobody pays another price than the one on the button: the last that was told before the button's id was made.
    const seenAt = timeIn(clientRequestId) + CLOCK_LAG
    const seen = this.#told.get(keyOf(buyerId, wish, terms))?.findLast(({ since }) => since <= seenAt)
    if (seen && seen.payable !== terms.payable) throw new ApiError(409, '价格有变动，请返回后重新下单')
    return this.#orders.open(buyerId, terms, clientRequestId)
  }

  #price(buyerId: string, wish: Wish): Price {
    return priceOf(this.#sandbox, buyerId, wish, (id) => this.#orders.isFirst(buyerId, id))
  }
}

/** Who may not order from whom, or not now. */
export function refuseUnfit(
  sandbox: Sandbox,
  buyerId: string,
  { companionId, companionSkillId }: Terms,
): void {
  const blacklist = sandbox.service(Blacklist)
  const companions = sandbox.service(Companions)
  const skill = companions.findPublishedSkill(companionSkillId)
  if (buyerId === companionId) throw new ApiError(400, '不能预约自己的服务')
  if (sandbox.service(Accounts).find(buyerId)?.banInfo?.banOrder) {
    throw new ApiError(403, '账号已被限制下单，如有疑问请联系客服')
  }
  if (blacklist.has(buyerId, companionId)) throw new ApiError(403, '你已拉黑对方，无法下单')
  if (blacklist.has(companionId, buyerId)) throw new ApiError(403, '对方暂时无法接受你的订单')
  if (!skill || !companions.canOrder(skill)) throw new ApiError(409, '陪玩师暂不接单，请稍后再试')
}

const keyOf = (buyerId: string, { couponId }: Wish, { serviceItemId, quantity }: Terms): string =>
  JSON.stringify([buyerId, serviceItemId, quantity, couponId])

/** In epoch milliseconds. The app ends its ids with the microseconds; any other id counts as made just now. */
const timeIn = (clientRequestId: string): number =>
  Number(/_(\d{16})$/.exec(clientRequestId)?.[1] ?? Number.POSITIVE_INFINITY) / 1000
