/*
 * Shows and publishes an order whose draft lives in the publish page's logic, which this one
 * borrows. Price, balance and coupons are all read from one preview, so a new preview in the
 * publisher changes them together. Publishing pins the preview first and only then clears the
 * publisher's draft. Recharging asks the publisher for a fresh preview afterwards.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { UserAction } from '../../lib_base/controller/user_action'
import { openPage } from '../../lib_base/routers/open_page'
import { firstText } from '../../lib_base/util/record_reader'
import type {
  InviteOrderCreateResp,
  InviteOrderPreviewResp,
} from '../../model/invite_order/invite_order_publish_models'
import type { InviteOrderConfirmRouteArgs } from '../../model/invite_order/invite_order_route_args'
import type { InviteOrderPublishLogic } from './invite_order_publish_logic'

/** The last look at an order before it is published. */
export class InviteOrderConfirmLogic extends BaseLogic {
  /** What was published. The publish page begins anew by then. */
  @reactive private accessor published: InviteOrderPreviewResp | undefined
  readonly #publishing = new UserAction(this, { fallback: '确认发单失败，请稍后重试', afterClose: 'tell' })

  constructor(
    readonly args: InviteOrderConfirmRouteArgs,
    readonly publisher: InviteOrderPublishLogic,
  ) {
    super({ viewState: 'idle' })
  }

  get preview(): InviteOrderPreviewResp {
    // What was published wins, then the publisher's latest preview; the one from the route serves
    // until the publisher has its own.
    return this.published ?? this.publisher.confirmPreview ?? this.args.preview
  }

  get isWaiting(): boolean {
    return this.publisher.previewLoading || this.publisher.submitting
  }

  get balance(): number {
    // A balance of 0 in the preview counts as known; only a missing one falls back to the route's
    // figure.
    return this.preview.availableDiamondBalance ?? this.args.remainingDiamonds
  }

  get missingDiamonds(): number {
    // With a total of 120 and a balance of 50, 70 are missing; with a balance of 200 the
    // difference is negative and becomes 0.
    return Math.max(0, this.preview.totalDiamondAmount - this.balance)
  }

  get couponText(): string {
    const { couponPreview } = this.preview
    const { selectedCouponId } = this.publisher
    if (selectedCouponId) return firstText(couponPreview.findById(selectedCouponId)?.title, '已选择')
    const count = couponPreview.availableCoupons.length
    return count > 0 ? `${count}张可使用` : '暂无可用'
  }

  /** Gives the new order; nothing when that failed, which the user has read by then. */
  publish = (): Promise<InviteOrderCreateResp | undefined> =>
    this.#publishing.run(async () => {
      // Taken before the wait, so the page keeps the order as it was when publishing began,
      // whatever the publisher's preview becomes meanwhile.
      const { preview, publisher } = this
      const order = await publisher.submit(() => this.isAlive)
      this.published = preview
      publisher.clearDraftAfterPublish()
      return order
    })

  /** The new balance comes with the next preview. */
  async recharge(): Promise<void> {
    await openPage('/wallet/diamond')
    if (!this.isAlive) return
    try {
      await this.publisher.preview()
    } catch (error) {
      if (this.isAlive) this.toastError(error, '刷新约单信息失败，请稍后重试')
    }
  }
}
