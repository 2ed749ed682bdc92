/*
 * Lets the publisher read the whole order once more and send it out. The page has a logic of its
 * own, but that logic works with the publish logic borrowed from the form page through the tag in
 * the route's args. The button hands over to `publishOrRecharge`, which decides between publishing
 * and recharging.
 */
import type { Route } from '../../lib_base/routers/route'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { InviteOrderConfirmLogic } from '../../logic/invite_order/invite_order_confirm_logic'
import { InviteOrderPublishLogic } from '../../logic/invite_order/invite_order_publish_logic'
import { InviteOrderConfirmRouteArgs } from '../../model/invite_order/invite_order_route_args'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { OrderConfirmTipsCard } from '../common/orders/order_confirm_tips_card'
import { definePageWithArgs } from '../common/states/define_page_with_args'
import css from './invite_order_confirm_page.module.css'
import page from './invite_page.module.css'
import { publishOrRecharge } from './invite_publish_dialogs'
import { InviteSummaryCard } from './invite_summary_card'

export const inviteOrderConfirmPage = definePageWithArgs({
  create: (route) => {
    // Each step runs only if the one before gave something. Unreadable args, or a tag under which
    // no publish logic is found, leave `create` without a logic, the case that `invalidArgs` has
    // its text for.
    const args = InviteOrderConfirmRouteArgs.tryParse(route.args)
    const publisher = args && InviteOrderPublishLogic.borrow(route, args.publishTag)
    return publisher && new InviteOrderConfirmLogic(args, publisher)
  },
  view: InviteOrderConfirmPage,
  invalidArgs: '确认约单参数无效',
})

interface Props {
  readonly logic: InviteOrderConfirmLogic
  readonly route: Route
}

function InviteOrderConfirmPage({ logic, route }: Props) {
  // `isWaiting` sets both the button's text and its spinner. `publishOrRecharge` tests the same
  // flag, so a second tap during the wait starts nothing.
  const { preview, isWaiting } = logic
  return (
    <main class={page.page} data-key="invite_order_confirm_page">
      <CommonAppBar title="确认你的约单" />
      <div class={page.body}>
        <div class={page.scroll}>
          <p class={css.hint}>
            ※ {preview.tipText || '发布成功后系统会先冻结对应钻石；当天禁发和取消上限都按自然日重置。'}
          </p>
          <InviteSummaryCard logic={logic} />
          <OrderConfirmTipsCard tips={preview.orderConfirmTips} />
        </div>
      </div>
      <footer class={css.bottom}>
        <XButton
          variant="primaryGradient"
          width="100%"
          text={isWaiting ? '处理中...' : '确认发布'}
          loading={isWaiting}
          dataKey="invite_order_confirm_button"
          onPressed={() => void publishOrRecharge(logic, route)}
        />
      </footer>
    </main>
  )
}
