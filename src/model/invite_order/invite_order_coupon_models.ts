import { OrderQuoteCouponPreviewResp } from '../order/order_quote_models'

/** Which of the publisher's coupons fit an order, and which don't: told as for any other order. */
export class InviteOrderCouponPreviewResp extends OrderQuoteCouponPreviewResp {
  get hasCoupons(): boolean {
    return this.availableCoupons.length + this.unavailableCoupons.length > 0
  }

  findById(couponId = ''): InviteOrderCouponPreviewItemResp | undefined {
    const wanted = couponId.trim()
    if (wanted === '') return undefined
    return [...this.availableCoupons, ...this.unavailableCoupons].find(({ id }) => id === wanted)
  }
}

export type InviteOrderCouponPreviewItemResp = OrderQuoteCouponPreviewResp['availableCoupons'][number]
