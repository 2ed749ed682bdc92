import {
  anyText,
  by,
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
import { byText, firstText, type JsonMap, plainTruth, readTruth } from '../../lib_base/util/record_reader'
import { InviteOrderCouponPreviewResp } from './invite_order_coupon_models'
import { InviteGenderRequirement, InviteOrderStatus, InvitePricingScope } from './invite_order_models'
import { InviteOrderPublishTips } from './invite_order_publish_tips_models'

/** Yes unless the back end says something else. */
const unlessDenied = () => by((value) => value === undefined || readTruth(value, false, byText(plainTruth)))

/** The rules of publishing and withdrawing. */
export class InvitePublishRuleConfig extends jsonRecord({
  maxQuantity: int().or(1),
  maxRemarkLength: int().or(40),
  /** The time to choose a companion. What was frozen goes back when nobody was chosen. */
  selectTimeoutSeconds: int().or(900),
  cancelLimitPerDay: int().or(3),
  /** Withdrawing after a long wait for fewer bids than that doesn't count. */
  cancelFreeBidThreshold: int().or(5),
  cancelFreeWaitSeconds: int().or(420),
  /** Who lets an order time out can't publish again that day. */
  sameDayForbidden: truthBy(byText(plainTruth)),
}) {}

/** What a publisher may offer for one unit. */
export class InvitePriceOption extends jsonRecord({
  id: text(),
  ownerType: member(InvitePricingScope, 'levelTwo'),
  ownerId: text(),
  diamondAmount: int(),
  displayText: text(),
  isDefault: truthBy(byText(plainTruth)),
  enabled: unlessDenied(),
}) {
  get priceText(): string {
    return firstText(this.displayText, `${this.diamondAmount}钻`)
  }
}

export class InviteOrderLevelTwoOption extends jsonRecord({
  levelTwoId: text(),
  skillId: text(),
  skillName: text(),
  levelOneId: text(),
  levelOneName: text(),
  levelTwoName: text(),
  priceOptions: records(InvitePriceOption),
  description: text(),
  enabled: unlessDenied(),
}) {}

export class InviteOrderLevelOneOption extends jsonRecord({
  levelOneId: text(),
  levelOneName: text(),
  levelTwoOptions: records(InviteOrderLevelTwoOption),
}) {}

/** What a skill and its two levels are called. */
const skillFields = {
  skillId: text(),
  skillName: text(),
  displayName: anyText('skillDisplayName', 'skillName'),
  skillTagLabel: text(),
  skillCategoryName: text(),
  levelOneLabel: text().or('一级分类'),
  levelTwoLabel: text().or('二级分类'),
}

/** A skill that can be asked for. */
export class InviteOrderSkillOption extends jsonRecord({
  ...skillFields,
  levelOneOptions: records(InviteOrderLevelOneOption),
}) {}

/** The publisher's choice, for the page that confirms it. */
export class InviteOrderSelectionSnapshot extends jsonRecord({
  ...skillFields,
  levelOneId: text().optional,
  levelOneName: text(),
  levelTwoId: text().optional,
  levelTwoName: text(),
  pricingScope: member(InvitePricingScope, 'levelTwo'),
  priceOption: from(({ priceOption }) => InvitePriceOption.fromJson(priceOption)),
}) {}

/** All that can be asked for now, and by which rules. */
export class InviteOrderFormConfigResp extends jsonRecord({
  skills: records(InviteOrderSkillOption),
  ruleConfig: from(({ ruleConfig }) => InvitePublishRuleConfig.fromJson(ruleConfig)),
  remainingDiamonds: int(),
  publishAllowed: unlessDenied(),
  /** Why nothing can be published, where that isn't allowed. */
  blockReason: text(),
  defaultGenderRequirement: member(InviteGenderRequirement, 'unlimited'),
  publishTips: from(({ publishTips }) => InviteOrderPublishTips.fromJson(publishTips)),
}) {}

/** What somebody wants to publish. The price is told only by the id of its option. */
export interface InviteOrderPreviewReq {
  readonly skillId: string
  readonly levelOneId: string
  readonly levelTwoId: string
  readonly priceOptionId: string
  readonly quantity: number
  readonly genderRequirement: InviteGenderRequirement
  readonly useCoupon: boolean
  readonly remark?: string
  readonly selectedCouponId?: string
}

export const InviteOrderPreviewReq = {
  toJson: (wish: InviteOrderPreviewReq): JsonMap => ({
    skillId: wish.skillId.trim(),
    ...unlessBlank({ levelOneId: wish.levelOneId, levelTwoId: wish.levelTwoId }),
    priceOptionId: wish.priceOptionId.trim(),
    quantity: Math.max(1, wish.quantity),
    genderRequirement: InviteGenderRequirement[wish.genderRequirement],
    useCoupon: wish.useCoupon,
    ...unlessBlank({ remark: wish.remark, selectedCouponId: wish.selectedCouponId }),
  }),
}

export interface InviteOrderCreateReq extends InviteOrderPreviewReq {
  /** A request that comes again with the same id publishes nothing new. */
  readonly clientRequestId: string
}

export const InviteOrderCreateReq = {
  toJson: (wish: InviteOrderCreateReq): JsonMap => ({
    ...InviteOrderPreviewReq.toJson(wish),
    ...unlessBlank({ clientRequestId: wish.clientRequestId }),
  }),
}

/** What publishing would cost now. Amounts are diamonds. */
export class InviteOrderPreviewResp extends jsonRecord({
  priceOption: from(({ priceOption }) => InvitePriceOption.fromJson(priceOption)),
  pricingScope: member(InvitePricingScope, 'levelTwo'),
  quantity: int().or(1),
  /** What will be frozen. */
  totalDiamondAmount: int(),
  balanceEnough: truthBy(byText(plainTruth)),
  availableDiamondBalance: whole().optional,
  selectTimeoutSeconds: int().or(900),
  remark: text(),
  tipText: text(),
  /** Before the coupon. */
  originDiamondAmount: whole('originDiamondAmount', 'originalDiamondAmount').optional,
  couponDiscountAmountDiamond: int('couponDiscountAmountDiamond', 'discountAmountDiamond'),
  appliedCouponId: text('appliedCouponId', 'selectedCouponId').optional,
  couponPreview: from(({ couponPreview }) => InviteOrderCouponPreviewResp.fromJson(couponPreview)),
  orderConfirmTips: texts(),
}) {}

export class InviteOrderCreateResp extends jsonRecord({
  orderId: text('orderId', 'inviteOrderId'),
  frozenDiamondAmount: int(),
  /** A repeated request answers with the order of the first one, which may have ended by now. */
  status: member(InviteOrderStatus, 'published'),
  expireAt: text(),
}) {}
