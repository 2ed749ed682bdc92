/*
 * Reads pages of withdrawals and gives each record its title, its account line and the month it is
 * listed under. A table ties every status to its words and to one of three phases, so a screen can
 * colour or group by phase without knowing the single statuses. Account types and labels come from
 * the withdrawal account models, so both places name an account alike. The page request has its
 * own writer, which fixes the page size.
 */
import { type DateTime, dateTimeText } from '../../lib_base/util/date_time'
import { by, dateTime, int, jsonRecord, records, text, truthBy } from '../../lib_base/util/json_record'
import { monthKeyOf } from '../../lib_base/util/months'
import { byText, plainTruth, readMember } from '../../lib_base/util/record_reader'
import { readWithdrawAccountType, withdrawAccountLabels } from './withdraw_models'

/**
 * The table of words and phases is a Record over these keys, so a status added here does not
 * compile until it is described there. Reading falls back to 'pending', whose phase is 'ongoing'.
 */
export const WithdrawStatus = {
  pending: 'PENDING',
  approved: 'APPROVED',
  readyToPay: 'READY_TO_PAY',
  waitConfirm: 'WAIT_CONFIRM',
  paying: 'PAYING',
  paid: 'PAID',
  payFailed: 'PAY_FAILED',
  rejected: 'REJECTED',
  cancelled: 'CANCELLED',
} as const
export type WithdrawStatus = keyof typeof WithdrawStatus

/** What each status means: its words, and whether the money is still on its way. */
export const withdrawStatuses: Readonly<
  Record<WithdrawStatus, { readonly text: string; readonly phase: 'ongoing' | 'paid' | 'failed' }>
> = {
  pending: { text: '待审核', phase: 'ongoing' },
  approved: { text: '已审核', phase: 'ongoing' },
  readyToPay: { text: '待打款', phase: 'ongoing' },
  waitConfirm: { text: '待确认', phase: 'ongoing' },
  paying: { text: '打款中', phase: 'ongoing' },
  paid: { text: '已打款', phase: 'paid' },
  payFailed: { text: '打款失败', phase: 'failed' },
  rejected: { text: '已拒绝', phase: 'failed' },
  cancelled: { text: '已终止', phase: 'failed' },
}

/** One withdrawal. Amounts are yuan, worded by the back end. */
export class WithdrawRecordItem extends jsonRecord({
  id: text(),
  accountType: by(readWithdrawAccountType),
  accountRealName: text(),
  accountNo: text(),
  incomeAmount: text().or('0'),
  /** What is paid out. */
  withdrawAmount: text().or('0'),
  status: by((value) => readMember(value, WithdrawStatus, 'pending', { byName: true })),
  /** Why it was refused, and the like. */
  remark: text().optional,
  serviceFee: text().or('0'),
  /** In per cent. */
  serviceFeeRate: int(),
  createTime: dateTime(),
  estimatedArrivalTime: dateTime(),
}) {
  get displayTitle(): string {
    return `提现到${withdrawAccountLabels[this.accountType]}`
  }

  get displayAccountText(): string {
    // Empty parts are dropped before joining, so a missing one leaves no stray gap: a bank account
    // "1234" without a name gives "银行卡  1234", with no blanks at the end.
    const parts = [withdrawAccountLabels[this.accountType], this.accountNo, this.accountRealName]
    return parts.filter((part) => part !== '').join('  ')
  }

  get monthKey(): string {
    // The month is that of creation, not of arrival: a withdrawal made on 31 March and expected on
    // 2 April is listed under March.
    return monthKeyOf(this.createTime)
  }
}

export class WithdrawRecordPageResp extends jsonRecord({
  list: records(WithdrawRecordItem),
  total: int(),
  page: int().or(1),
  noMore: truthBy(byText(plainTruth)),
}) {}

export interface WithdrawRecordPageReq {
  /** From 1. */
  readonly page: number
  readonly monthKey?: string
}

export const WithdrawRecordPageReq = {
  toJson({ page, monthKey = '' }: WithdrawRecordPageReq) {
    // A blank month is left out instead of being sent empty, since spreading false adds no key.
    // Page 1 with a month of " " gives only page and pageSize; with " 2024-03 " it also gives
    // monthKey "2024-03".
    return { page, pageSize: 20, ...(monthKey.trim() !== '' && { monthKey: monthKey.trim() }) }
  },
}

/**
 * Keeps the first ten characters, the length of a date such as "2024-03-05", and so depends on
 * dateTimeText putting the date first in that form. The dashes stand in for a time that is absent.
 */
export const formatWithdrawDate = (time: DateTime | undefined): string =>
  time ? dateTimeText(time).slice(0, 10) : '--'
