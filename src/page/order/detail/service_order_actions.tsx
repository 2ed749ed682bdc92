/*
 * Draws the buttons for what can be done with an order right now. actionsOf lists the known
 * actions in order of priority, each with a flag taken from the detail or the logic, and the
 * component keeps the first two that are offered. Actions that need an answer open a sheet or
 * dialog first and call the logic only once there is one. The buttons are disabled together while
 * the logic is acting or the offered set has not settled.
 */
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { useSettled } from '../../../lib_base/widgets/basic/use_settled'
import type { ServiceOrderDetailLogic } from '../../../logic/order/detail/service_order_detail_logic'
import type { OrderDetailResp } from '../../../model/order/order_detail_models'
import { OrderPill } from '../order_pill'
import { showOrderCancelReasonSheet } from '../sheets/order_reason_sheet'
import { confirmRefundApply } from '../sheets/order_refund_decision_dialog'
import { askForReview } from '../sheets/order_review_sheet'
import { showOrderReviewDetailSheet } from '../sheets/order_reviews_sheet'
import css from './service_order_actions.module.css'

interface Props {
  readonly logic: ServiceOrderDetailLogic
  readonly route: Route
  readonly detail: OrderDetailResp
}

interface Action {
  readonly id: string
  readonly text: string
  readonly isOffered: boolean
  readonly isPrimary?: boolean
  /**
   * The tap drops what this returns, so it may be sync or async and nobody waits for it.
   */
  readonly run: () => unknown
}

/** What the back end lets the user do now. There is room for two. */
export function ServiceOrderActions(props: Props) {
  // The order in actionsOf decides who gets the room: with cancel, accept and refund_detail
  // offered, refund_detail is left out.
  const offered = actionsOf(props)
    .filter(({ isOffered }) => isOffered)
    .slice(0, 2)
  // The ids joined to one string, such as 'cancel,accept', compare equal from render to render
  // while the offer is the same. The array itself is new each time.
  const isSettled = useSettled(offered.map(({ id }) => id).join())
  return (
    <div class={css.actions} data-key="service_order_detail_actions">
      {offered.map(({ id, text, isPrimary, run }) => (
        <OrderPill
          key={id}
          text={text}
          look={isPrimary ? 'outlined' : undefined}
          disabled={props.logic.isActing || !isSettled}
          dataKey={`service_order_detail_action_${id}`}
          onTap={() => void run()}
        />
      ))}
    </div>
  )
}

function actionsOf({ logic, route: page, detail }: Props): readonly Action[] {
  const may = detail.actions
  // Methods leave the logic detached, here and below as in run: logic.acceptOrder. Those that use
  // this must be bound there.
  const { currentUserId: userId, orderId, fetchReviewTagOptions: loadTags } = logic
  // What both review sheets need, whether a review is written or viewed.
  const asking = { page, loadTags, userId, orderId }
  return [
    {
      id: 'cancel',
      text: '取消订单',
      isOffered: may.canCancel,
      run: async () => {
        // Closing the sheet without an answer gives no form, and the order stays as it is.
        const form = await showOrderCancelReasonSheet(logic.isCompanionActor, page)
        if (form) await logic.cancelOrder(form)
      },
    },
    { id: 'accept', text: '立即接单', isOffered: may.canAccept, isPrimary: true, run: logic.acceptOrder },
    {
      id: 'refund',
      text: '申请退款',
      isOffered: may.canRequestRefund,
      run: async () => {
        if (await confirmRefundApply(logic.isCompanionActor, page)) await logic.openRefundApply()
      },
    },
    { id: 'refund_detail', text: '退款详情', isOffered: logic.hasRefund, run: logic.openRefundDetail },
    {
      id: 'request_complete',
      text: '发起完成',
      isOffered: may.canRequestComplete,
      isPrimary: true,
      run: logic.requestComplete,
    },
    {
      id: 'confirm_complete',
      text: '确认完成',
      isOffered: may.canConfirmComplete,
      isPrimary: true,
      run: logic.confirmComplete,
    },
    {
      id: 'review',
      text: '评价',
      isOffered: may.canWriteReview,
      isPrimary: true,
      run: async () => {
        const form = await askForReview({ ...asking, role: logic.reviewRole })
        if (form) await logic.submitReview(form)
      },
    },
    {
      id: 'view_review',
      text: '查看评价',
      isOffered: may.canViewReview,
      run: async () => {
        // A failed fetch ends in a toast. This counts on show returning nothing truthy, so that
        // the check below stops the run.
        const reviews = await logic.fetchReviews().catch(() => AppToast.show('评价加载失败'))
        // The fetch takes time, and by then the user may have left the page. The sheet must not
        // open over another one.
        if (!reviews || !page.isVisible) return
        // Viewing alone yields no form. One comes back when the review is to be changed, and just
        // then is anything sent.
        const form = await showOrderReviewDetailSheet({ ...asking, detail: reviews })
        if (form) await logic.editBuyerReview(form)
      },
    },
  ]
}
