/*
 * Reads the arguments of the page that confirms an order, and derives the texts and choices it
 * offers. OrderConfirmRouteArgs.tryParse builds the companion's snapshot and the service options
 * from an untyped map, and gives undefined when one of the three required ids is empty. The
 * options are kept as they came; orderableServiceOptions filters them afterwards by isOrderable.
 */
import { int, jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import {
  asMap,
  byText,
  firstText,
  isMap,
  pick,
  plainTruth,
  readInt,
  readRecords,
  readText,
} from '../../lib_base/util/record_reader'

/** The companion as whoever opens the page knows them. */
export class OrderConfirmCompanionSnapshot extends jsonRecord({
  userId: text('userId', 'companionUserId'),
  nickname: text('nickname', 'companionNickname'),
  avatarUrl: text('avatarUrl', 'companionAvatarUrl'),
}) {
  /**
   * One of the three fields is enough, even the bare id.
   */
  get hasDisplayInfo(): boolean {
    return firstText(this.userId, this.nickname, this.avatarUrl) !== ''
  }

  get displayName(): string {
    return firstText(this.nickname, this.userId, '陪玩师')
  }
}

/** A service of the companion that the buyer may choose instead. */
export class OrderConfirmServiceOption extends jsonRecord({
  companionSkillId: text(),
  skillName: text(),
  skillIconUrl: text(),
  serviceItemId: text('serviceItemId', 'id'),
  serviceItemName: text('serviceItemName', 'name'),
  serviceItemDescription: text('serviceItemDescription', 'description'),
  unitPriceDiamond: int('unitPriceDiamond', 'priceDiamond', 'unitPrice'),
  unitTemplateId: text(),
  /** What follows the price. */
  unitTemplateName: text().or('单'),
  priceText: text(),
  promotionText: text(),
  canOrder: truthBy(byText(plainTruth)).or(true),
}) {
  /** It can be ordered now. */
  get isOrderable(): boolean {
    // The flag defaults to true, so the ids are checked too: an option without them couldn't be
    // named in an order.
    return this.canOrder && this.companionSkillId.trim() !== '' && this.serviceItemId.trim() !== ''
  }

  get displayServiceName(): string {
    return firstText(this.serviceItemName, '默认服务')
  }

  get displayPriceText(): string {
    // The server's own text goes first. Without one, a price of 20 and no unit name give "20钻/单".
    // Whitespace inside either text is removed as well, not just at the ends.
    const text = firstText(this.priceText, `${this.unitPriceDiamond}钻/${this.unitTemplateName}`)
    return text.replace(/\s/g, '')
  }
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
    // Without a nested companionSnapshot, the snapshot is read from the arguments themselves,
    // where its second key names apply, such as companionNickname. A missing quantity becomes 1.
    const read = {
      companionUserId: readText(map.companionUserId),
      companionSkillId: readText(map.companionSkillId),
      serviceItemId: readText(map.serviceItemId),
      quantity: readInt(map.quantity, 1),
      companionSnapshot: OrderConfirmCompanionSnapshot.fromJson(
        isMap(map.companionSnapshot) ? map.companionSnapshot : map,
      ),
      serviceOptions: readRecords(pick(map, 'serviceOptions', 'orderableServiceOptions'), (option) =>
        OrderConfirmServiceOption.fromJson(option),
      ),
    }
    // The result is the object itself or undefined, not the empty string that the chain of ids may
    // end in.
    return read.companionUserId && read.companionSkillId && read.serviceItemId ? read : undefined
  },

  orderableServiceOptions: ({
    serviceOptions,
  }: OrderConfirmRouteArgs): readonly OrderConfirmServiceOption[] =>
    serviceOptions.filter(({ isOrderable }) => isOrderable),
}
