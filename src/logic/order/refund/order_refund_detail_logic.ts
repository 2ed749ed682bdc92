/*
 * Follows one refund for both sides: it shows the time left, lets the companion approve or refuse,
 * and brings in customer service or a chat. What a user may do comes from the `actions` of the
 * loaded detail. Changes to the refund go through `#change`, which ties them to the refund's id
 * and hands them to the base class's `act`. Two effects react to a new detail: one restarts the
 * countdown, the other drops the refusal form once refusing isn't allowed.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { ImChatRouteArgs } from '../../../model/im/im_chat_route_args'
import { type OrderDetailResp, OrderRefundInfoResp } from '../../../model/order/order_detail_models'
import type { OrderRefundRouteArgs } from '../../../model/order/service_order_route_args'
import type { PictureUploadParts } from '../../common/pictures/picture_uploads'
import { ServiceOrderLogic, type ServiceOrderLogicOptions } from '../service_order_logic'
import { OrderRefundForm } from './order_refund_form'
import { countdownText, refundDeadline } from './refund_status'

export const rejectReasons = ['已服务完毕', '用户恶意退单', '其他']

/** A refund, as the one who asked for it and the other one follow it. */
export class OrderRefundDetailLogic extends ServiceOrderLogic {
  /** What the companion fills in to refuse the refund; nothing while they don't. */
  @reactive accessor rejection: OrderRefundForm | undefined
  /**
   * Server time at the last look. `countdownText` reads it, so setting it is what moves the text
   * on.
   */
  @reactive private accessor now = 0
  protected override readonly loadingFailed = '加载退款详情失败'
  readonly #media: PictureUploadParts
  #stopTicker = () => {}

  constructor(args: OrderRefundRouteArgs, options: ServiceOrderLogicOptions & PictureUploadParts = {}) {
    super(args, options)
    this.#media = options
  }

  protected override onInit(): void {
    super.onInit()
    this.effect(() => this.#countDown(this.refund))
    // The form also closes when the refund's time runs out meanwhile.
    this.effect(() => {
      if (!this.detail?.actions.canRejectRefund) this.exitRejectForm()
    })
  }

  get refund(): OrderRefundInfoResp {
    return this.detail?.refund ?? OrderRefundInfoResp.empty
  }

  get isApplicant(): boolean {
    return this.refund.applyUserId === this.currentUserId
  }

  get countdownText(): string {
    return countdownText(this.refund, this.now)
  }

  // The companion's answer

  approveRefund = async (): Promise<void> => {
    if (!this.detail?.actions.canApproveRefund) return
    await this.#change('退款成功', '退款处理失败', (refundId) =>
      this.orders.approveRefund(this.orderId, refundId),
    )
  }

  enterRejectForm = (): void => {
    if (!this.detail?.actions.canRejectRefund) return
    // Each entry makes a new form, so whatever was typed or picked before is gone.
    this.rejection = new OrderRefundForm({ ...this.#media, reasonName: '拒绝理由', needsEvidence: true })
  }

  exitRejectForm = (): void => {
    this.rejection = undefined
  }

  submitRejectRefund = async (): Promise<void> => {
    const { rejection } = this
    if (!rejection || rejection.evidence.isUploading) return
    if (rejection.fault) return AppToast.show(rejection.fault)
    // Nothing closes the form here. After a success the new detail no longer allows refusing, and
    // the effect in `onInit` drops the form; after a failure the user's input stays while refusing
    // is still allowed.
    await this.#change('已拒绝退款', '拒绝退款失败', (refundId) =>
      this.orders.rejectRefund(this.orderId, refundId, rejection.answers),
    )
  }

  // When they don't agree

  /** Asks customer service to step in, once, and opens its page in any case. */
  openRefundSupport = async (): Promise<void> => {
    // A second tap while the request is under way ends here; otherwise it would open the page a
    // second time.
    if (this.isActing) return
    if (!this.refund.supportRequested && this.detail?.actions.canRequestSupport) {
      await this.#change('已申请客服介入', '申请客服介入失败', (refundId) =>
        this.orders.requestRefundSupport(this.orderId, refundId),
      )
    }
    // The user may have left during the request, and then no page may open on top of another.
    if (!this.isAlive) return
    const { orderId, refund } = this
    const source = 'order_refund_detail_support'
    await openPage('/settings/customer-service', { source, orderId, refundId: refund.refundId })
  }

  openPeerChat = async (): Promise<void> => {
    // Without a detail both ids are empty, so the user gets the toast rather than a chat with
    // nobody.
    const { buyerUserId = '', companionUserId = '' } = this.detail?.order ?? {}
    const targetUserId = this.isCompanionActor ? buyerUserId : companionUserId
    if (targetUserId === '') return AppToast.show('聊天对象不能为空')
    await openPage('/chat/detail', new ImChatRouteArgs({ targetUserId }))
  }

  #change(
    done: string,
    failed: string,
    change: (refundId: string) => Promise<OrderDetailResp>,
  ): Promise<boolean> {
    // Read before the work starts, so the request is about the refund the user saw, even if the
    // detail changes meanwhile.
    const { refundId } = this.refund
    const work = async () => {
      // Thrown inside the work, so that a missing refund takes the same path through `act` as a
      // failed request.
      if (refundId === '') throw new Error('退款申请不存在')
      return change(refundId)
    }
    return this.act(work, { done, failed, afterClose: 'keepQuiet' })
  }

  #countDown(refund: OrderRefundInfoResp): void {
    const look = () => {
      this.now = this.serverNow
    }
    // Runs again for each new refund. Without stopping the old ticker, every refresh would leave
    // one more running.
    this.#stopTicker()
    look()
    // A refund without a deadline gets one look at the time and no ticker.
    if (refundDeadline(refund) !== undefined) this.#stopTicker = this.every(60_000, look)
  }
}
