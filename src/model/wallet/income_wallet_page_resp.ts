import { jsonRecord, text } from '../../lib_base/util/json_record'

/** A companion's income in yuan, as the back end words it. */
export class IncomeWalletPageResp extends jsonRecord({
  availableIncomeAmount: text().or('0'),
  withdrawingIncomeAmount: text().or('0'),
  totalIncomeAmount: text().or('0'),
}) {}
