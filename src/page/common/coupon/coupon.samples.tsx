/*
 * Shows the coupon card in its usable, chosen, unusable and blank states, each as a small change
 * to one ordinary coupon.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { formatCouponDate } from '../../../model/coupon/coupon_date'
import { CouponTicketCard, type CouponTicketCardProps } from './coupon_ticket_card'

/**
 * The spread comes last, so whatever a sample passes replaces the default above it.
 */
const Coupon = (props: Partial<CouponTicketCardProps>) => (
  <CouponTicketCard
    amountText="-30"
    title="新人首单券"
    validityText={`有效期：${formatCouponDate('2026-03-05T09:07:00')}`}
    description="全部技能可用"
    iconAsset="assets/wallet/diamond_icon.png"
    onTap={() => {}}
    {...props}
  />
)

export const samples: SampleGroup = {
  title: '优惠券',
  samples: [
    { name: '可用', view: () => <Coupon /> },
    { name: '已选', view: () => <Coupon selected highlighted amountText="-188" /> },
    { name: '不可用', view: () => <Coupon enabled={false} description="订单金额未满 200 钻" /> },
    {
      name: '什么都没有',
      // Blank texts bring out the card's own fallbacks: " " is trimmed to nothing and shows as
      // "--".
      view: () => <Coupon amountText=" " title="" validityText="" description="" />,
    },
  ],
}
