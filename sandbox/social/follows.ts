import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import { Ties } from './ties'

/** Who follows whom. */
export class Follows extends Ties {
  constructor(sandbox: Sandbox) {
    super(sandbox, 'followers')
    if (this.isNew) this.#settle(residentIds(sandbox.service(Accounts)), sandbox.now())
  }

  /** Some of the residents have known each other for up to two months. */
  #settle(ids: readonly string[], now: number): void {
    const dice = new Dice(17)
    const past = new Dice(18)
    for (const id of ids) {
      const others = dice.shuffle(ids.filter((other) => other !== id))
      for (const other of others.slice(0, dice.roll(1, 12)))
        this.set(id, other, now - past.roll(1, 60 * 24 * 60) * 60_000)
    }
  }
}
