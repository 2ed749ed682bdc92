import type { EventStream } from '../../src/lib_base/util/event_stream'
import { Residents } from '../accounts/residents'
import { Presence } from '../companions/presence'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { answerMessages } from './answering'
import { bidForWishes } from './bidding'
import { declineCalls } from './declining'
import { returnFollows } from './following'
import { greetGuests } from './greeting'
import { Neighbour } from './neighbour'
import { serveOrders } from './serving'

interface Errand {
  readonly userId: string
  readonly at: number
  readonly run: (me: Neighbour) => void
}

/** Each starts from what has happened, and looks once at the beginning for what was left undone. */
const habits = [serveOrders, bidForWishes, answerMessages, returnFollows, greetGuests, declineCalls]

/**
 * Lets those live whom nobody plays. Nothing of it is kept: what somebody is going to do follows from the world, and
 * can be done once only.
 */
export class TownLife {
  readonly #errands = new Map<string, Errand>()
  readonly #residents: Residents
  readonly #presence: Presence
  readonly #openedAt: number
  #timer: NodeJS.Timeout | undefined

  constructor(readonly sandbox: Sandbox) {
    this.#residents = sandbox.service(Residents)
    this.#presence = sandbox.service(Presence)
    this.#openedAt = sandbox.now()
    sandbox.onClose(() => clearTimeout(this.#timer))
    for (const begin of habits) begin(this)
  }

  /** Learns of something once it has really happened. */
  hear<T>(events: EventStream<T>, expect: (event: T) => void): void {
    events.listen((event) => this.sandbox.world.afterCommit(() => expect(event)))
  }

  /** Whether somebody lives by habit. Neighbours set nothing off among themselves. */
  isNeighbour(userId: string): boolean {
    return this.#residents.isByHabit(userId)
  }

  /** Those who notice that something has happened. */
  neighboursHere(): readonly string[] {
    return this.#residents.byHabit().filter(this.isHere)
  }

  isHere = (userId: string): boolean =>
    this.isNeighbour(userId) && this.#presence.of(userId).state !== 'offline'

  /**
   * What somebody is going to do some seconds after something has happened. While the sandbox was closed no time went
   * by for them. It takes the place of an earlier plan of that name.
   */
  plan(
    name: string,
    userId: string,
    happenedAt: number,
    seconds: number,
    run: (me: Neighbour) => void,
  ): void {
    if (!this.isHere(userId)) return
    const at = Math.max(happenedAt, this.#openedAt) + seconds * 1000
    this.#errands.set(name, { userId, at, run })
    this.#wait()
  }

  forget(name: string): void {
    this.#errands.delete(name)
  }

  /** Does what is due. */
  live(): void {
    const due = [...this.#errands].filter(([, { at }]) => at <= this.sandbox.now())
    for (const [name, errand] of due.sort(([, a], [, b]) => a.at - b.at)) {
      this.#errands.delete(name)
      // Somebody may play them by now.
      if (this.isHere(errand.userId)) this.#run(errand)
    }
    this.#wait()
  }

  #run({ userId, run }: Errand): void {
    try {
      this.sandbox.world.transaction(() => run(new Neighbour(this.sandbox, userId)))
    } catch (error) {
      // What they may not do, they leave, like anybody else.
      if (!(error instanceof ApiError)) this.sandbox.print((error as Error).stack ?? String(error))
    }
  }

  #wait(): void {
    clearTimeout(this.#timer)
    if (this.#errands.size === 0) return
    const next = Math.min(...[...this.#errands.values()].map(({ at }) => at))
    this.#timer = setTimeout(() => this.live(), Math.max(0, next - this.sandbox.now())).unref()
  }
}
