import type { Dice } from '../../sandbox/core/dice'
import { Diamonds } from '../../sandbox/wallet/diamonds'
import { goodLine, type LineFaults } from '../support/bad_line'
import { companionsFor } from '../support/invite_wish'
import { NearTown } from '../support/near/near_town'
import { newNearWorld } from '../support/near/near_world'
import { act, actsOf, loadAgain } from './wish_acts'
import { disagreementsOf, wrongPurse } from './wish_beliefs'
import { WishPhone } from './wish_phone'

export interface WishPlan {
  readonly faults?: LineFaults
  /** Whose way messages go. */
  readonly messaging?: NearTown['messaging']
  /** How many diamonds each buyer begins with. */
  readonly purse?: number
  /** How wrong the phones' clocks are. */
  readonly skewsMs?: readonly number[]
}

/** Two buyers and two companions, on a clock of their own. */
export class WishEvening {
  readonly phones: readonly WishPhone[]
  /** What everybody does and reads, and when. */
  readonly story: string[] = []
  readonly #clock = newNearWorld()
  readonly #town: NearTown

  constructor(plan: WishPlan, dice: Dice) {
    const { faults = goodLine, messaging = 'sandbox', purse = 1_000, skewsMs = [] } = plan
    const town = new NearTown(this.#clock, messaging)
    const [cy, di] = companionsFor(town.sandbox, 'canyon')
    const people = { ann: town.person('ann'), bo: town.person('bo'), cy: cy!, di: di! }
    this.#town = town
    this.phones = Object.entries(people).map(([name, userId], at) => {
      const phone = new WishPhone(name, userId, town, dice, skewsMs[at])
      town.sandbox.service(Diamonds).add(userId, purse)
      phone.line.faults = faults
      phone.onRead = (text) => this.#tell(`${name} reads ${text}`)
      phone.signIn()
      return phone
    })
  }

  #tell(what: string): void {
    this.story.push(`${this.#clock.elapsed() / 1_000} s: ${what}`)
  }

  async does(phone: WishPhone, what: string, seconds: number): Promise<void> {
    this.#tell(`${phone.name} ${what}`)
    act(phone, what)
    await this.pass(seconds)
  }

  async pass(seconds: number): Promise<void> {
    for (let left = seconds; left >= 0; left--) {
      await this.#clock.pass(Math.min(1, left) * 1_000)
      for (const phone of this.phones) phone.look()
    }
  }

  /** Nothing runs meanwhile: what was to happen happens late, and what hung on a dead line is given up. */
  sleep(seconds: number): void {
    this.#tell(`all sleep for ${seconds} s`)
    for (const phone of this.phones) if (!phone.line.isOpen) phone.setNetwork(false)
    this.#clock.leap(seconds * 1_000)
  }

  /** What happened to people and mustn’t, and what their phones show now that isn’t so. */
  get wrong(): readonly string[] {
    return this.phones.flatMap((phone) => [...phone.wrong, ...disagreementsOf(phone)])
  }

  /** The lines are good, and nobody does anything but load again what has failed. Gives what is wrong then. */
  async end(): Promise<readonly string[]> {
    for (const phone of this.phones) {
      phone.line.faults = goodLine
      phone.setNetwork(true)
    }
    await this.pass(100)
    for (const phone of this.phones) if (loadAgain in actsOf(phone)) act(phone, loadAgain)
    await this.pass(1)
    const wrong = [...this.wrong]
    const balances = this.phones.map(({ balance }) => balance)
    for (const { window } of this.phones) window.push('/wallet/diamond')
    await this.pass(1)
    // A wish may run out in this very second, and its price comes back.
    wrong.push(...this.phones.filter(({ balance }, at) => balance === balances[at]).flatMap(wrongPurse))
    for (const { window } of this.phones) window.vanish()
    await this.#clock.pass(0)
    this.#town.sandbox.close()
    return wrong
  }
}
