import { dateTime, from, int, jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import { byText, plainTruth, readRecords } from '../../lib_base/util/record_reader'

/** One change of the diamond balance, worded by the back end. */
export class DiamondTxnRecordItem extends jsonRecord({
  id: text('recordId'),
  monthKey: text(),
  recordTypeText: text(),
  diamondDelta: int(),
  /** With its sign. */
  displayAmount: text(),
  occurredAt: dateTime(),
}) {
  get isIncome(): boolean {
    return this.diamondDelta > 0 || this.displayAmount.startsWith('+')
  }
}

/** The back end groups the records by month, and a month may go on on the next page. */
export class DiamondTxnPageResp extends jsonRecord({
  records: from((json) =>
    readRecords(json.groups, ({ monthKey, records }) =>
      readRecords(records, (record) => DiamondTxnRecordItem.fromJson({ ...record, monthKey })),
    ).flat(),
  ),
  total: int(),
  page: int().or(1),
  noMore: truthBy(byText(plainTruth)),
}) {}
