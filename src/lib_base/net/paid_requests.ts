import { type Clock, systemClock } from '../../platform/clock/clock'
import { SingleFlight } from '../util/single_flight'
import { LostAnswer } from './api_result'

/** Who orders the same thing later than that wants it once more. */
const REPEAT_MS = 10 * 60_000

/**
 * Whatever costs money goes through one of these, so that nobody pays twice: the same order again, while the first is
 * still on its way, is the first; soon after a try without an answer it has the same id, and the back end knows it. In
 * every other case it has a new one.
 *
 *   const payments = new PaidRequests((what) => ClientRequestIdUtil.build(what, 'order'))
 *   await payments.send([skillId, quantity], (clientRequestId) => service.create({ ..., clientRequestId }))
 *
 * `what` names all that makes one order different from another.
 */
export class PaidRequests {
  /** The last try, when its answer was lost. */
  #lost?: { readonly key: string; readonly id: string; readonly at: number }
  readonly #onTheWay = new SingleFlight<unknown, string>()

  constructor(
    /** For an order that is a new one; no two are alike. */
    private readonly newId: (what: readonly unknown[]) => string,
    private readonly clock: Pick<Clock, 'now'> = systemClock,
  ) {}

  send<T>(what: readonly unknown[], send: (clientRequestId: string) => Promise<T>): Promise<T> {
    const key = JSON.stringify(what)
    const order = async () => {
      const lost = this.#lost
      const isRepeat = lost?.key === key && this.clock.now() - lost.at < REPEAT_MS
      const id = isRepeat ? lost.id : this.newId(what)
      this.#lost = undefined
      try {
        return await send(id)
      } catch (error) {
        if (error instanceof LostAnswer) this.#lost = { key, id, at: this.clock.now() }
        throw error
      }
    }
    return this.#onTheWay.run(order, key) as Promise<T>
  }
}
