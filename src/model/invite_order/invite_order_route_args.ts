import { from, int, jsonRecord, member, text } from '../../lib_base/util/json_record'
import { asMap, readOptionalText, readText } from '../../lib_base/util/record_reader'
import { InviteGenderRequirement } from './invite_order_models'
import {
  InviteOrderPreviewResp,
  InviteOrderSelectionSnapshot,
  InvitePublishRuleConfig,
} from './invite_order_publish_models'

/** What "/invite-order/create" begins with. */
export interface InviteOrderRouteArgs {
  readonly initialSkillId?: string
  readonly initialLevelOneId?: string
  readonly initialLevelTwoId?: string
  /** Where it was opened from, for the statistics. */
  readonly source?: string
}

export const InviteOrderRouteArgs = {
  fromRaw(args: unknown): InviteOrderRouteArgs {
    const map = asMap(args)
    return {
      initialSkillId: readOptionalText(map.initialSkillId),
      initialLevelOneId: readOptionalText(map.initialLevelOneId),
      initialLevelTwoId: readOptionalText(map.initialLevelTwoId),
      source: readText(map.source),
    }
  },
}

/** Which order "/invite-order/detail" shows. */
export interface InviteOrderDetailRouteArgs {
  readonly inviteOrderId: string
}

export const InviteOrderDetailRouteArgs = {
  /** Nothing without an order. */
  tryParse(args: unknown): InviteOrderDetailRouteArgs | undefined {
    const inviteOrderId = readText(asMap(args).inviteOrderId)
    return inviteOrderId === '' ? undefined : { inviteOrderId }
  },
}

const preview = from(({ preview }) => InviteOrderPreviewResp.fromJson(preview))

/**
 * The publish page shares its controller with the pages on which its order is confirmed, under this tag: another publish
 * page may lie above it with an order of its own.
 */
const publishTag = text()

/** What "/invite-order/confirm" is about to publish. */
export class InviteOrderConfirmRouteArgs extends jsonRecord({
  preview,
  selection: from(({ selection }) => InviteOrderSelectionSnapshot.fromJson(selection)),
  genderRequirement: member(InviteGenderRequirement, 'unlimited'),
  ruleConfig: from(({ ruleConfig }) => InvitePublishRuleConfig.fromJson(ruleConfig)),
  /** As the publish page knows it; the preview may know better. */
  remainingDiamonds: int(),
  publishTag,
}) {
  /** Nothing unless skill and price are chosen. */
  static tryParse(args: unknown): InviteOrderConfirmRouteArgs | undefined {
    const parsed =
      args instanceof InviteOrderConfirmRouteArgs ? args : InviteOrderConfirmRouteArgs.fromJson(args)
    return parsed.selection.skillId.trim() && parsed.preview.priceOption.id.trim() ? parsed : undefined
  }
}

/** Whose coupons "/invite-order/coupon" offers. */
export class InviteOrderCouponRouteArgs extends jsonRecord({ preview, publishTag }) {
  /** Nothing without a price. */
  static tryParse(args: unknown): InviteOrderCouponRouteArgs | undefined {
    const parsed =
      args instanceof InviteOrderCouponRouteArgs ? args : InviteOrderCouponRouteArgs.fromJson(args)
    return parsed.preview.priceOption.id.trim() ? parsed : undefined
  }
}
