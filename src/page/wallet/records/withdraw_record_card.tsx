import { minuteText } from '../../../lib_base/util/date_time'
import {
  formatWithdrawDate,
  type WithdrawRecordItem,
  type WithdrawStatus,
  withdrawStatusLabels,
} from '../../../model/wallet/withdraw_record_models'
import { MoneyBadge } from './money_record_row'
import css from './withdraw_record_card.module.css'

const failed: readonly WithdrawStatus[] = ['payFailed', 'rejected', 'cancelled']

function colorOf(status: WithdrawStatus): string {
  if (status === 'paid') return '#23c562'
  return failed.includes(status) ? '#ff5a6e' : '#f08a1f'
}

/** A withdrawal: where to, how it stands, and what it costs. */
export function WithdrawRecordCard({ record }: { readonly record: WithdrawRecordItem }) {
  const { createTime, estimatedArrivalTime, remark, status } = record
  return (
    <article class={css.card} data-key={`withdraw_record_item_${record.id}`}>
      <MoneyBadge isGreen={status === 'paid'} />
      <div class={css.words}>
        <h3 class={css.title}>
          {record.displayTitle}
          <b style={{ color: colorOf(status) }}>{withdrawStatusLabels[status]}</b>
        </h3>
        <p class={css.account}>{record.displayAccountText}</p>
      </div>
      <div class={css.amounts}>
        <b>-¥{record.incomeAmount}</b>
        <span>+¥{record.withdrawAmount}</span>
      </div>
      <dl class={css.facts}>
        <Fact name="申请" value={createTime ? minuteText(createTime) : '--'} />
        {estimatedArrivalTime && <Fact name="预计到账" value={formatWithdrawDate(estimatedArrivalTime)} />}
        <Fact name="服务费" value={`¥${record.serviceFee} (${record.serviceFeeRate}%)`} />
      </dl>
      {remark && <p class={css.remark}>备注：{remark}</p>}
    </article>
  )
}

const Fact = ({ name, value }: { readonly name: string; readonly value: string }) => (
  <div>
    <dt>{name}</dt>
    <dd>{value}</dd>
  </div>
)
