/*
 * Sets up a messaging service, a line that can be made bad and one phone's kit, all on a single
 * fake clock. The kit reaches the service only through the line, so a test can disturb the
 * connection without touching either end. A test creates a person, signs in for the token, and
 * closes at the end.
 */
import { Accounts } from '../../sandbox/accounts/accounts'
import { Dice } from '../../sandbox/core/dice'
import { FakeClock } from '../../src/lib_base/testing/fake_clock'
import type { RongcloudKit } from '../../src/platform/im/rongcloud/rongcloud_kit'
import { BadLine } from './bad_line'
import { fakeRongcloud } from './fake_rongcloud'
import { NearBackEnd } from './near_back_end'
import { RongcloudService } from './rongcloud_service'

/** RongCloud's service in this process, a phone's line to it and the kit on that phone. */
export class NearRongcloud {
  /**
   * Fields are set from top to bottom and those below use this one, so their order matters.
   */
  readonly clock = new FakeClock()
  readonly #backEnd = new NearBackEnd(this.clock)
  readonly sandbox = this.#backEnd.sandbox
  readonly service = new RongcloudService(this.sandbox, this.clock)
  readonly line = new BadLine(
    { http: this.#backEnd.http, openSocket: this.service.openSocket },
    Dice.for('line', '1'),
    this.clock,
  )
  readonly kit: RongcloudKit

  constructor() {
    const texts = new Map<string, string>()
    const storage = {
      getItem: (key: string) => texts.get(key) ?? null,
      setItem: (key: string, text: string) => void texts.set(key, text),
    }
    const openSocket = () => this.line.openSocket('')
    this.kit = fakeRongcloud({ storage, deviceId: 'phone', openSocket, clock: this.clock })
  }

  person(nickname: string): string {
    return this.sandbox.service(Accounts).create({ nickname }).userId
  }

  /** The token for messaging. */
  signIn(userId: string): string {
    const accounts = this.sandbox.service(Accounts)
    // The user has to exist already. The device has the same name as the kit's.
    const session = accounts.signIn(accounts.find(userId)!, 'phone')
    return String(accounts.profile(userId, session).imToken)
  }

  /** What is on its way arrives before everything ends. */
  async close(): Promise<void> {
    // Opened first, so that nothing is held back while the clock runs. The second pass lets what
    // the closing sets off finish.
    this.line.set('open')
    await this.clock.pass(100)
    this.sandbox.close()
    await this.clock.pass(100)
  }
}
