/*
 * Lets the publisher pick one coupon for the order, or none. The coupons come from this page's
 * logic, while the id of the chosen one is read from the borrowed publish logic. Loading, empty
 * and error states are left to `getPageStateView`, and `Coupons` draws the choices once there is
 * something to show.
 */
import { firstText } from '../../lib_base/util/record_reader'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { InviteOrderCouponLogic } from '../../logic/invite_order/invite_order_coupon_logic'
import { InviteOrderPublishLogic } from '../../logic/invite_order/invite_order_publish_logic'
import { formatCouponDate } from '../../model/coupon/coupon_date'
import type { InviteOrderCouponPreviewItemResp } from '../../model/invite_order/invite_order_coupon_models'
import { InviteOrderCouponRouteArgs } from '../../model/invite_order/invite_order_route_args'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { CouponTicketCard, type CouponTicketCardProps } from '../common/coupon/coupon_ticket_card'
import { checkPath, LineIcon } from '../common/icons/line_icon'
import { definePageWithArgs } from '../common/states/define_page_with_args'
import css from './invite_order_coupon_page.module.css'
import page from './invite_page.module.css'

export const inviteOrderCouponPage = definePageWithArgs({
  // The same chain as on the confirm page: args first, then the publish logic found by its tag,
  // and only then the logic of this page. It also gets the route, which the confirm logic does
  // without.
  create: (route) => {
    const args = InviteOrderCouponRouteArgs.tryParse(route.args)
    const publisher = args && InviteOrderPublishLogic.borrow(route, args.publishTag)
    return publisher && new InviteOrderCouponLogic(args, publisher, route)
  },
  view: InviteOrderCouponPage,
  invalidArgs: '优惠券参数无效',
})

interface Props {
  readonly logic: InviteOrderCouponLogic
}

function InviteOrderCouponPage({ logic }: Props) {
  return (
    <main class={page.page} data-key="invite_order_coupon_page">
      <CommonAppBar title="选择优惠券" />
      <div class={page.body}>
        {getPageStateView(
          logic,
          () => (
            <Coupons logic={logic} />
          ),
          {
            emptyMessage: '暂无可用优惠券',
            errorActionLabel: '重新加载',
            // Starts the first load over again, so the page can recover from an error without
            // being left and reopened.
            errorOnPressed: () => void logic.loadInitial(),
          },
        )}
      </div>
    </main>
  )
}

/**
 * An empty `selectedCouponId` marks the button for no coupon as pressed. With the id '12', that
 * button offers to switch instead, and the available card whose id is '12' is shown as selected
 * and highlighted. An unavailable card is never marked, whatever the id.
 */
function Coupons({ logic }: Props) {
  // While `loading` is true, the button for no coupon is disabled and the available cards lose
  // their `onTap`, so no other choice can begin before the current one is through.
  const { coupons, loading, publisher } = logic
  // The two groups share their card but not its behaviour: an unavailable coupon gets no `onTap`,
  // and its description tells why it can't be used, then falls back to its scope and at last to a
  // fixed text. A group without coupons leaves out its heading, too.
  const { availableCoupons, unavailableCoupons } = coupons
  const { selectedCouponId } = publisher
  return (
    <div class={page.scroll}>
      <button
        type="button"
        class={css.none}
        aria-pressed={!selectedCouponId}
        disabled={loading}
        data-ink=""
        data-key="invite_order_coupon_none"
        onClick={() => logic.selectCoupon()}
      >
        <b>不使用优惠券</b>
        <span>本次按原价结算，不使用优惠券</span>
        <span class={css.state}>
          {selectedCouponId ? '点击切换' : '当前状态'}
          {!selectedCouponId && <LineIcon path={checkPath} size={18} />}
        </span>
      </button>
      {availableCoupons.length > 0 && <h2 class={css.title}>可用优惠券</h2>}
      {availableCoupons.map((coupon) => (
        <CouponTicketCard
          key={coupon.id}
          {...ticketOf(coupon)}
          description={coupon.scopeText}
          selected={coupon.id === selectedCouponId}
          highlighted={coupon.id === selectedCouponId}
          onTap={loading ? undefined : () => logic.selectCoupon(coupon.id)}
        />
      ))}
      {unavailableCoupons.length > 0 && <h2 class={css.title}>当前不可用</h2>}
      {unavailableCoupons.map((coupon) => (
        <CouponTicketCard
          key={coupon.id}
          {...ticketOf(coupon)}
          description={firstText(coupon.reasonText, coupon.scopeText, '当前暂不可用')}
          enabled={false}
        />
      ))}
    </div>
  )
}

/**
 * Holds what both groups of cards have in common. The description is left out of the return type,
 * so each caller has to add its own. The discount is shown as a deduction: 30 becomes "-30".
 */
const ticketOf = ({
  id,
  title,
  discountAmountDiamond,
  expireAt,
}: InviteOrderCouponPreviewItemResp): Omit<CouponTicketCardProps, 'description'> => ({
  amountText: `-${discountAmountDiamond}`,
  title,
  validityText: `有效期：${formatCouponDate(expireAt)}`,
  iconAsset: 'assets/wallet/diamond_icon.png',
  dataKey: `invite_order_coupon_${id}`,
})
