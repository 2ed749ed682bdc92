import type { Sandbox } from '../core/sandbox'
import { Income, yuanText } from './income'
import { sumOf } from './ledger'
import { openPaymentApps } from './payment_apps'
import { offerRecharging } from './recharge_api'
import { offerRecords } from './record_api'

export function install(sandbox: Sandbox): void {
  const income = sandbox.service(Income)
  offerRecharging(sandbox)
  openPaymentApps(sandbox)
  offerRecords(sandbox)

  sandbox.api.user('GET', '/api/v1/wallet/income/info', ({ userId }) => ({
    availableIncomeAmount: yuanText(income.balance(userId)),
    withdrawingIncomeAmount: yuanText(0),
    totalIncomeAmount: yuanText(sumOf(income.entriesOf(userId).filter(({ type }) => type === 'EARN'))),
  }))
}
