import { formatCouponDate } from '../../model/coupon/coupon_date'
import {
  type CouponListItemResp,
  type CouponStatus,
  couponStatusLabels,
} from '../../model/coupon/coupon_models'
import { CouponTicketCard } from '../common/coupon/coupon_ticket_card'
import css from './coupon.module.css'

const colors: Readonly<Record<CouponStatus, string>> = {
  available: '#23c562',
  locked: '#ffb500',
  used: '#5a6472',
  expired: '#a9aeb5',
  revoked: '#eb5545',
}

interface CouponCardProps {
  readonly coupon: CouponListItemResp
  readonly showsStatus?: boolean
}

export const CouponCard = ({ coupon, showsStatus }: CouponCardProps) => (
  <div
    class={css.card}
    data-pale={['expired', 'revoked'].includes(coupon.status) || undefined}
    data-marked={showsStatus}
  >
    <CouponTicketCard
      amountText={`-${coupon.discountAmountDiamond}`}
      title={coupon.title}
      validityText={`有效期：${formatCouponDate(coupon.expireAt)}`}
      description={coupon.scopeText}
      iconAsset="assets/wallet/diamond_icon.png"
    />
    {showsStatus && (
      <span class={css.status} style={{ background: colors[coupon.status] }}>
        {couponStatusLabels[coupon.status]}
      </span>
    )}
  </div>
)
