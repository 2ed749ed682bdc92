import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

export interface Follow {
  readonly followerId: string
  readonly followedId: string
  /** Epoch milliseconds. */
  readonly since: number
}

/** Who follows whom. */
export class Follows {
  readonly #follows: Table<Follow>
  readonly #by
  readonly #to
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#follows = sandbox.world.table('follows')
    this.#by = this.#follows.index(({ followerId }) => followerId)
    this.#to = this.#follows.index(({ followedId }) => followedId)
    if (this.#follows.isNew) this.#settle(sandbox.service(Accounts))
  }

  has(followerId: string, followedId: string): boolean {
    return this.#follows.has(keyOf(followerId, followedId))
  }

  /** Whom the user follows, the latest last. */
  by(userId: string): readonly Follow[] {
    return this.#by(userId)
  }

  /** Who follows the user, the latest last. */
  to(userId: string): readonly Follow[] {
    return this.#to(userId)
  }

  start(followerId: string, followedId: string): void {
    if (this.has(followerId, followedId)) return
    this.#follows.set(keyOf(followerId, followedId), { followerId, followedId, since: this.#now() })
  }

  end(followerId: string, followedId: string): void {
    this.#follows.delete(keyOf(followerId, followedId))
  }

  /** Some of the residents know each other. */
  #settle(accounts: Accounts): void {
    const dice = new Dice(17)
    const ids = residentIds(accounts)
    for (const id of ids) {
      const others = dice.shuffle(ids.filter((other) => other !== id))
      for (const other of others.slice(0, dice.roll(1, 12))) this.start(id, other)
    }
  }
}

const keyOf = (followerId: string, followedId: string) => `${followerId}>${followedId}`
