import {
  child,
  from,
  int,
  jsonRecord,
  member,
  records,
  text,
  texts,
  truthBy,
  unlessBlank,
  whole,
} from '../../lib_base/util/json_record'
import { byText, type JsonMap, plainTruth } from '../../lib_base/util/record_reader'
import { UnifiedOrderStatus } from './order_list_models'

export const OrderQuoteDiscountType = { none: 'NONE', firstOrder: 'FIRST_ORDER', coupon: 'COUPON' } as const
export type OrderQuoteDiscountType = keyof typeof OrderQuoteDiscountType

/** Who orders `reachCount` units gets `giftCount` more. */
export class OrderQuoteBonusRuleResp extends jsonRecord({ reachCount: int(), giftCount: int() }) {
  get displayText(): string {
    return `满${this.reachCount}赠${this.giftCount}`
  }
}

export class OrderQuoteCouponPreviewItemResp extends jsonRecord({
  id: text(),
  title: text(),
  couponType: text(),
  discountAmountDiamond: int(),
  /** Absent when every order is dear enough. */
  thresholdAmountDiamond: whole().optional,
  scopeText: text(),
  status: text(),
  /** Why it can't be used. */
  reasonCode: text(),
  reasonText: text(),
  expireAt: text(),
}) {}

export class OrderQuoteCouponPreviewResp extends jsonRecord({
  availableCoupons: records(OrderQuoteCouponPreviewItemResp),
  unavailableCoupons: records(OrderQuoteCouponPreviewItemResp),
  bestCouponId: text().optional,
}) {}

/** What an order would cost now. Amounts are whole diamonds. */
export class OrderQuoteResp extends jsonRecord({
  companionSkillId: text(),
  companionUserId: text(),
  catalogSkillId: text(),
  skillName: text(),
  skillIconUrl: text(),
  serviceItemId: text(),
  serviceItemName: text(),
  serviceItemDescription: text(),
  unitPriceDiamond: int(),
  unitTemplateId: text(),
  unitTemplateName: text(),
  quantity: int().or(1),
  /** Units that come free. */
  bonusQuantity: int(),
  totalServiceQuantity: int().or(1),
  bonusRules: records(OrderQuoteBonusRuleResp),
  appliedBonusRule: child(OrderQuoteBonusRuleResp),
  originAmountDiamond: int(),
  firstOrderDiscountAmountDiamond: int(),
  couponDiscountAmountDiamond: int(),
  discountType: member(OrderQuoteDiscountType, 'none'),
  discountAmountDiamond: int(),
  payableAmountDiamond: int(),
  balanceDiamond: int(),
  balanceEnough: truthBy(byText(plainTruth)),
  appliedCouponId: text().optional,
  couponPreview: from(({ couponPreview }) => OrderQuoteCouponPreviewResp.fromJson(couponPreview)),
  orderConfirmTips: texts(),
}) {
  get unitPriceText(): string {
    return `${this.unitPriceDiamond}钻/${this.unitTemplateName}`
  }
}

/** What somebody is about to order. */
export interface OrderQuoteReq {
  readonly companionUserId: string
  readonly companionSkillId: string
  readonly serviceItemId: string
  readonly quantity: number
  readonly selectedCouponId?: string
}

export const OrderQuoteReq = {
  toJson({
    companionUserId,
    companionSkillId,
    serviceItemId,
    quantity,
    selectedCouponId,
  }: OrderQuoteReq): JsonMap {
    return {
      ...unlessBlank({ companionUserId }),
      companionSkillId: companionSkillId.trim(),
      serviceItemId: serviceItemId.trim(),
      quantity: Math.max(1, quantity),
      ...unlessBlank({ selectedCouponId }),
    }
  },
}

/** A created order. */
export class OrderCreateResp extends jsonRecord({
  orderId: text(),
  orderNo: text(),
  payableAmountDiamond: int(),
  balanceAfterDiamond: int(),
  orderStatus: member(UnifiedOrderStatus, 'unknown'),
  payStatus: text(),
  message: text().or('下单成功'),
  createTime: text(),
}) {}
