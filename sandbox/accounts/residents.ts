import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { Accounts } from './accounts'
import { isResident, residentIds } from './people'

/** Those who live here from the start. Until somebody signs in as them they live by habit, and keep up the life of the place. */
export class Residents {
  readonly #accounts: Accounts
  readonly #im: ImService

  constructor(sandbox: Sandbox) {
    this.#accounts = sandbox.service(Accounts)
    this.#im = sandbox.service(ImService)
  }

  /** Whoever has played them once has them alone from then on. */
  isByHabit(userId: string): boolean {
    const isPlayed = this.#accounts.isSignedIn(userId) || this.#im.lastSeen(userId) !== undefined
    return !isPlayed && isResident(this.#accounts.find(userId)?.mobile)
  }

  byHabit(): readonly string[] {
    return residentIds(this.#accounts).filter((userId) => this.isByHabit(userId))
  }
}
