import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import type { Route } from '../../lib_base/routers/route'
import type { InviteOrderCouponPreviewResp } from '../../model/invite_order/invite_order_coupon_models'
import type { InviteOrderCouponRouteArgs } from '../../model/invite_order/invite_order_route_args'
import type { InviteOrderPublishLogic } from './invite_order_publish_logic'

/** Which coupon is used for the order that is being published. */
export class InviteOrderCouponLogic extends BaseLogic {
  /** Nothing can be chosen until it is known what still fits. */
  @reactive accessor loading = false

  constructor(
    readonly args: InviteOrderCouponRouteArgs,
    readonly publisher: InviteOrderPublishLogic,
    private readonly route: Pick<Route, 'close'>,
  ) {
    super()
  }

  protected override onInit(): void {
    void this.loadInitial()
  }

  get coupons(): InviteOrderCouponPreviewResp {
    return (this.publisher.confirmPreview ?? this.args.preview).couponPreview
  }

  loadInitial = async (): Promise<void> => {
    if (this.loading) return
    const hadCoupons = this.coupons.hasCoupons
    this.loading = true
    if (hadCoupons) this.setIdle()
    else this.setBusy()
    try {
      await this.publisher.preview()
      this.#showCoupons()
    } catch (error) {
      if (!hadCoupons) this.setFailed(error, '加载优惠券失败')
      else if (this.isAlive) this.toastError(error, '刷新优惠券失败，请稍后重试')
    } finally {
      this.loading = false
    }
  }

  #showCoupons(): void {
    if (this.coupons.hasCoupons) this.setIdle()
    else this.setEmpty()
  }

  /** Without an id no coupon is used. The page that shows the price follows by itself. */
  selectCoupon(id?: string): void {
    if (this.loading || !this.isAlive) return
    void this.publisher.chooseConfirmCoupon(id)
    this.route.close(true)
  }
}
