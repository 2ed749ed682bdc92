/*
 * Puts the order confirmation page together: a frame around the order's body, with the pay button
 * at the bottom. One logic, made from the route's args, serves all three. A tap on the button
 * either goes on to the logic or, when the balance falls short, first offers a recharge.
 */
import { LoadAssetImage } from '../../lib_base/widgets/basic/load_image'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { OrderConfirmLogic } from '../../logic/order/order_confirm_logic'
import { OrderConfirmRouteArgs } from '../../model/order/order_confirm_route_args'
import { definePageWithArgs } from '../common/states/define_page_with_args'
import { OrderConfirmBody } from './order_confirm_body'
import css from './order_confirm_page.module.css'
import { OrderPageFrame } from './order_page_frame'
import { OrderTipIcon } from './sheets/order_tip_icon'

export const orderConfirmPage = definePageWithArgs({
  create: (route) => {
    // Only the args handed over with the route count; the query is not read. When they don't
    // parse, no logic is made and the page is left with the invalidArgs text.
    const args = OrderConfirmRouteArgs.tryParse(route.args)
    return args && new OrderConfirmLogic(args, { route })
  },
  view: OrderConfirmPage,
  invalidArgs: '订单参数无效',
})

function OrderConfirmPage({ logic }: { readonly logic: OrderConfirmLogic }) {
  return (
    <OrderPageFrame
      logic={logic}
      name="order_confirm"
      title="确认订单"
      content={() => <OrderConfirmBody logic={logic} />}
      onRetry={() => logic.loadQuote()}
      bottom={<PayButton logic={logic} />}
    />
  )
}

/**
 * Drawn even before the first quote, with -- for the amount. The text changes to 提交中... while the
 * order is being created.
 */
function PayButton({ logic }: { readonly logic: OrderConfirmLogic }) {
  const { canOrder } = logic
  return (
    <XButton
      variant="primaryGradient"
      width="100%"
      height={64}
      borderRadius={32}
      contentPadding="0 8px 0 24px"
      dataKey="order_confirm_primary_button"
      disabled={!canOrder}
      onPressed={() => void orderOrRecharge(logic)}
    >
      <span class={css.total}>
        <span class={css.caption}>合计支付</span>
        <span class={css.amount}>
          <b data-key="order_confirm_pay_amount">{logic.quote?.payableAmountDiamond ?? '--'}</b>
          <LoadAssetImage url="assets/wallet/diamond_icon.png" width={18} height={18} />
        </span>
      </span>
      <span class={css.pill}>{logic.isCreating ? '提交中...' : '确认下单'}</span>
    </XButton>
  )
}

/**
 * Three ways through: if ordering isn't possible or the balance suffices, the logic takes the tap.
 * If ordering is possible but balanceEnough is false, the dialog asks about a recharge.
 */
async function orderOrRecharge(logic: OrderConfirmLogic): Promise<void> {
  // canOrder is read again, as it may have changed since the button was drawn. Without this an
  // order that can't be placed could bring up the recharge dialog.
  if (!logic.canOrder || logic.quote?.balanceEnough) return logic.tapPrimaryButton()
  const wantsToRecharge = await XDialog.showAlert({
    title: '余额不足，无法下单',
    message: '您账户里的钻石不够支付这次订单，充值后就能继续完成下单啦！',
    cancelText: '取消',
    confirmText: '立即充值',
    showCloseButton: false,
    headerIcon: <OrderTipIcon />,
  })
  // Cancelling leaves all as it was. Neither answer calls tapPrimaryButton here, so ordering after
  // a recharge takes another tap.
  if (wantsToRecharge) await logic.rechargeAndRefresh()
}
