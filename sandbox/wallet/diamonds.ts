import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'

/** What those who live here from the start have to spend. */
const savings = 8888

/** What everybody has to spend in the app. */
export class Diamonds {
  readonly #slice: Slice<{ readonly balances: Record<string, number> }>

  constructor(sandbox: Sandbox) {
    const accounts = sandbox.service(Accounts)
    this.#slice = sandbox.world.slice('diamonds', () => ({
      balances: Object.fromEntries(accounts.all().map(({ userId }) => [userId, savings])),
    }))
    accounts.describe((userId) => ({ diamonds: this.balance(userId) }))
  }

  balance(userId: string): number {
    return this.#slice.data.balances[userId] ?? 0
  }

  add(userId: string, amount: number): void {
    this.#slice.data.balances[userId] = this.balance(userId) + amount
    this.#slice.save()
  }

  /** Takes all of it or, when there isn't enough, nothing. */
  spend(userId: string, amount: number): void {
    if (this.balance(userId) < amount) throw new ApiError(402, '钻石余额不足，请先充值')
    this.add(userId, -amount)
  }
}
