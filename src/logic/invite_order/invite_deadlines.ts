import { serverTime } from '../../service/system/server_time'

interface TimedOrder {
  readonly summary: { readonly id: string; readonly expireAt: string }
  /** As they were when the back end answered. */
  readonly remainingSeconds: number
}

/** Until when orders can be answered and a companion chosen, in epoch milliseconds of the server's clock. */
export class InviteDeadlines {
  readonly #known = new Map<string, { readonly answer: string; readonly deadline: number }>()

  /** Asked when the order comes. The same answer again tells nothing new: its time has run on. */
  of({ summary: { id, expireAt }, remainingSeconds }: TimedOrder, now: number): number {
    const answer = `${remainingSeconds}:${expireAt}`
    const known = this.#known.get(id)
    if (known?.answer === answer) return known.deadline
    const counted = now + remainingSeconds * 1000
    const named = serverTime(expireAt) ?? 0
    // Counted from whole seconds, the moment differs from phone to phone; the one that the back end names
    // doesn't.
    const deadline = Math.abs(named - counted) < 2000 ? named : counted
    this.#known.set(id, { answer, deadline })
    return deadline
  }
}
