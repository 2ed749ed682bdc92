import type { Sandbox } from '../core/sandbox'
import { Income, yuanText } from './income'
import { sumOf } from './ledger'

export function install(sandbox: Sandbox): void {
  const income = sandbox.service(Income)

  sandbox.api.user('GET', '/api/v1/wallet/income/info', ({ userId }) => ({
    availableIncomeAmount: yuanText(income.balance(userId)),
    withdrawingIncomeAmount: yuanText(0),
    totalIncomeAmount: yuanText(sumOf(income.entriesOf(userId).filter(({ type }) => type === 'EARN'))),
  }))
}
