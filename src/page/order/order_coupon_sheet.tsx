/*
 * Shows a bottom sheet where the buyer picks one of a quote's available coupons, or none. Coupons
 * that can't be used are listed below with a reason and get no tap handler. A tap changes state
 * inside the sheet only, so leaving without confirming changes nothing in the order. Confirming
 * passes the choice to logic.chooseCoupon, and only when it differs from what the order already
 * has.
 */
import { useState } from 'preact/hooks'
import { firstText } from '../../lib_base/util/record_reader'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import type { OrderConfirmLogic } from '../../logic/order/order_confirm_logic'
import { formatCouponDate } from '../../model/coupon/coupon_date'
import type { OrderQuoteCouponPreviewItemResp, OrderQuoteResp } from '../../model/order/order_quote_models'
import { CouponAmount } from '../common/coupon/coupon_amount'
import { OrderChoice, OrderChoiceSheet } from './order_choice_sheet'
import css from './order_coupon_sheet.module.css'

/** Lets the buyer use one of the coupons that a quote lists. */
export const showOrderCouponSheet = (logic: OrderConfirmLogic, quote: OrderQuoteResp) =>
  XDialog.showBottomSheet({ builder: () => <OrderCouponSheet logic={logic} quote={quote} /> })

interface Props {
  readonly logic: OrderConfirmLogic
  readonly quote: OrderQuoteResp
}

/**
 * Three values work together here: selectedCouponId is what the order has, chosen is what was
 * tapped since the sheet opened, and marked is the row drawn as selected.
 */
function OrderCouponSheet({ logic, quote: { couponPreview } }: Props) {
  const { availableCoupons, unavailableCoupons } = couponPreview
  // No selection becomes '', the same value that a tap on the "none" row gives. Tapping "none"
  // when nothing was selected therefore compares equal on confirm and calls nothing.
  const { selectedCouponId = '' } = logic
  /** What the buyer has tapped: a coupon, or '' for none. */
  const [chosen, choose] = useState<string>()
  // A coupon that can't be used now reads as none, but goes only when the buyer says so.
  const marked = chosen ?? availableCoupons.find(({ id }) => id === selectedCouponId)?.id ?? ''
  return (
    <OrderChoiceSheet
      title="优惠券"
      confirmText="确定"
      listKey="order_confirm_coupon_list"
      maxHeight={310}
      onConfirm={() => {
        // Compares with undefined because '' is a real choice. With 'off' selected but
        // unavailable, the "none" row is marked from the start, yet confirming untouched sends
        // nothing; tapping "none" first sends ''.
        if (chosen !== undefined && chosen !== selectedCouponId) void logic.chooseCoupon(chosen)
      }}
    >
      <OrderChoice isSelected={marked === ''} onChoose={() => choose('')} dataKey="order_confirm_coupon_none">
        <b class={css.none}>不使用优惠券</b>
      </OrderChoice>
      {availableCoupons.length > 0 && (
        <h3 class={css.group} data-key="order_confirm_available_title">
          可用优惠券
        </h3>
      )}
      {availableCoupons.map((coupon) => (
        <OrderChoice
          key={coupon.id}
          isSelected={coupon.id === marked}
          onChoose={() => choose(coupon.id)}
          dataKey={`order_confirm_available_coupon_${coupon.id}`}
        >
          <Coupon coupon={coupon} note={coupon.scopeText} />
        </OrderChoice>
      ))}
      {unavailableCoupons.length > 0 && (
        <h3 class={`${css.group} ${css.off}`} data-key="order_confirm_unavailable_title">
          当前不可用
        </h3>
      )}
      {unavailableCoupons.map((coupon) => (
        <OrderChoice key={coupon.id} dataKey={`order_confirm_unavailable_coupon_${coupon.id}`}>
          <Coupon
            coupon={coupon}
            note={firstText(coupon.reasonText, coupon.scopeText, '当前暂不可用')}
            isOff
          />
        </OrderChoice>
      ))}
    </OrderChoiceSheet>
  )
}

interface CouponProps {
  readonly coupon: OrderQuoteCouponPreviewItemResp
  /**
   * The scope for a coupon that can be used; for the others the reason, then the scope, then a
   * fixed text.
   */
  readonly note: string
  readonly isOff?: boolean
}

/**
 * An isOff of false or undefined becomes undefined, which leaves data-off out altogether, so a
 * style that tests for the attribute matches unavailable coupons only.
 */
const Coupon = ({ coupon, note, isOff }: CouponProps) => (
  <span class={css.coupon} data-off={isOff || undefined}>
    <CouponAmount text={`-${coupon.discountAmountDiamond}`} class={css.amount} />
    <span class={css.texts}>
      <b>{coupon.title}</b>
      <span>有效期：{formatCouponDate(coupon.expireAt)}</span>
      <span>{note}</span>
    </span>
  </span>
)
