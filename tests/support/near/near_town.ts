import { Accounts } from '../../../sandbox/accounts/accounts'
import type { Clock } from '../../../src/platform/clock/clock'
import { RongcloudService, type RongcloudWays } from '../rongcloud/rongcloud_service'
import { NearBackEnd } from './near_back_end'

/** A back end in this process, whose messages go its own way or RongCloud's. */
export class NearTown extends NearBackEnd {
  readonly #accounts = this.sandbox.service(Accounts)

  constructor(
    clock: Clock,
    readonly messaging: 'sandbox' | 'rongcloud',
    ways?: Partial<RongcloudWays>,
  ) {
    super(clock)
    if (messaging === 'rongcloud') new RongcloudService(this.sandbox, clock, ways)
  }

  /** Gives the ID of somebody new. */
  person(nickname: string): string {
    return this.#accounts.create({ nickname }).userId
  }

  /** Whoever was signed in elsewhere isn't any more. */
  signIn(userId: string, deviceId: string) {
    const session = this.#accounts.signIn(this.#accounts.find(userId)!, deviceId)
    const { imToken } = this.#accounts.profile(userId, session) as { imToken: string }
    return { userId, token: session.token, imToken }
  }

  /** Nobody has signed in elsewhere since. */
  isSignedIn({ imToken }: ReturnType<NearTown['signIn']>): boolean {
    return this.#accounts.findByImToken(imToken) !== undefined
  }
}
