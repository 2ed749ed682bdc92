import {
  asMap,
  isMap,
  type JsonMap,
  pick,
  plainTruth,
  readInt,
  readRecords,
  readText,
  readTruth,
} from '../../lib_base/util/record_reader'

/** The companion as whoever opens the page knows them. */
export interface OrderConfirmCompanionSnapshot {
  readonly userId: string
  readonly nickname: string
  readonly avatarUrl: string
}

/** A service of the companion that the buyer may choose instead. */
export interface OrderConfirmServiceOption {
  readonly companionSkillId: string
  readonly skillName: string
  readonly skillIconUrl: string
  readonly serviceItemId: string
  readonly serviceItemName: string
  readonly serviceItemDescription: string
  readonly unitPriceDiamond: number
  readonly unitTemplateId: string
  /** What follows the price: "单". */
  readonly unitTemplateName: string
  readonly priceText: string
  readonly promotionText: string
  readonly canOrder: boolean
}

/** What "/orders/confirm" is about to order. */
export interface OrderConfirmRouteArgs {
  readonly companionUserId: string
  readonly companionSkillId: string
  readonly serviceItemId: string
  readonly quantity: number
  readonly companionSnapshot: OrderConfirmCompanionSnapshot
  readonly serviceOptions: readonly OrderConfirmServiceOption[]
}

export const OrderConfirmRouteArgs = {
  /** Nothing unless companion, skill and service are known. */
  tryParse(args: unknown): OrderConfirmRouteArgs | undefined {
    const map = asMap(args)
    const read = {
      companionUserId: readText(map.companionUserId),
      companionSkillId: readText(map.companionSkillId),
      serviceItemId: readText(map.serviceItemId),
      quantity: readInt(map.quantity, 1),
      companionSnapshot: readSnapshot(isMap(map.companionSnapshot) ? map.companionSnapshot : map),
      serviceOptions: readRecords(pick(map, 'serviceOptions', 'orderableServiceOptions'), readOption),
    }
    return read.companionUserId && read.companionSkillId && read.serviceItemId ? read : undefined
  },

  orderableServiceOptions: ({
    serviceOptions,
  }: OrderConfirmRouteArgs): readonly OrderConfirmServiceOption[] =>
    serviceOptions.filter((option) => option.canOrder && option.companionSkillId && option.serviceItemId),
}

const readSnapshot = (map: JsonMap): OrderConfirmCompanionSnapshot => ({
  userId: readText(pick(map, 'userId', 'companionUserId')),
  nickname: readText(pick(map, 'nickname', 'companionNickname')),
  avatarUrl: readText(pick(map, 'avatarUrl', 'companionAvatarUrl')),
})

const readOption = (map: JsonMap): OrderConfirmServiceOption => ({
  companionSkillId: readText(map.companionSkillId),
  skillName: readText(map.skillName),
  skillIconUrl: readText(map.skillIconUrl),
  serviceItemId: readText(pick(map, 'serviceItemId', 'id')),
  serviceItemName: readText(pick(map, 'serviceItemName', 'name')),
  serviceItemDescription: readText(pick(map, 'serviceItemDescription', 'description')),
  unitPriceDiamond: readInt(pick(map, 'unitPriceDiamond', 'priceDiamond', 'unitPrice')),
  unitTemplateId: readText(map.unitTemplateId),
  unitTemplateName: readText(map.unitTemplateName, '单'),
  priceText: readText(map.priceText),
  promotionText: readText(map.promotionText),
  canOrder: readTruth(map.canOrder, true, plainTruth),
})
