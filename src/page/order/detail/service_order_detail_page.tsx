/*
 * Shows one order in full: its number and status, the other person, the service with its price,
 * the buttons and the timeline. defineOrderPage makes the logic from the route, and the page hands
 * the frame a content function along with loadDetail for a retry. Pulling down reloads through the
 * same logic. Content takes its texts from summaryOf and the raw order, and passes the detail on
 * to the actions and the timeline.
 */
import { useState } from 'preact/hooks'
import { RefreshController } from '../../../lib_base/controller/refresh_controller'
import type { Route } from '../../../lib_base/routers/route'
import { summaryOf } from '../../../logic/order/detail/order_summary'
import { ServiceOrderDetailLogic } from '../../../logic/order/detail/service_order_detail_logic'
import type { OrderDetailResp } from '../../../model/order/order_detail_models'
import { LineIcon } from '../../common/icons/line_icon'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { defineOrderPage } from '../define_order_page'
import { OrderCover } from '../order_cover'
import { OrderPageFrame } from '../order_page_frame'
import { OrderTimeline } from './order_timeline'
import { ServiceOrderActions } from './service_order_actions'
import css from './service_order_detail_page.module.css'

/**
 * Runs while the module loads, before the view below is reached. That works because
 * ServiceOrderDetailPage is a hoisted function declaration; as a const it would throw here.
 */
export const serviceOrderDetailPage = defineOrderPage({
  create: (args) => new ServiceOrderDetailLogic(args),
  view: ServiceOrderDetailPage,
  withoutOrder: '订单参数无效',
})

interface Props {
  readonly logic: ServiceOrderDetailLogic
  readonly route: Route
}

function ServiceOrderDetailPage({ logic, route }: Props) {
  // The initialiser makes one controller for the life of the page. Made in the render body, the
  // refresh wrapper would get a different one each time.
  const [refreshes] = useState(() => new RefreshController())
  // Reads logic.detail anew at each call and gives nothing to draw while there is none. The check
  // also lets Content take a detail that is surely there.
  const content = () =>
    logic.detail && (
      <CommonEasyRefresh
        controller={refreshes}
        dataKey="service_order_detail_easy_refresh"
        scrollKey="service_order_detail_scroll_view"
        onRefresh={async () => {
          // Success is reported after refreshDetail has resolved, so the pull indicator lasts as
          // long as the request. A rejection never gets to the next line.
          await logic.refreshDetail()
          return 'success'
        }}
      >
        <Content logic={logic} route={route} detail={logic.detail} />
      </CommonEasyRefresh>
    )
  return (
    <OrderPageFrame
      logic={logic}
      onRetry={logic.loadDetail}
      name="service_order_detail"
      title="订单详情"
      backButtonKey="service_order_detail_back_button"
      content={content}
    />
  )
}

/**
 * Texts that may be missing take their whole element with them: without a remark there is no bare
 * 备注： label, and an empty timeline draws no list. In the cover's keys the part named 'cover'
 * becomes peer_avatar, while other parts keep their own name.
 */
function Content({ logic, route, detail }: Props & { readonly detail: OrderDetailResp }) {
  const { order, timeline } = detail
  // The user's id goes in because the peer is whoever stands on the other side of the order, which
  // depends on who is looking.
  const { peerName, peerAvatarUrl, serviceText, priceText, statusText } = summaryOf(
    detail,
    logic.currentUserId,
  )
  return (
    <div class={css.content}>
      <header class={css.meta} data-key="service_order_detail_meta_row">
        <span>订单编号：{order.orderNo}</span>
        <button
          type="button"
          aria-label="复制订单编号"
          data-key="service_order_detail_copy_order_no"
          onClick={() => void logic.copyOrderNo()}
        >
          <LineIcon path="M9 8h11v13H9ZM15 8V3H4v13h5" size={16} />
        </button>
        <b data-key="service_order_detail_status">{statusText}</b>
      </header>
      <section class={css.summary} data-key="service_order_detail_summary_card">
        <div class={css.about}>
          <OrderCover
            avatarUrl={peerAvatarUrl}
            skillIconUrl={order.skillIconUrl}
            keyOf={(part) => `service_order_detail_${part === 'cover' ? 'peer_avatar' : part}`}
          />
          <div class={css.texts}>
            <b data-key="service_order_detail_peer_nickname">{peerName}</b>
            {serviceText && <p data-key="service_order_detail_service_summary">{serviceText}</p>}
            {order.remark && <p data-key="service_order_detail_remark">备注：{order.remark}</p>}
          </div>
        </div>
        <div class={css.foot}>
          <div class={css.price} data-key="service_order_detail_price_column">
            <span data-key="service_order_detail_price_text">
              价格：<em>{priceText}</em>
            </span>
            <span data-key="service_order_detail_quantity_text">数量：{order.quantity}</span>
            <span data-key="service_order_detail_total_text">合计：{order.payableAmountDiamond}钻</span>
          </div>
          <ServiceOrderActions logic={logic} route={route} detail={detail} />
        </div>
      </section>
      {timeline.length > 0 && <OrderTimeline nodes={timeline} />}
    </div>
  )
}
