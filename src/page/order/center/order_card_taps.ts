/*
 * Maps a tap on an order card's button to a call on the logic's actions. Where an action needs a
 * reason, a review or a plain yes, the matching sheet or dialog is awaited first, and closing it
 * without an answer ends the tap with no call made. Actions without a case of their own go
 * straight to the logic.
 */
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { OrderCenterLogic } from '../../../logic/order/center/order_center_logic'
import type { OrderActionViewData, OrderCardViewData } from '../../../model/order/order_card_view_data'
import { showOrderCancelReasonSheet } from '../sheets/order_reason_sheet'
import { confirmRefundApply } from '../sheets/order_refund_decision_dialog'
import { askForReview } from '../sheets/order_review_sheet'
import { showOrderReviewDetailSheet } from '../sheets/order_reviews_sheet'

/** Does what a card's button says, after asking for what that needs. */
export async function tapOrderAction(
  { actions, currentUserId }: OrderCenterLogic,
  page: Route,
  card: OrderCardViewData,
  action: OrderActionViewData,
): Promise<void> {
  // The tab tells which side the user is on, and with it the wording of the questions and the role
  // in a review.
  const isCompanion = card.primaryTab === 'companion'
  // Passed on as a function, so building it loads nothing; the tags are fetched when a review
  // sheet calls it.
  const loadTags = () => actions.prepareReviewTagOptions(card)
  const asking = { page, loadTags, userId: currentUserId, orderId: card.orderId }
  switch (action.type) {
    case 'cancelOrder': {
      const form = await showOrderCancelReasonSheet(isCompanion, page)
      // Without a form, the && stops here and the order stays as it is.
      return form && actions.cancelOrder(card, form)
    }
    case 'requestRefund':
      if (await confirmRefundApply(isCompanion, page)) await actions.openRefundApply(card)
      return
    // Approving happens on the refund's own page, so this button only leads there, just as the one
    // for details does.
    case 'approveRefund':
    case 'refundDetail':
      return actions.openRefundDetail(card)
    case 'confirmComplete':
      if (await confirmCompletion(page)) await actions.confirmCompleteOrder(card)
      return
    case 'writeReview': {
      const form = await askForReview({ ...asking, role: isCompanion ? 'companion' : 'buyer' })
      return form && actions.submitReview(card, form)
    }
    case 'viewReview': {
      // A failed load ends in a toast and leaves detail without a value, so the next line stops.
      const detail = await actions.fetchReviewDetail(card).catch(() => AppToast.show('评价加载失败'))
      // The user may have left the page while the review was loading; a sheet must not open over
      // another page then.
      if (!detail || !page.isVisible) return
      const form = await showOrderReviewDetailSheet({ ...asking, detail })
      return form && actions.editBuyerReview(card, form)
    }
    // Asks nothing first. An action type that needs a confirmation must get its own case above.
    default:
      return actions.handleCardActionTap(action, card)
  }
}

const confirmCompletion = (page: Route): Promise<boolean | undefined> =>
  XDialog.showAlert({
    page,
    title: '确认订单完成',
    message: '确认后订单会进入已完成状态，相关评价提交后不可修改。',
    confirmText: '确认完成',
    cancelText: '再想想',
    showCloseButton: false,
  })
