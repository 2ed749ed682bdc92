import { type Clock, systemClock } from '../../platform/clock/clock'
import { SingleFlight } from '../util/single_flight'
import { LostAnswer } from './api_result'

/** How long after a lost answer the same order is a repetition. Later on the user wants it once more. */
export const REPEAT_MS = 10 * 60_000

export interface PaidRequestOptions<T> {
  /** For an order whose id was made together with its price; otherwise it gets one when it is sent. */
  readonly id?: string
  readonly coupon?: string
  /** The order in the answer is over: who repeated it wants another one, which then goes out. */
  readonly hasEnded?: (answer: T) => boolean
}

/**
 * Whatever costs money goes through one of these, so that nobody pays twice: the same order again, while the first is
 * still on its way, is the first; soon after a try without an answer it has the same id, and the back end knows it. In
 * every other case it has a new one.
 *
 *   const payments = new PaidRequests((what) => ClientRequestIdUtil.build(what, 'order'))
 *   await payments.send(userId, [skillId, quantity], (clientRequestId) => service.create({ ..., clientRequestId }))
 *
 * Two users of the same phone never share an order. `what` names all that makes one order different from another, but
 * for its coupon: an order that arrived has taken that along, so who then orders the same means the same order.
 */
export class PaidRequests {
  /** The last try of each order, when its answer was lost. */
  readonly #lost = new Map<string, { readonly id: string; readonly payer: string; readonly at: number }>()
  readonly #onTheWay = new SingleFlight<unknown, string>()
  readonly #looks = new SingleFlight<unknown, string>()
  /** The word that comes of the orders on their way, by their ids. */
  readonly #told = new Map<string, Told>()

  constructor(
    /** The id of a new order; no two are alike. */
    private readonly newId: (what: readonly unknown[], coupon?: string) => string,
    private readonly clock: Pick<Clock, 'now' | 'after'> = systemClock,
    /** Where `hear` is called: how long an order whose answer is lost waits for word of it. */
    private readonly hearMs = 0,
  ) {}

  send<T>(
    payer: string,
    what: readonly unknown[],
    send: (clientRequestId: string) => Promise<T>,
    options: PaidRequestOptions<T> = {},
  ): Promise<T> {
    const { coupon, hasEnded } = options
    const key = keyOf(payer, what)
    const order = async (id = ''): Promise<T> => {
      const lost = this.#lostTry(key)
      const answer = await this.#try(payer, key, send, lost?.id ?? (id || this.newId(what, coupon)))
      return lost && hasEnded?.(answer) ? order() : answer
    }
    return this.#onTheWay.run(() => order(options.id), key) as Promise<T>
  }

  /**
   * For what must be known before an order goes out. Who leaves meanwhile, and orders the same again, waits for the same
   * look, and pays once.
   */
  lookFirst<T>(payer: string, what: readonly unknown[], look: () => Promise<T>): Promise<T> {
    return this.#looks.run(look, keyOf(payer, what)) as Promise<T>
  }

  /** Whether this order is on its way, or is the last that they have lost: sent now, it is no other one. */
  isRepeat(payer: string, what: readonly unknown[]): boolean {
    const key = keyOf(payer, what)
    const last = [...this.#lost.values()].findLast((lost) => lost.payer === payer)
    return this.#onTheWay.isRunning(key) || (last !== undefined && last === this.#lostTry(key))
  }

  /** Whoever has seen what became of their lost tries wants another with whatever they order next. */
  forget(payer: string): void {
    for (const [key, lost] of this.#lost) if (lost.payer === payer) this.#lost.delete(key)
  }

  /**
   * Takes word that an order has arrived, which came by another way than its answer. If that gets lost, `answer` takes
   * its place. If it was lost before, this gives true, and whoever orders the same again gets another one.
   */
  hear(id: string, answer: unknown): boolean {
    this.#told.get(id)?.hear(answer)
    const [key] = [...this.#lost].find(([, lost]) => lost.id === id) ?? []
    return key !== undefined && this.#lost.delete(key)
  }

  /** What the same order would repeat now. */
  #lostTry(key: string) {
    const lost = this.#lost.get(key)
    return lost && this.clock.now() - lost.at < REPEAT_MS ? lost : undefined
  }

  async #try<T>(
    payer: string,
    key: string,
    send: (clientRequestId: string) => Promise<T>,
    id: string,
  ): Promise<T> {
    this.#lost.delete(key)
    const told = new Told()
    this.#told.set(id, told)
    try {
      return await send(id)
    } catch (error) {
      if (!(error instanceof LostAnswer)) throw error
      const answer = this.hearMs > 0 ? await this.#wordOf(told) : undefined
      if (answer !== undefined) return answer as T
      this.#lost.set(key, { id, payer, at: this.clock.now() })
      throw error
    } finally {
      this.#told.delete(id)
    }
  }

  async #wordOf(told: Told): Promise<unknown> {
    const stop = this.clock.after(this.hearMs, () => told.hear(undefined))
    const answer = await told.answer
    stop()
    return answer
  }
}

const keyOf = (payer: string, what: readonly unknown[]): string => JSON.stringify([payer, what])

/** The first word of an order that comes by another way than its answer. */
class Told {
  hear: (answer: unknown) => void = () => {}
  readonly answer = new Promise<unknown>((hear) => {
    this.hear = hear
  })
}
