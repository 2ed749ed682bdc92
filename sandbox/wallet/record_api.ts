import type { UserCall } from '../core/api'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Diamonds } from './diamonds'
import { Income, yuanText } from './income'
import type { Entry } from './ledger'

/** Frozen and returned diamonds have the same title: these words tell them apart. */
const prefixes: Readonly<Record<string, string>> = { FREEZE: '冻结', UNFREEZE: '解冻' }

/** Both ledgers as their owners read them, the newest first. */
export function offerRecords(sandbox: Sandbox): void {
  const diamonds = sandbox.service(Diamonds)
  const income = sandbox.service(Income)

  sandbox.api.user('POST', '/api/v1/wallet/diamond/records', (call) => {
    const { items, ...page } = pageOf(diamonds.entriesOf(call.userId), call, 50)
    const months = new Set(items.map(monthOf))
    const groups = Array.from(months, (monthKey) => ({
      monthKey,
      records: items.filter((entry) => monthOf(entry) === monthKey).map(diamondRecord),
    }))
    return { ...page, groups }
  })

  sandbox.api.user('POST', '/api/v1/wallet/income/records', (call) => {
    const { filter, monthKey } = call.body
    const wanted = income
      .entriesOf(call.userId)
      .filter(({ type }) => filter !== 'INCOME' || type === 'EARN')
      .filter(({ occurredAt }) => typeof monthKey !== 'string' || occurredAt.startsWith(monthKey))
    const { items, ...page } = pageOf(wanted, call, 20)
    return { ...page, list: items.map(incomeRecord) }
  })
}

function pageOf<Type extends string>(entries: readonly Entry<Type>[], { body }: UserCall, size: number) {
  const { hasMore, ...page } = numberedPage(entries.toReversed(), body.page, body.pageSize, size)
  return { ...page, noMore: !hasMore }
}

const monthOf = ({ occurredAt }: Entry<string>) => occurredAt.slice(0, 7)

const diamondRecord = ({ id, type, scene, title, amount, occurredAt, bizId }: Entry<string>) => ({
  recordId: id,
  recordType: type,
  recordScene: scene,
  recordTypeText: `${prefixes[type] ?? ''}${title}`,
  diamondDelta: amount,
  displayAmount: amount > 0 ? `+${amount}` : `${amount}`,
  occurredAt,
  bizId,
  bizType: scene,
})

const incomeRecord = ({ id, scene, title, amount, occurredAt, bizId }: Entry<string>) => ({
  recordId: id,
  txnType: amount > 0 ? 'INCOME' : 'OUTCOME',
  scene,
  sceneDesc: title,
  amount: yuanText(Math.abs(amount)),
  occurredAt,
  bizId,
  bizType: scene,
})
