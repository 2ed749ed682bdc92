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

  /** False from the moment on when somebody first signs in as the resident. */
  isByHabit(userId: string): boolean {
    if (!isResident(this.#accounts.find(userId)?.mobile)) return false
    return !this.#accounts.isSignedIn(userId) && this.#im.lastSeen(userId) === undefined
  }

  byHabit(): readonly string[] {
    return residentIds(this.#accounts).filter((userId) => this.isByHabit(userId))
  }
}
