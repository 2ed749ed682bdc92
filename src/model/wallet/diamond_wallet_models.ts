/*
 * Reads the diamond wallet page: the tiers on sale, the ways to pay for them and today's limit.
 * Texts and figures that the back end leaves out are worked out from the raw JSON while a record
 * is being read. Afterwards a tier answers which kinds of payment it takes and which route to use,
 * and the limit weighs a tier by its total with the gift.
 */
import { by, from, int, jsonRecord, readAs, records, text, truthBy } from '../../lib_base/util/json_record'
import {
  asList,
  asMap,
  byText,
  firstText,
  type JsonMap,
  plainTruth,
  readInt,
  readOptionalInt,
  readText,
  readTruth,
} from '../../lib_base/util/record_reader'
import { type DiamondPayType, readDiamondPayType } from './diamond_order'

const flag = byText(plainTruth)
/**
 * An empty id becomes undefined, so a missing id looks the same whichever key was tried.
 */
const appleProductId = from(
  (json) =>
    firstText(
      json.appleProductId,
      json.apple_product_id,
      json.appStoreProductId,
      json.app_store_product_id,
    ) || undefined,
)

/** One way of paying for one tier; a tier may have several of the same kind. */
export class DiamondPaymentRouteItem extends jsonRecord({
  routeId: text(),
  payType: by(readDiamondPayType),
  appleProductId,
  isDefault: truthBy(flag),
}) {}

/** So many diamonds for so much money. */
export class DiamondRechargeProductItem extends jsonRecord({
  productId: text(),
  diamondAmount: int(),
  giftDiamondAmount: int(),
  priceYuanText: from((json) => readText(json.priceYuanText) || yuanText(readInt(json.priceFen))),
  tagText: from(readTagText),
  tagType: text(),
  isFirstRechargeOffer: truthBy(flag),
  appleProductId,
  payTypes: from((json): readonly DiamondPayType[] =>
    asList(json.payTypes)
      .map(readDiamondPayType)
      .filter((payType) => payType !== 'unknown'),
  ),
  paymentRoutes: records(DiamondPaymentRouteItem),
}) {
  get totalDiamonds(): number {
    return this.diamondAmount + this.giftDiamondAmount
  }

  /** In the order in which the back end prefers them, however it names them. */
  get allPayTypes(): readonly DiamondPayType[] {
    // The Set keeps the first place of each kind, so payTypes come before kinds known from routes
    // alone. Routes may hold 'unknown', hence the filter.
    const types = [...this.payTypes, ...this.paymentRoutes.map(({ payType }) => payType)]
    return [...new Set(types)].filter((payType) => payType !== 'unknown')
  }

  /**
   * Once there are routes, they alone decide, and a kind named just in payTypes isn't supported.
   */
  supportsPayType(payType: DiamondPayType): boolean {
    if (this.paymentRoutes.length === 0) return this.payTypes.includes(payType)
    return this.paymentRoutes.some((route) => route.payType === payType)
  }

  resolveRouteForPayType(
    payType: DiamondPayType | undefined,
    preferredRouteId?: string,
  ): DiamondPaymentRouteItem | undefined {
    // Without a kind, this looks among routes of unknown kind, not among all of them;
    // resolveDefaultRoute does the latter.
    const routes = this.paymentRoutes.filter((route) => route.payType === (payType ?? 'unknown'))
    return preferred(routes, preferredRouteId)
  }

  resolveDefaultRoute(preferredRouteId?: string): DiamondPaymentRouteItem | undefined {
    return preferred(this.paymentRoutes, preferredRouteId)
  }
}

/**
 * Tries the wanted id, then the default, then the first route. An id that is no longer offered
 * isn't an error: 'r9' among r1 and the default r2 gives r2. Undefined comes back only for an
 * empty list.
 */
function preferred(
  routes: readonly DiamondPaymentRouteItem[],
  routeId = '',
): DiamondPaymentRouteItem | undefined {
  const wanted = routeId.trim()
  const found = wanted === '' ? undefined : routes.find((route) => route.routeId === wanted)
  return found ?? routes.find(({ isDefault }) => isDefault) ?? routes[0]
}

/**
 * A written tag wins over the first-recharge badge, which wins over the gift. It reads the raw
 * JSON because the record doesn't exist yet.
 */
function readTagText(json: JsonMap): string {
  const tag = readText(json.tagText)
  if (tag !== '') return tag
  if (readTruth(json.isFirstRechargeOffer, false, flag)) return '首充优惠'
  const gift = readInt(json.giftDiamondAmount)
  return gift < 1 ? '' : `多送${gift}钻`
}

/**
 * 600 fen gives '6', 650 gives '6.50' and 1 gives '0.01'.
 */
const yuanText = (fen: number): string => (fen / 100).toFixed(fen % 100 === 0 ? 0 : 2)

export class DiamondPaymentMethodItem extends jsonRecord({
  payType: by(readDiamondPayType),
  displayName: text(),
  icon: text(),
}) {}

/** How much somebody may still buy today. */
export class DiamondRechargeLimitInfo extends jsonRecord({
  enabled: truthBy(flag).or(true),
  remainingDiamond: from((json) => readOptionalInt(json.remainingDiamond) ?? remainingToday(json)),
  limitTip: text().or('日累计充值不得超过 5000，您已达到该上限。如有疑问，请联系客服。'),
}) {
  /** What comes on top as a gift counts too. */
  exceeds(product: DiamondRechargeProductItem): boolean {
    // An exact fit is allowed: with 601 left, a tier of 600 plus a gift of 1 doesn't exceed.
    return this.enabled && this.remainingDiamond < product.totalDiamonds
  }
}

function remainingToday(json: JsonMap): number {
  const limit = readInt(json.dailyLimitDiamond, 5000)
  // A limit of 3000 with 3500 recharged would give -500, so it stops at 0. The inner bound keeps a
  // negative recharged amount from raising the rest above the limit.
  return Math.max(0, Math.min(limit, limit - readInt(json.todayRechargedDiamond)))
}

/**
 * A missing rechargeLimit is read from an empty map, so the page still has an enabled limit with
 * 5000 left. A blank defaultPayType is undefined, while an unrecognised one is 'unknown'.
 */
export class DiamondWalletPageResp extends jsonRecord({
  /** Absent when the answer doesn't say. */
  availableDiamonds: int().optional,
  rechargeProducts: records(DiamondRechargeProductItem),
  defaultProductId: text().optional,
  paymentMethods: records(DiamondPaymentMethodItem),
  defaultPayType: from((json) =>
    readText(json.defaultPayType) === '' ? undefined : readDiamondPayType(json.defaultPayType),
  ),
  defaultRouteId: text().optional,
  agreementUrl: text(),
  riskTips: text(),
  rechargeLimit: from((json) => readAs(DiamondRechargeLimitInfo, asMap(json.rechargeLimit))),
  recordEntryEnabled: truthBy(flag).or(true),
}) {}
