/*
 * Puts together the detail page of an order: it reads the route into an InviteOrderDetailLogic,
 * and renders whatever that logic has loaded. Status and viewer decide on the body: open orders
 * have one view for the publisher and one for companions, closed ones share a view. An open order
 * has a countdown in the bar; a closed one may have a footer with next steps instead. The logic
 * object is passed down to all of these views, which call it for every action.
 */
import type { ComponentChild } from 'preact'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { InviteOrderDetailLogic } from '../../../logic/invite_order/invite_order_detail_logic'
import { isForCompanion } from '../../../logic/invite_order/invite_outcome'
import {
  type InviteOrderDetailResp,
  inviteOrderStatuses,
} from '../../../model/invite_order/invite_order_models'
import { InviteOrderDetailRouteArgs } from '../../../model/invite_order/invite_order_route_args'
import { formatInviteCountdownClock } from '../../../model/invite_order/invite_order_texts'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { InviteClock } from '../../common/invite_order/invite_card'
import { definePageWithArgs } from '../../common/states/define_page_with_args'
import page from '../invite_page.module.css'
import { ClosedOrder } from './closed_order'
import css from './invite_order_detail_page.module.css'
import { OpenOrder } from './open_order'
import { OrderForCompanion } from './order_for_companion'

export const inviteOrderDetailPage = definePageWithArgs({
  // Returns a falsy value when no order can be read from the route; invalidArgs is the message for
  // that case.
  create: (route) => {
    // Taken off its owner and called bare, so tryParse must not rely on this.
    const { tryParse } = InviteOrderDetailRouteArgs
    // The arguments passed in memory come first, and the query is tried when they give null or
    // undefined.
    const order = tryParse(route.args) ?? tryParse(route.query)
    return order && new InviteOrderDetailLogic(order, route)
  },
  view: InviteOrderDetailPage,
  invalidArgs: '约单详情参数无效',
})

interface PageProps {
  readonly logic: InviteOrderDetailLogic
  readonly route: Route
}

function InviteOrderDetailPage({ logic, route }: PageProps) {
  const { detail } = logic
  // Undefined as long as there is no detail, so the countdown stays away. The footer checks detail
  // as well, since !isOpen alone would also be true before loading.
  const isOpen = detail?.summary.isOpen
  return (
    <main class={page.page} data-key="invite_order_detail_page">
      <CommonAppBar
        title={<span data-key="invite_order_detail_page_title">约单详情</span>}
        actions={
          isOpen && (
            <span class={css.countdown} data-key="invite_order_detail_header_countdown">
              抢单倒计时
              <b>
                <InviteClock deadline={logic.deadline} text={formatInviteCountdownClock} />
              </b>
            </span>
          )
        }
      />
      <div class={page.body}>
        {getPageStateView(logic, () => detail && contentOf(detail, logic, route), {
          errorActionLabel: '点击重试',
          // Loads the detail again in the same logic object, so the page need not be left after an
          // error.
          errorOnPressed: () => void logic.loadDetail(),
        })}
      </div>
      {detail && !isOpen && <Next logic={logic} detail={detail} />}
    </main>
  )
}

/**
 * Picks one of three views with the same props. Open and companion gives OrderForCompanion, open
 * and publisher gives OpenOrder, and closed gives ClosedOrder for either, which tells the two
 * apart itself.
 */
function contentOf(
  detail: InviteOrderDetailResp,
  logic: InviteOrderDetailLogic,
  route: Route,
): ComponentChild {
  const OpenView = isForCompanion(detail) ? OrderForCompanion : OpenOrder
  const View = detail.summary.isOpen ? OpenView : ClosedOrder
  return <View detail={detail} logic={logic} route={route} />
}

interface NextProps {
  readonly logic: InviteOrderDetailLogic
  readonly detail: InviteOrderDetailResp
}

/** Where a closed order leads on to. */
function Next({ logic, detail }: NextProps) {
  // The two buttons do not depend on each other, so the footer can hold both. The service order
  // then takes the primary look and publishing again the secondary one; alone, publishing again is
  // primary.
  const isLinked = detail.hasLinkedServiceOrder
  const { canRepublish } = inviteOrderStatuses[detail.summary.status]
  // Without this the footer would stand there empty.
  if (!isLinked && !canRepublish) return null
  return (
    <footer class={css.next}>
      {isLinked && (
        <XButton
          variant="primaryGradient"
          width="100%"
          height={52}
          text="查看服务订单"
          dataKey="invite_order_detail_service_order_button"
          onPressed={() => void logic.openServiceOrder()}
        />
      )}
      {canRepublish && (
        <XButton
          variant={isLinked ? 'dialogSecondary' : 'primaryGradient'}
          width="100%"
          height={52}
          text="再发一单"
          dataKey="invite_order_detail_primary_button"
          onPressed={() => void logic.publishAgain()}
        />
      )}
    </footer>
  )
}
