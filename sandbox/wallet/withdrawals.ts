/*
 * Keeps withdrawals from the request until they are paid or refused, and moves the money in Income
 * to match. A request checks the limits, stores a PENDING record and takes the amount from the
 * balance. From there a timer advances it step by step to PAID, unless someone pays or rejects it
 * first. Whether a record is open, paid or refused follows from its status through phases, on
 * which the index, the limits and the API all rely.
 */
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { ImService } from '../im/im_service'
import { Income, yuanText } from './income'
import { accountTypes, type WithdrawAccount, WithdrawAccounts } from './withdraw_accounts'

export const MIN_YUAN = 10
/**
 * In fen, so 5000 yuan a month, whereas MIN_YUAN is in yuan.
 */
const MONTHLY_FEN = 500_000
/** How long a withdrawal stays at each step when nobody decides about it. */
const STEP_MS = 20_000
/**
 * The order matters: goOn uses the number of elapsed steps as the index. REJECTED is absent
 * because time alone never leads there.
 */
const steps = ['PENDING', 'APPROVED', 'PAYING', 'PAID'] as const

/** What each status means for the money. */
const phases = {
  PENDING: 'open',
  APPROVED: 'open',
  PAYING: 'open',
  PAID: 'paid',
  REJECTED: 'refused',
} as const

export interface Withdrawal {
  readonly id: string
  readonly userId: string
  /**
   * Copied when requested, so the record doesn't depend on the account still being there later.
   */
  readonly account: Pick<WithdrawAccount, 'type' | 'realName' | 'accountNo'>
  readonly fen: number
  readonly status: keyof typeof phases
  readonly remark: string
  readonly createdAt: number
}

export const isRefused = ({ status }: Withdrawal): boolean => phases[status] === 'refused'

/** Income on its way out. It leaves the balance with the request, and comes back if that is refused. */
export class Withdrawals {
  readonly #sandbox: Sandbox
  readonly #income: Income
  readonly #withdrawals: Table<Withdrawal>
  readonly #withdrawalsOf
  readonly #open

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#income = sandbox.service(Income)
    this.#withdrawals = sandbox.world.table('withdrawals')
    this.#withdrawalsOf = this.#withdrawals.index(({ userId }) => userId)
    // An empty list of keys leaves a withdrawal out, so it drops from the open ones once its
    // status is PAID or REJECTED.
    this.#open = this.#withdrawals.index(({ status }) => (phases[status] === 'open' ? 'yes' : []))
    sandbox.every(1_000, () => this.goOn())
  }

  /** The oldest first. */
  of(userId: string): readonly Withdrawal[] {
    return this.#withdrawalsOf(userId)
  }

  /** Those that nobody has paid or refused yet. */
  open(): readonly Withdrawal[] {
    return this.#open('yes')
  }

  openFen(userId: string): number {
    return fenOf(this.open().filter((withdrawal) => withdrawal.userId === userId))
  }

  /**
   * Ten characters of the local time are the date, seven the month. Refused withdrawals don't
   * count, so a user may try again on the same day.
   */
  hasWithdrawnToday(userId: string): boolean {
    return this.#since(userId, 10).length > 0
  }

  remainingFen(userId: string): number {
    // With 1200 yuan withdrawn this month, 500000 − 120000 leaves 380000 fen.
    return Math.max(0, MONTHLY_FEN - fenOf(this.#since(userId, 7)))
  }

  request(userId: string, yuan: number, accountId: string): Withdrawal {
    const fen = yuan * 100
    const { type, realName, accountNo, status } = this.#sandbox
      .service(WithdrawAccounts)
      .find(userId, accountId)
    // All checks come before the first change, so a request that fails one leaves neither a record
    // nor a changed balance.
    if (status !== 'ACTIVE') throw new ApiError(409, '当前账户暂不可用于提现')
    if (this.hasWithdrawnToday(userId)) throw new ApiError(409, '每天仅限提现一次')
    // Turns down NaN and fractions as well as small amounts: 10 passes, 9 and 10.5 don't.
    if (!Number.isSafeInteger(yuan) || yuan < MIN_YUAN) {
      throw new ApiError(400, `提现金额不能低于${MIN_YUAN}元`)
    }
    if (fen > this.#income.balance(userId)) throw new ApiError(409, '提现金额不能超过可提现金额')
    if (fen > this.remainingFen(userId)) throw new ApiError(409, '本月提现额度不足')
    const id = `T${this.#withdrawals.nextNumber()}`
    const account = { type, realName, accountNo }
    const createdAt = this.#sandbox.now()
    this.#withdrawals.set(id, { id, userId, account, fen, status: 'PENDING', remark: '', createdAt })
    this.#income.withdraw(userId, fen, { scene: 'WITHDRAW', title: `提现到${accountTypes[type]}`, bizId: id })
    return this.#withdrawals.get(id)!
  }

  pay(id: string): void {
    // The balance stays as it is, since the amount already left it with the request.
    const { userId, fen, account } = this.#openOne(id)
    this.#withdrawals.update(id, { status: 'PAID' })
    this.#tell(userId, `你提现的¥${yuanText(fen)}已打款到${accountTypes[account.type]}。`)
  }

  reject(id: string, remark: string): void {
    // Looking it up among the open ones first keeps the money from being given back twice, or
    // after it was paid.
    const { userId, fen } = this.#openOne(id)
    this.#withdrawals.update(id, { status: 'REJECTED', remark })
    this.#income.giveBack(userId, fen, { scene: 'WITHDRAW', title: '提现退回', bizId: id })
    this.#tell(userId, `你提现的¥${yuanText(fen)}未能打款，已退回可提现收入。原因：${remark}`)
  }

  #tell(userId: string, content: string): void {
    const button = { text: '查看提现记录', path: '/wallet/withdraw/records' }
    this.#sandbox.service(ImService).sendNotice(userId, { content, button })
  }

  #openOne(id: string): Withdrawal {
    // An unknown id gets the same 409 as one that is already settled.
    const found = this.open().find((withdrawal) => withdrawal.id === id)
    if (!found) throw new ApiError(409, '该提现已处理')
    return found
  }

  /** Takes the next step with each that nobody has seen to. */
  goOn(): void {
    const now = this.#sandbox.now()
    for (const { id, createdAt, status } of this.open()) {
      // After 45 seconds, floor(45 / 20) is 2, so PAYING; from 60 seconds on the index stays at
      // the last step, PAID. A negative age finds no step and keeps the status.
      const step = steps[Math.min(steps.length - 1, Math.floor((now - createdAt) / STEP_MS))] ?? status
      // Goes through pay rather than a plain update, so that the user is told here too.
      if (step === 'PAID') this.pay(id)
      else if (step !== status) this.#withdrawals.update(id, { status: step })
    }
  }

  /** Those of today or of this month that weren't refused: as many characters of the date are the same. */
  #since(userId: string, characters: 7 | 10): readonly Withdrawal[] {
    const period = localTime(this.#sandbox.now()).slice(0, characters)
    return this.of(userId).filter(
      (withdrawal) => !isRefused(withdrawal) && localTime(withdrawal.createdAt).startsWith(period),
    )
  }
}

const fenOf = (withdrawals: readonly Withdrawal[]): number =>
  withdrawals.reduce((sum, { fen }) => sum + fen, 0)
