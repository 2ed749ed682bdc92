import { minuteText } from '../../../lib_base/util/date_time'
import {
  formatWithdrawDate,
  type WithdrawRecordItem,
  withdrawStatuses,
} from '../../../model/wallet/withdraw_record_models'
import { MoneyBadge } from './money_record_row'
import css from './withdraw_record_card.module.css'

const colors = { ongoing: '#f08a1f', paid: '#23c562', failed: '#ff5a6e' }

/** A withdrawal: where to, how it stands, and what it costs. */
export function WithdrawRecordCard({ record }: { readonly record: WithdrawRecordItem }) {
  const { createTime, estimatedArrivalTime, remark, status } = record
  const { text, phase } = withdrawStatuses[status]
  return (
    <article class={css.card} data-key={`withdraw_record_item_${record.id}`}>
      <MoneyBadge isGreen={phase === 'paid'} />
      <div class={css.words}>
        <h3 class={css.title}>
          {record.displayTitle}
          <b style={{ color: colors[phase] }}>{text}</b>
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
