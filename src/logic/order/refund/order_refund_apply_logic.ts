import { reactive } from '../../../lib_base/controller/reactive'
import { SentOnce } from '../../../lib_base/net/sent_once'
import { openPageInstead } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { cancelReasons } from '../../../model/order/order_cancel_form'
import type { OrderDetailResp } from '../../../model/order/order_detail_models'
import type { OrderRefundRouteArgs } from '../../../model/order/service_order_route_args'
import type { PictureUploadParts } from '../../common/pictures/picture_uploads'
import { ServiceOrderLogic, type ServiceOrderLogicOptions } from '../service_order_logic'
import { OrderRefundForm } from './order_refund_form'

const companionReasons = ['下单用户同意退款', '无法满足下单用户需求', '用户有违规行为', '其他']

/** An application for a refund, by the buyer or by the companion. */
export class OrderRefundApplyLogic extends ServiceOrderLogic {
  /** The application is on its way, or has arrived. */
  @reactive accessor isSubmitted = false
  @reactive private accessor wantedQuantity = Infinity
  readonly form: OrderRefundForm
  protected override readonly loadingFailed = '加载退款信息失败'
  readonly #route: Route
  readonly #applications = new SentOnce<OrderDetailResp>()

  constructor(
    args: OrderRefundRouteArgs,
    route: Route,
    options: ServiceOrderLogicOptions & PictureUploadParts = {},
  ) {
    super(args, options)
    this.#route = route
    this.form = new OrderRefundForm({ ...options, reasonName: '退款理由', needsEvidence: false })
  }

  get canApply(): boolean {
    return this.isSubmitted || this.detail?.actions.canRequestRefund === true
  }

  get reasonOptions(): readonly string[] {
    return this.isCompanionActor ? companionReasons : cancelReasons
  }

  get maxRefundQuantity(): number {
    return Math.min(999, Math.max(1, this.detail?.order.remainingRefundQuantity ?? 1))
  }

  /** All that is left, until the user wants less. */
  get quantity(): number {
    return Math.min(this.wantedQuantity, this.maxRefundQuantity)
  }

  updateQuantity(quantity: number): void {
    this.wantedQuantity = Math.max(1, quantity)
  }

  /** Rounded so that units refunded one by one bring back the same as together. */
  get refundAmountDiamond(): number {
    if (!this.detail) return 0
    const { payableAmountDiamond, totalServiceQuantity, quantity, refundedQuantity } = this.detail.order
    const total = totalServiceQuantity < 1 ? quantity : totalServiceQuantity
    if (total < 1) return payableAmountDiamond
    const worthOf = (count: number) => Math.round((payableAmountDiamond * count) / total)
    return worthOf(refundedQuantity + this.quantity) - worthOf(refundedQuantity)
  }

  submit = async (): Promise<void> => {
    if (this.isSubmitted || this.form.evidence.isUploading || !this.detail) return
    const fault = this.canApply ? this.form.fault : '当前订单不可申请退款'
    if (fault) return AppToast.show(fault)
    const { refundId } = this.detail.refund
    const refund = { quantity: this.quantity, ...this.form.answers }
    const send = () => this.orders.requestRefund(this.orderId, refund)
    // What the other side has given back or asked for meanwhile is no answer to this.
    const isThere = ({ refund }: OrderDetailResp) =>
      refund.refundId !== refundId && [this.currentUserId, ''].includes(refund.applyUserId)
    const findNew = async () => {
      const detail = await this.orders.fetchDetail(this.orderId)
      return isThere(detail) ? detail : undefined
    }
    this.isSubmitted = true
    // The same key whatever the form says: an earlier try whose answer was lost may have arrived.
    const isDone = await this.act(() => this.#applications.send([], send, findNew), {
      done: '退款申请已提交',
      failed: '退款申请提交失败',
      afterClose: 'keepQuiet',
    })
    this.isSubmitted = isDone || isThere(this.detail)
    if (this.isSubmitted && this.isAlive)
      await openPageInstead('/orders/refund/detail', { serviceOrderId: this.orderId }, this.#route)
  }
}
