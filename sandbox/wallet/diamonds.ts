import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

/** What those who live here from the start have to spend. */
const savings = 8888

/** What everybody has to spend in the app. */
export class Diamonds {
  readonly #balances: Table<number>

  constructor(sandbox: Sandbox) {
    const accounts = sandbox.service(Accounts)
    this.#balances = sandbox.world.table('diamonds')
    if (this.#balances.isNew) for (const { userId } of accounts.all()) this.#balances.set(userId, savings)
    accounts.describe((userId) => ({ diamonds: this.balance(userId) }))
  }

  balance(userId: string): number {
    return this.#balances.get(userId) ?? 0
  }

  add(userId: string, amount: number): void {
    this.#balances.set(userId, this.balance(userId) + amount)
  }

  /** Takes all of it or, when there isn't enough, nothing. */
  spend(userId: string, amount: number): void {
    if (this.balance(userId) < amount) throw new ApiError(402, '钻石余额不足，请先充值')
    this.add(userId, -amount)
  }
}
