import { Accounts } from '../accounts/accounts'
import { Companions } from '../companions/companions'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import type { Order, Terms } from './order'
import { Orders } from './orders'
import { type Price, priceOf, type Wish } from './pricing'

/** Where buyers ask for a price and order at it. */
export class Checkout {
  readonly #sandbox: Sandbox
  readonly #orders: Orders
  /** What each buyer was told last that something costs. */
  readonly #quotes = new Map<string, number>()

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#orders = sandbox.service(Orders)
  }

  quote(buyerId: string, wish: Wish): Price {
    const price = this.#price(buyerId, wish)
    this.#quotes.set(keyOf(buyerId, wish, price.terms), price.terms.payable)
    return price
  }

  /** Orders and pays, once however often it is asked for. */
  place(buyerId: string, wish: Wish, clientRequestId: string): Order {
    const earlier = this.#orders
      .of(buyerId, 'buyer')
      .find((order) => order.clientRequestId === clientRequestId)
    if (earlier && clientRequestId !== '') return earlier

    const { terms } = this.#price(buyerId, wish)
    refuseUnfit(this.#sandbox, buyerId, terms)
    // Nobody pays another price than the one on the button.
    const quoted = this.#quotes.get(keyOf(buyerId, wish, terms))
    if (quoted !== undefined && quoted !== terms.payable)
      throw new ApiError(409, '价格有变动，请返回后重新下单')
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
