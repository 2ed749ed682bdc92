import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import { Ties } from './ties'

/** Who follows whom. */
export class Follows extends Ties {
  constructor(sandbox: Sandbox) {
    super(sandbox, 'followers')
    if (this.isNew) this.#settle(residentIds(sandbox.service(Accounts)))
  }

  /** Some of the residents know each other. */
  #settle(ids: readonly string[]): void {
    const dice = new Dice(17)
    for (const id of ids) {
      const others = dice.shuffle(ids.filter((other) => other !== id))
      for (const other of others.slice(0, dice.roll(1, 12))) this.set(id, other)
    }
  }
}
