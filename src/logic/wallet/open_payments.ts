import { int, jsonRecord, text } from '../../lib_base/util/json_record'
import { readEncodedMap } from '../../lib_base/util/record_reader'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'

/** An attempt to pay for an order that may be paid by now. The next attempt at the same goes on with the order. */
export class OpenPayment extends jsonRecord({
  /** The attempt's own. */
  id: text(),
  orderId: text(),
  clientRequestId: text(),
  productId: text(),
  routeId: text(),
  /** What the user saw before they paid. */
  balance: int(),
  /** What it buys. */
  diamonds: int(),
  /** When they were last busy with it. */
  at: int(),
}) {}

/** What a user may have paid for, the newest last. It outlives the wallet, and an app that the phone ends meanwhile. */
export class OpenPayments {
  readonly #key: string

  constructor(
    userId: string,
    private readonly preferences: Preferences = browserPreferences,
  ) {
    this.#key = `veltrano_open_payments_v1:${userId}`
  }

  /** The last attempt at each order. */
  get lastOfEach(): readonly OpenPayment[] {
    return [...new Map(this.#all.map((open) => [open.orderId, open])).values()]
  }

  has = ({ id }: OpenPayment): boolean => this.#all.some((open) => open.id === id)

  add(payment: OpenPayment): void {
    const { orderId, clientRequestId } = payment
    // An order that was made anew for the same request takes the earlier one's place.
    const isOver = (open: OpenPayment) => open.clientRequestId === clientRequestId && open.orderId !== orderId
    this.#store([...this.#all.filter((open) => !isOver(open)), payment])
  }

  change({ id }: OpenPayment, changes: Partial<OpenPayment>): void {
    this.#store(this.#all.map((open) => (open.id === id ? open.copyWith(changes) : open)))
  }

  drop({ id }: OpenPayment): void {
    this.#store(this.#all.filter((open) => open.id !== id))
  }

  /** Nobody goes on with this order. */
  forget({ orderId }: OpenPayment): void {
    this.#store(this.#all.filter((open) => open.orderId !== orderId))
  }

  get #all(): readonly OpenPayment[] {
    const stored = readEncodedMap(this.preferences.get(this.#key)) ?? {}
    return Object.values(stored).map((payment) => OpenPayment.fromJson(payment))
  }

  #store(payments: readonly OpenPayment[]): void {
    if (payments.length === 0) this.preferences.remove(this.#key)
    else
      this.preferences.set(
        this.#key,
        JSON.stringify(Object.fromEntries(payments.map((open) => [open.id, open]))),
      )
  }
}
