import type { Sandbox } from '../core/sandbox'
import { fenPerDiamond } from './diamonds'
import { Ledger, type Purpose } from './ledger'

/** What the platform keeps of each diamond that somebody spends on somebody else. */
export const commissionRate = 0.3

/** What others spent on somebody, in fen, without the platform's share; and what of it was withdrawn, or came back. */
export class Income extends Ledger<'EARN' | 'WITHDRAW' | 'RETURN'> {
  constructor(sandbox: Sandbox) {
    super('income_entries', sandbox)
  }

  /** For diamonds that were spent on the user. Gives the fen. */
  earn(userId: string, diamonds: number, purpose: Purpose): number {
    const fen = incomeOf(diamonds)
    this.write(userId, 'EARN', fen, purpose)
    return fen
  }

  /** Leaves the balance at once, before anything is paid out. */
  withdraw(userId: string, fen: number, purpose: Purpose): void {
    this.write(userId, 'WITHDRAW', -fen, purpose)
  }

  giveBack(userId: string, fen: number, purpose: Purpose): void {
    this.write(userId, 'RETURN', fen, purpose)
  }
}

const incomeOf = (diamonds: number): number => Math.round(diamonds * fenPerDiamond * (1 - commissionRate))

/** Fen as people read them: "12.50". */
export const yuanText = (fen: number): string => (fen / 100).toFixed(2)
