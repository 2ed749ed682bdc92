import { type DateTime, dateTimeText } from '../../lib_base/util/date_time'
import { by, dateTime, int, jsonRecord, records, text, truthBy } from '../../lib_base/util/json_record'
import { monthKeyOf } from '../../lib_base/util/months'
import { byText, plainTruth, readMember } from '../../lib_base/util/record_reader'
import { readWithdrawAccountType, withdrawAccountLabels } from './withdraw_models'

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

export const withdrawStatusLabels: Readonly<Record<WithdrawStatus, string>> = {
  pending: '待审核',
  approved: '已审核',
  readyToPay: '待打款',
  waitConfirm: '待确认',
  paying: '打款中',
  paid: '已打款',
  payFailed: '打款失败',
  rejected: '已拒绝',
  cancelled: '已终止',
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
    const parts = [withdrawAccountLabels[this.accountType], this.accountNo, this.accountRealName]
    return parts.filter((part) => part !== '').join('  ')
  }

  get monthKey(): string {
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
    return { page, pageSize: 20, ...(monthKey.trim() !== '' && { monthKey: monthKey.trim() }) }
  },
}

export const formatWithdrawDate = (time: DateTime | undefined): string =>
  time ? dateTimeText(time).slice(0, 10) : '--'
