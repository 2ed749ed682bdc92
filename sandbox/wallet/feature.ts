import type { Sandbox } from '../core/sandbox'
import { Income, yuanText } from './income'
import { sumOf } from './ledger'
import { openPaymentApps } from './payment_apps'
import { offerRecharging } from './recharge_api'
import { offerRecords } from './record_api'
import { offerWithdrawing } from './withdraw_api'
import { addWithdrawPages } from './withdraw_pages'
import { Withdrawals } from './withdrawals'

export function install(sandbox: Sandbox): void {
  const income = sandbox.service(Income)
  offerRecharging(sandbox)
  openPaymentApps(sandbox)
  offerRecords(sandbox)
  offerWithdrawing(sandbox)
  addWithdrawPages(sandbox)

  sandbox.api.user('GET', '/api/v1/wallet/income/info', ({ userId }) => ({
    availableIncomeAmount: yuanText(income.balance(userId)),
    withdrawingIncomeAmount: yuanText(sandbox.service(Withdrawals).openFen(userId)),
    totalIncomeAmount: yuanText(sumOf(income.entriesOf(userId).filter(({ type }) => type === 'EARN'))),
  }))
}
