import { formatCouponDate } from '../../model/coupon/coupon_date'
import { type CouponListItemResp, couponStatuses } from '../../model/coupon/coupon_models'
import { CouponTicketCard } from '../common/coupon/coupon_ticket_card'
import css from './coupon.module.css'

interface CouponCardProps {
  readonly coupon: CouponListItemResp
  readonly showsStatus?: boolean
}

export function CouponCard({ coupon, showsStatus }: CouponCardProps) {
  const { text, color, phase } = couponStatuses[coupon.status]
  return (
    <div class={css.card} data-pale={phase === 'lost' || undefined} data-marked={showsStatus}>
      <CouponTicketCard
        amountText={`-${coupon.discountAmountDiamond}`}
        title={coupon.title}
        validityText={`有效期：${formatCouponDate(coupon.expireAt)}`}
        description={coupon.scopeText}
        iconAsset="assets/wallet/diamond_icon.png"
      />
      {showsStatus && (
        <span class={css.status} style={{ background: color }}>
          {text}
        </span>
      )}
    </div>
  )
}
