import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { type OrderCancelFormData, submitReason } from '../../../model/order/order_cancel_form'
import type { OrderDetailResp } from '../../../model/order/order_detail_models'
import type {
  OrderReviewRole,
  OrderReviewSubmitFormData,
  OrderReviewTagOptionsResp,
} from '../../../model/order/order_review_models'
import { copyText } from '../../../platform/clipboard/clipboard'
import { ServiceOrderLogic } from '../service_order_logic'

/** One order, with all that buyer and companion do to it. */
export class ServiceOrderDetailLogic extends ServiceOrderLogic {
  protected override readonly loadingFailed = '加载失败，请重试'

  get hasRefund(): boolean {
    const { refund, actions } = this.detail ?? {}
    return !!(
      refund?.refundId ||
      actions?.canApproveRefund ||
      actions?.canRejectRefund ||
      actions?.canRequestSupport
    )
  }

  /** Whose review is still to be written. Where the back end doesn't say, the user's own. */
  get reviewRole(): OrderReviewRole {
    const { canWriteBuyerReview, canWriteCompanionReview } = this.detail?.actions ?? {}
    if (canWriteCompanionReview) return 'companion'
    return !canWriteBuyerReview && this.isCompanionActor ? 'companion' : 'buyer'
  }

  copyOrderNo = async (): Promise<void> => {
    const number = this.detail?.order.orderNo ?? ''
    const isCopied = number !== '' && (await copyText(number))
    AppToast.show(isCopied ? '订单编号已复制' : '复制失败，请重试')
  }

  acceptOrder = () => this.#change('已接单', () => this.orders.accept(this.orderId))

  cancelOrder = (form: OrderCancelFormData) =>
    this.#change('订单已取消', () => this.orders.cancel(this.orderId, submitReason(form)))

  requestComplete = () => this.#change('已发起完成确认', () => this.orders.requestComplete(this.orderId))

  confirmComplete = () => this.#change('订单已完成', () => this.orders.confirmComplete(this.orderId))

  // Reviews

  fetchReviewTagOptions = (): Promise<OrderReviewTagOptionsResp | undefined> =>
    this.once(() => this.orders.fetchReviewTagOptions(this.detail?.order.skillId))

  /** The other one may have written theirs meanwhile, of which there is no notice. */
  fetchReviews = (): Promise<OrderDetailResp | undefined> =>
    this.once(() => this.orders.fetchDetail(this.orderId))

  submitReview = (form: OrderReviewSubmitFormData) =>
    this.#change('评价已提交', () => this.orders.review(this.orderId, form))

  editBuyerReview = (form: OrderReviewSubmitFormData) =>
    this.#change('评价已修改', () => this.orders.editBuyerReview(this.orderId, form))

  // Refunds

  openRefundApply = async (): Promise<void> => {
    if (!this.detail?.actions.canRequestRefund) return AppToast.show('当前订单不可申请退款')
    await openPage('/orders/refund/apply', { serviceOrderId: this.orderId })
    await this.refreshDetail()
  }

  openRefundDetail = async (): Promise<void> => {
    if (!this.hasRefund) return AppToast.show('当前订单暂无退款详情')
    await openPage('/orders/refund/detail', { serviceOrderId: this.orderId })
    await this.refreshDetail()
  }

  #change(done: string, change: () => Promise<OrderDetailResp>): Promise<boolean> {
    return this.act(change, { done, failed: '订单操作失败', afterClose: 'tell' })
  }
}
