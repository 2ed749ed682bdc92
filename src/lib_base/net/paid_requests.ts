import { LostAnswer } from './api_result'
import { ClientRequestIdUtil } from './request_id'

/**
 * Whatever costs money goes through one of these, so that nobody pays twice: after a try without an answer, the same
 * order again has the same id, and the back end knows it. In every other case it has a new one.
 *
 *   readonly #payments = new PaidRequests('order')
 *   await this.#payments.send([skillId, quantity], (clientRequestId) => service.create({ ..., clientRequestId }))
 *
 * `what` names all that makes one order different from another.
 */
export class PaidRequests {
  /** The last try, when its answer was lost. */
  #lost?: { readonly key: string; readonly id: string }

  constructor(private readonly prefix: string) {}

  async send<T>(what: readonly unknown[], send: (clientRequestId: string) => Promise<T>): Promise<T> {
    const key = JSON.stringify(what)
    const id = this.#lost?.key === key ? this.#lost.id : ClientRequestIdUtil.build(what, this.prefix)
    this.#lost = undefined
    try {
      return await send(id)
    } catch (error) {
      if (error instanceof LostAnswer) this.#lost = { key, id }
      throw error
    }
  }
}
