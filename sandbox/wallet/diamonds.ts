import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Ledger, type Purpose, sumOf } from './ledger'

/** The price of one, and what it is worth when it is spent on somebody. */
export const fenPerDiamond = 10

/** What those who live here from the start have to spend. */
const savings = 8888

const gift: Purpose = { scene: 'GRANT', title: '平台赠送', bizId: '' }

/** What everybody has to spend in the app: entries say whether diamonds came, were spent, or are only set aside. */
export class Diamonds extends Ledger<'ADD' | 'SPEND' | 'REFUND' | 'FREEZE' | 'UNFREEZE'> {
  constructor(sandbox: Sandbox) {
    super('diamond_entries', sandbox)
    const accounts = sandbox.service(Accounts)
    if (this.isNew) for (const { userId } of accounts.all()) this.add(userId, savings)
    accounts.describe((userId) => ({ diamonds: this.balance(userId) }))
  }

  add(userId: string, amount: number, purpose = gift): void {
    this.write(userId, 'ADD', amount, purpose)
  }

  /** Takes all of it or, when there isn't enough, nothing. */
  spend(userId: string, amount: number, purpose: Purpose): void {
    this.#take(userId, 'SPEND', amount, purpose)
  }

  /** Gives back what was spent, or some of it. */
  refund(userId: string, amount: number, purpose: Purpose): void {
    this.write(userId, 'REFUND', amount, purpose)
  }

  /** Sets diamonds aside for what may be bought later. They can't be spent until then. */
  freeze(userId: string, amount: number, purpose: Purpose): void {
    this.#take(userId, 'FREEZE', amount, purpose)
  }

  /** Gives back all that is still frozen for this purpose: to keep, or to be spent at once. */
  unfreeze(userId: string, purpose: Purpose): void {
    this.write(userId, 'UNFREEZE', this.frozenFor(purpose.bizId), purpose)
  }

  frozenFor(bizId: string): number {
    const entries = this.entriesFor(bizId).filter(({ type }) => type === 'FREEZE' || type === 'UNFREEZE')
    return 0 - sumOf(entries)
  }

  #take(userId: string, type: 'SPEND' | 'FREEZE', amount: number, purpose: Purpose): void {
    if (amount < 0) throw new Error(`${amount} can’t be taken for ${purpose.scene} ${purpose.bizId}`)
    if (this.balance(userId) < amount) throw new ApiError(402, '钻石余额不足，请先充值')
    this.write(userId, type, -amount, purpose)
  }
}
