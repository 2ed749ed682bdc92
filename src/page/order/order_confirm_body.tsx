/*
 * Draws what a buyer checks before paying: the companion, then a panel with service, quantity,
 * coupon, discount and sum, then the tips. The amounts come from the logic's latest quote, while
 * the companion, the service and the chosen coupon come from the logic itself. Changes go back
 * through the logic, either straight from the stepper or by way of a sheet. InfoRow is the shared
 * row, tappable when it is given something to do.
 */
import type { ComponentChild } from 'preact'
import { LoadAssetImage, LoadImage } from '../../lib_base/widgets/basic/load_image'
import type { OrderConfirmLogic } from '../../logic/order/order_confirm_logic'
import type { OrderQuoteResp } from '../../model/order/order_quote_models'
import { OrderConfirmTipsCard } from '../common/orders/order_confirm_tips_card'
import { QuantityStepper } from '../common/quantity/quantity_stepper'
import css from './order_confirm_body.module.css'
import { showOrderCouponSheet } from './order_coupon_sheet'
import { showOrderServiceSheet } from './order_service_sheet'

interface Props {
  readonly logic: OrderConfirmLogic
}

/** All of an order that a buyer reads before paying. */
export function OrderConfirmBody({ logic }: Props) {
  const { quote } = logic
  // Without a quote there is no amount to show, so the parts below can rely on having one.
  if (!quote) return null
  return (
    <div class={css.scroll} data-key="order_confirm_scroll_view">
      <CompanionHeader logic={logic} />
      <OrderPanel logic={logic} quote={quote} />
      <OrderConfirmTipsCard tips={quote.orderConfirmTips} />
    </div>
  )
}

/**
 * A function, since it is both called directly when there is no URL and handed over as
 * errorBuilder.
 */
const defaultAvatar = () => (
  <LoadAssetImage url="assets/order/center/default_companion_avatar.webp" width="100%" height="100%" />
)

const gameController = () => (
  <svg viewBox="0 0 24 24" class={css.controller} aria-hidden="true">
    <path d="M7.6 6.3h8.8c3 0 4.5 2.5 5 6.3.5 3.5-.3 5.7-2.3 5.7-1.6 0-2.3-2.5-3.9-2.5H8.8c-1.6 0-2.3 2.5-3.9 2.5-2 0-2.8-2.2-2.3-5.7.5-3.8 2-6.3 5-6.3z" />
  </svg>
)

/**
 * Each picture has two ways to its default: a missing URL draws it at once, and one that fails to
 * load draws it through errorBuilder. The unit price reads --钻/单 as long as no service option is
 * selected.
 */
function CompanionHeader({ logic }: Props) {
  const { companion, displaySkillIconUrl: icon } = logic
  return (
    <header class={css.header} data-key="order_confirm_companion_header">
      <div class={css.avatar}>
        <div class={css.face}>
          {companion.avatarUrl ? (
            <LoadImage
              url={companion.avatarUrl}
              width="100%"
              height="100%"
              fit="cover"
              fadeInMs={0}
              errorBuilder={defaultAvatar}
            />
          ) : (
            defaultAvatar()
          )}
        </div>
        <div class={css.skillIcon}>
          {icon ? (
            <LoadImage url={icon} width="100%" height="100%" fit="cover" errorBuilder={gameController} />
          ) : (
            gameController()
          )}
        </div>
      </div>
      <div class={css.names}>
        <b data-key="order_confirm_companion_name">{companion.displayName}</b>
        <span data-key="order_confirm_skill_name">{logic.displaySkillName}</span>
        <em data-key="order_confirm_unit_price">
          {logic.selectedServiceOption?.displayPriceText ?? '--钻/单'}
        </em>
      </div>
    </header>
  )
}

/**
 * Rows open a sheet just when there is something in it: the service row needs at least two
 * options, the coupon row at least one coupon. The stepper shows the quantity of the last quote,
 * not the one last asked for, so changeQuantity may be handed 0 and has to cope with it.
 */
function OrderPanel({ logic, quote }: Props & { readonly quote: OrderQuoteResp }) {
  // Zero means no first order discount and reads 无; 10 reads -10钻.
  const firstOrder = quote.firstOrderDiscountAmountDiamond
  const { availableCoupons, unavailableCoupons } = quote.couponPreview
  // Coupons that can't be used count too, so the buyer can still open the sheet and look at them.
  const hasCoupons = availableCoupons.length + unavailableCoupons.length > 0
  // Takes both a discount in the quote and a coupon chosen in the logic. A chosen coupon that
  // takes off 0 is not shown as applied, and the row falls back to counting coupons.
  const hasAppliedCoupon = quote.couponDiscountAmountDiamond > 0 && logic.selectedCouponId !== undefined
  return (
    <section class={css.panel}>
      <InfoRow
        label="服务:"
        value={logic.selectedServiceOption?.displayServiceName ?? '选择服务'}
        dataKey="order_confirm_service_row"
        onTap={logic.serviceOptions.length > 1 ? () => void showOrderServiceSheet(logic) : undefined}
      />
      <div class={css.quantity}>
        <div class={css.row}>
          <span class={css.label}>数量:</span>
          {/* At one, too, − can be tapped: what was just added may still wait for its price. */}
          <QuantityStepper
            quantity={quote.quantity}
            min={0}
            keyPrefix="order_confirm_quantity"
            onChange={(wanted) => void logic.changeQuantity(wanted)}
          />
        </div>
        {quote.bonusRules.length > 0 && (
          <div class={css.bonuses}>
            {quote.bonusRules.map(({ displayText }) => (
              <span key={displayText}>{displayText}</span>
            ))}
          </div>
        )}
      </div>
      <InfoRow
        label="优惠券:"
        value={couponText(quote, hasAppliedCoupon)}
        hint={hasAppliedCoupon ? '优惠券已抵扣' : undefined}
        isGold={hasAppliedCoupon}
        dataKey="order_confirm_coupon_row"
        onTap={hasCoupons ? () => void showOrderCouponSheet(logic, quote) : undefined}
      />
      <InfoRow label="首单优惠:" value={firstOrder > 0 ? `-${firstOrder}钻` : '无'} isGold />
      <div class={css.sum}>
        合计：<b data-key="order_confirm_panel_total">{quote.payableAmountDiamond}钻</b>
      </div>
    </section>
  )
}

/**
 * The first case that fits wins. An applied coupon worth 5 reads -5钻; otherwise 3 usable ones read
 * 有3张可用, even if there are unusable ones as well. With 0 usable and 2 unusable it reads 有2张优惠券,
 * and with none at all 暂无可用.
 */
function couponText(
  { couponDiscountAmountDiamond, couponPreview }: OrderQuoteResp,
  isApplied: boolean,
): string {
  const { availableCoupons, unavailableCoupons } = couponPreview
  if (isApplied) return `-${couponDiscountAmountDiamond}钻`
  if (availableCoupons.length > 0) return `有${availableCoupons.length}张可用`
  return unavailableCoupons.length > 0 ? `有${unavailableCoupons.length}张优惠券` : '暂无可用'
}

interface InfoRowProps {
  readonly label: string
  readonly value: string
  /** Under the label. */
  readonly hint?: string
  readonly isGold?: boolean
  readonly dataKey?: string
  /**
   * Its presence makes the row a button and adds the chevron. Without it the row is plain text.
   */
  readonly onTap?: () => void
}

function InfoRow({ label, value, hint, isGold, dataKey, onTap }: InfoRowProps) {
  // Built once for both shapes below, so a row looks the same inside whether or not it can be
  // tapped.
  const content: ComponentChild = (
    <>
      <span class={css.label}>
        {label}
        {hint && <small>{hint}</small>}
      </span>
      <span class={css.value} data-gold={isGold || undefined}>
        {value}
      </span>
      {onTap && (
        <svg viewBox="0 0 16 16" class={css.chevron} aria-hidden="true">
          <path d="m6 3 5 5-5 5" />
        </svg>
      )}
    </>
  )
  // The click handler calls onTap without arguments, which keeps the event from reaching it. The
  // plain row has no data-ink, as it doesn't respond to taps.
  return onTap ? (
    <button type="button" class={css.row} data-ink="" data-key={dataKey} onClick={() => onTap()}>
      {content}
    </button>
  ) : (
    <div class={css.row} data-key={dataKey}>
      {content}
    </div>
  )
}
