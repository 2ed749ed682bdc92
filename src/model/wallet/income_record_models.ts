/*
 * Reads pages of income changes from the back end's JSON and works out for each change its
 * direction, its shown amount and its month. Record months and the list of recent months both go
 * through monthKeyOf, so their keys can be compared as plain strings.
 */
import { dateTime, from, int, jsonRecord, records, text, truthBy } from '../../lib_base/util/json_record'
import { monthKeyOf } from '../../lib_base/util/months'
import { byText, plainTruth, readText } from '../../lib_base/util/record_reader'
import type { IncomeRecordFilter } from './income_record_route_args'

/** The first 36 months back from today, this one first: "2024-03". */
export function recentMonths(today: Date): readonly string[] {
  return Array.from({ length: 36 }, (_, back) => {
    // Going back from day 1 keeps each step exact: from 31 March, keeping the day would ask for 31
    // February and roll over into March again. A negative month index borrows from the year, so
    // January 2024 with back = 1 gives December 2023.
    const month = new Date(today.getFullYear(), today.getMonth() - back, 1)
    return monthKeyOf({ ms: month.getTime(), hasZone: false })
  })
}

/** One change of a companion's income, in yuan. */
export class IncomeRecordItem extends jsonRecord({
  id: text('recordId'),
  isOutgoing: from((json) => readText(json.txnType).toUpperCase() === 'OUTCOME'),
  displayTitle: text('sceneDesc').or('收入账本变动'),
  amount: text().or('0'),
  occurredAt: dateTime(),
}) {
  get isIncome(): boolean {
    // A leading minus in the amount is enough to make the change an expense, even when txnType
    // says otherwise.
    return !this.amount.startsWith('-') && !this.isOutgoing
  }

  get displayAmount(): string {
    // A sign already in the amount is kept, so it is not doubled: "-5" stays "-5元", while a bare
    // "5" becomes "-5元" for OUTCOME and "+5元" for the rest.
    const sign = /^[+-]/.test(this.amount) ? '' : this.isIncome ? '+' : '-'
    return `${sign}${this.amount}元`
  }

  get monthKey(): string {
    return monthKeyOf(this.occurredAt)
  }
}

export class IncomeRecordPageResp extends jsonRecord({
  list: records(IncomeRecordItem),
  total: int(),
  page: int().or(1),
  noMore: truthBy(byText(plainTruth)),
}) {}

export interface IncomeRecordPageReq {
  /**
   * The route knows 'withdraw' as a filter but this request does not, so a caller must deal with
   * that case before asking for a page.
   */
  readonly filter: Exclude<IncomeRecordFilter, 'withdraw'>
  /** From 1. */
  readonly page: number
  readonly monthKey?: string
}
