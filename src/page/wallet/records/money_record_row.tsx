import type { ComponentChild } from 'preact'
import { type DateTime, minuteText } from '../../../lib_base/util/date_time'
import css from './money_record_row.module.css'

interface MoneyRecordRowProps {
  readonly dataKey: string
  readonly icon: ComponentChild
  readonly title: string
  readonly time: DateTime | undefined
  /** With its sign. */
  readonly amount: string
  readonly color: string
}

/** What money came or went for, when, and how much. */
export const MoneyRecordRow = ({ dataKey, icon, title, time, amount, color }: MoneyRecordRowProps) => (
  <article class={css.row} data-key={dataKey}>
    {icon}
    <div class={css.words}>
      <h3 class={css.title}>{title}</h3>
      <time class={css.time}>{time ? minuteText(time) : '--'}</time>
    </div>
    <b class={css.amount} style={{ color }}>
      {amount}
    </b>
  </article>
)

/** "+" for money that has arrived, "-" for all other. */
export const MoneyBadge = ({ isGreen }: { readonly isGreen: boolean }) => (
  <span class={css.badge} data-green={isGreen || undefined} aria-hidden="true">
    {isGreen ? '+' : '-'}
  </span>
)
