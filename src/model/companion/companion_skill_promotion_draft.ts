/*
 * Holds the discounts on a skill and the choices offered for them. Reading drops unusable bonus
 * rules and turns a discount of 0 or less into undefined; `toSubmitJson` filters again and writes
 * null for no discount. The options accept several key names and item shapes, and fall back to
 * built-in lists.
 */
import { by, int, jsonRecord } from '../../lib_base/util/json_record'
import { asList, isMap, pick, readInt, readRecords } from '../../lib_base/util/record_reader'

/** Who orders `reachCount` units gets `giftCount` more. */
export class CompanionSkillBonusRuleDraft extends jsonRecord({ reachCount: int(), giftCount: int() }) {
  get isUsable(): boolean {
    // The gift must be at least 1 and smaller than the order: 3 reached with 2 given is usable, 3
    // with 3 is not. The smallest usable rule is thus 2 with 1.
    return this.giftCount > 0 && this.giftCount < this.reachCount
  }

  toJson() {
    return { reachCount: this.reachCount, giftCount: this.giftCount }
  }
}

/** What a companion takes off the price of a skill. Read from nothing, it is no discount at all. */
export class CompanionSkillPromotionDraft extends jsonRecord({
  /** Diamonds off a buyer's first order. */
  firstOrderDiscountAmount: by((value): number | undefined => Math.max(0, readInt(value)) || undefined),
  bonusRules: by((value): readonly CompanionSkillBonusRuleDraft[] =>
    readRecords(value, (json) => CompanionSkillBonusRuleDraft.fromJson(json)).filter((rule) => rule.isUsable),
  ),
}) {
  /**
   * The flag is no field of the record, so it is split off before the changes go to `super`. It
   * wins over an amount in the same call: 20 together with the flag ends as undefined.
   */
  override copyWith({ clearFirstOrderDiscount, ...changes }: CompanionSkillPromotionChanges): this {
    const copy = super.copyWith(changes)
    if (!clearFirstOrderDiscount) return copy
    return new CompanionSkillPromotionDraft({ ...copy, firstOrderDiscountAmount: undefined }) as this
  }

  /**
   * The rules are filtered again because the constructor and `copyWith` take them unchecked.
   */
  toSubmitJson() {
    const { firstOrderDiscountAmount = 0, bonusRules } = this
    return {
      firstOrderDiscountAmount: firstOrderDiscountAmount > 0 ? firstOrderDiscountAmount : null,
      bonusRules: bonusRules.filter((rule) => rule.isUsable).map((rule) => rule.toJson()),
    }
  }
}

interface CompanionSkillPromotionChanges {
  readonly firstOrderDiscountAmount?: number
  readonly bonusRules?: readonly CompanionSkillBonusRuleDraft[]
  readonly clearFirstOrderDiscount?: boolean
}

/**
 * Where an amount may stand when a list item is an object instead of a bare number.
 */
const amountKeys = ['amount', 'value', 'discountAmount', 'diamondAmount', 'count']

/** The amounts above 0, each once and in order. */
function readAmounts(value: unknown): readonly number[] {
  const amounts = asList(value).map((item) => readInt(isMap(item) ? pick(item, ...amountKeys) : item))
  // [30, 5, 0, 30] becomes [5, 30]. The comparison is needed because a plain sort orders numbers
  // as text, with 30 before 5.
  return [...new Set(amounts)].filter((amount) => amount > 0).sort((a, b) => a - b)
}

/**
 * The usual list steps in as a whole when no amount above 0 is read; it is never mixed with the
 * back end's. It is returned as written, so it must already be in order.
 */
const amounts = (usual: readonly number[], ...keys: readonly string[]) =>
  by(
    (value) => {
      const read = readAmounts(value)
      return read.length > 0 ? read : usual
    },
    ...keys,
  )

/**
 * Both the upper limit and the default.
 */
const MAX_RULES = 3

/** The discounts that a companion may choose from: the usual ones where the back end lists none. */
export class CompanionSkillPromotionOptions extends jsonRecord({
  firstOrderDiscountAmounts: amounts(
    [10, 20, 30, 40, 50],
    'firstOrderDiscountAmounts',
    'firstOrderDiscountOptions',
    'firstOrderOptions',
  ),
  bonusReachCounts: amounts([3, 4, 5, 6, 7], 'bonusReachCounts', 'bonusReachOptions', 'reachCounts'),
  bonusGiftCounts: amounts([1, 2, 3, 4, 5], 'bonusGiftCounts', 'bonusGiftOptions', 'giftCounts'),
  maxBonusRuleCount: by(
    (value) => {
      const count = readInt(value)
      // 2 stays 2, while 0, a missing value and 5 all give 3.
      return count >= 1 && count <= MAX_RULES ? count : MAX_RULES
    },
    'maxBonusRuleCount',
    'maxBonusRules',
  ),
}) {
  bonusGiftCountsForReach(reachCount: number): readonly number[] {
    const counts = this.bonusGiftCounts.filter((count) => count < reachCount)
    // Keeps the choice within what `isUsable` accepts. With gifts [1, 2, 3, 4, 5], a reach of 4
    // offers [1, 2, 3]; with gifts [5] alone, a reach of 3 falls back to [1]. Below 2 no gift can
    // be smaller than the order, so the list stays empty.
    return counts.length > 0 || reachCount < 2 ? counts : [1]
  }
}
