import { checkPath, LineIcon } from '../icons/line_icon'
import { CouponAmount } from './coupon_amount'
import css from './coupon_ticket_card.module.css'

export interface CouponTicketCardProps {
  /** What it takes off: "-30". */
  readonly amountText: string
  readonly title: string
  readonly validityText: string
  /** What it is for, or why it can't be used. */
  readonly description: string
  readonly iconAsset: string
  /** Gives the ticket a golden edge, as one that the user has chosen. */
  readonly highlighted?: boolean
  readonly selected?: boolean
  /** One that can't be used is pale, and takes no taps. */
  readonly enabled?: boolean
  /** Without it there is nothing to tap. */
  readonly onTap?: () => void
  readonly dataKey?: string
}

/** A coupon as a ticket: the amount, a line to tear it off by, and what it is. */
export function CouponTicketCard(props: CouponTicketCardProps) {
  const { enabled = true, highlighted, iconAsset, onTap, selected } = props
  return (
    <button
      type="button"
      class={css.card}
      data-ink={enabled && onTap ? '' : undefined}
      data-off={!enabled || undefined}
      data-highlighted={highlighted || undefined}
      data-key={props.dataKey}
      disabled={!enabled || !onTap}
      aria-pressed={selected}
      onClick={onTap}
    >
      <Stub />
      <CouponAmount text={props.amountText.trim() || '--'} iconAsset={iconAsset} class={css.amount} />
      <span class={css.words}>
        <b>{props.title.trim() || '未命名优惠券'}</b>
        <span>{props.validityText.trim() || '有效期：--'}</span>
        <span class={css.description}>{props.description.trim() || '暂无说明'}</span>
      </span>
      {selected && (
        <span class={css.corner} data-key="coupon_ticket_selected_corner">
          <LineIcon path={checkPath} size={18} />
        </span>
      )}
    </button>
  )
}

/** The ticket's left end, up to the notches, which never stretches. */
const Stub = () => (
  <svg class={css.stub} width="100" height="101" viewBox="0 0 100 101" aria-hidden="true">
    <path d="M100 .5A5 5 0 0 1 90 .5H10.5A10 10 0 0 0 .5 10.5V90.5A10 10 0 0 0 10.5 100.5H90A5 5 0 0 1 100 100.5" />
    <path class={css.tear} d="M95 11V85" />
  </svg>
)
