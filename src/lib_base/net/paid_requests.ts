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

  /** `hasEnded` tells of an order that nothing more will be done for: who repeats that one wants another. */
  send<T>(
    what: readonly unknown[],
    send: (clientRequestId: string) => Promise<T>,
    hasEnded: (answer: T) => boolean = () => false,
  ): Promise<T> {
    const key = JSON.stringify(what)
    const order = async (): Promise<T> => {
      const lost = this.#lost
      const isRepeat = lost?.key === key && this.clock.now() - lost.at < REPEAT_MS
      const answer = await this.#try(send, key, isRepeat ? lost.id : this.newId(what))
      return isRepeat && hasEnded(answer) ? order() : answer
    }
    return this.#onTheWay.run(order, key) as Promise<T>
  }

  async #try<T>(send: (clientRequestId: string) => Promise<T>, key: string, id: string): Promise<T> {
    this.#lost = undefined
    try {
      return await send(id)
    } catch (error) {
      if (error instanceof LostAnswer) this.#lost = { key, id, at: this.clock.now() }
      throw error
    }
  }
}
