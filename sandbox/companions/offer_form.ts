/*
 * Turns the form that a companion submits for a skill into a typed SkillOffer, or throws a 400
 * with a message for the user. All fields are read first, and the helpers for service items and
 * bonus rules check their parts while doing so, so their errors come before those about level,
 * introduction, files and discount. Prices come from the price tiers and not from the form.
 * Nothing is stored here.
 */
import { randomUUID } from 'node:crypto'
import { countCharacters, isLongerThan } from '../../src/lib_base/util/characters'
import {
  asMap,
  type JsonMap,
  readInt,
  readRecords,
  readText,
  readTextList,
} from '../../src/lib_base/util/record_reader'
import { ApiError } from '../core/api'
import { isOwnFile } from '../core/own_files'
import { findSkill, levelsFor } from '../skills/catalogue'
import {
  firstOrderDiscounts,
  giftCounts,
  MAX_BONUS_RULES,
  priceTiers,
  reachCounts,
} from '../skills/price_tiers'
import { unitsFor } from '../skills/unit_templates'
import {
  type BonusRule,
  type CompanionSkill,
  cheapestItem,
  type ServiceItem,
  type SkillOffer,
} from './companions'

/**
 * These limits also feed the configuration that the app gets. The messages in readOffer repeat the
 * numbers as text, so both must change together.
 */
export const introductionLimits = { min: 30, max: 250 }
export const voiceLimits = { min: 7, max: 15 }

function check(isRight: boolean, otherwise: string): void {
  if (!isRight) throw new ApiError(400, otherwise)
}

interface Limits {
  readonly min: number
  readonly max: number
}

const isWithin = (value: number, { min, max }: Limits) => value >= min && value <= max
const isLengthWithin = (text: string, { min, max }: Limits) =>
  !isLongerThan(text, max) && countCharacters(text) >= min

/** What a companion of that gender wants to offer. Refuses what the platform doesn't allow. */
export function readOffer(form: JsonMap, skill: CompanionSkill, gender: string): SkillOffer {
  const offer: SkillOffer = {
    levelId: readText(form.skillLevelId),
    introduction: readText(form.description),
    screenshotUrls: readTextList(form.levelScreenshotUrls),
    voiceUrl: readText(form.voiceIntroUrl),
    voiceSeconds: readInt(form.voiceDurationSeconds),
    serviceItems: readServiceItems(form.serviceItems, skill),
    firstOrderDiscount: readInt(asMap(form.promotionConfig).firstOrderDiscountAmount),
    bonusRules: readBonusRules(asMap(form.promotionConfig).bonusRules),
  }
  const { levelId, introduction, screenshotUrls, voiceUrl, voiceSeconds, firstOrderDiscount } = offer
  check(
    levelsFor(skill.skillId, gender).some(({ id }) => id === levelId),
    '请选择技能等级',
  )
  check(isLengthWithin(introduction, introductionLimits), '技能介绍需要30到250个字')
  check(screenshotUrls.length > 0 && screenshotUrls.every(isOwnFile), '请上传等级截图')
  check(isOwnFile(voiceUrl) && isWithin(voiceSeconds, voiceLimits), '请录制7到15秒的语音介绍')
  // Zero means no discount, so it is allowed besides the listed amounts.
  check([0, ...firstOrderDiscounts].includes(firstOrderDiscount), '首单优惠金额不在可选范围内')
  const cheapest = cheapestItem(offer)?.unitPrice ?? 0
  // Even the cheapest service must still cost something after the discount: at a lowest price of
  // 10 diamonds, a discount of 10 is refused here and 9 passes.
  check(firstOrderDiscount < cheapest, `首单优惠要低于最便宜的服务（${cheapest}钻）`)
  return offer
}

function readServiceItems(
  list: unknown,
  { skillId, published, draft }: CompanionSkill,
): readonly ServiceItem[] {
  // Items of the draft and of the published offer both count as known, so a service keeps its id
  // whichever of the two the form was filled from.
  const known = [...(draft?.serviceItems ?? []), ...(published?.serviceItems ?? [])]
  const units = unitsFor(findSkill(skillId)?.unit)
  const items = readRecords(list, (json): ServiceItem => {
    const sentId = readText(json.id)
    // The app may go on sending its local id after a submit: local-1 then finds the stored item,
    // which keeps its id instead of becoming a second service.
    const before = known.find(({ id, localId }) => id === sentId || localId === sentId)
    // An unknown id is accepted if it starts with local-, and the item gets a fresh UUID below.
    // Any other unknown id is refused.
    const isNew = !before && sentId.startsWith('local-')
    const tier = priceTiers.find(({ id }) => id === readText(json.skillPriceOptionId))
    const unit = units.find(({ id }) => id === readText(json.unitTemplateId))
    if (!before && !isNew) throw new ApiError(400, '服务不存在，请重新添加')
    if (!tier || !unit) throw new ApiError(400, '请完善服务名称、价格和单位')
    return {
      id: before?.id ?? randomUUID(),
      localId: before ? before.localId : sentId,
      name: readText(json.name),
      description: readText(json.description),
      priceTierId: tier.id,
      unitPrice: tier.diamonds,
      unitId: unit.id,
    }
  })
  check(items.length > 0, '请至少添加一个服务')
  // Two new rows with local-1 would get two different UUIDs, so comparing ids alone would miss the
  // repeat. The local id also reveals a known item that is sent once by each of its two ids.
  check(
    new Set(items.map(({ id, localId }) => localId ?? id)).size === items.length,
    '同一个服务只能提交一次',
  )
  // A name needs at least one character, while a description has no lower limit and may stay
  // empty.
  for (const { name, description } of items) {
    check(isLengthWithin(name, { min: 1, max: 12 }), '服务名称需要1到12个字')
    check(!isLongerThan(description, 150), '服务说明不能超过150个字')
  }
  return items
}

function readBonusRules(list: unknown): readonly BonusRule[] {
  const rules = readRecords(list, (json) => ({
    reachCount: readInt(json.reachCount),
    giftCount: readInt(json.giftCount),
  }))
  // The gift must be smaller than the count that earns it, so 5 for 5 is refused even if both
  // numbers are in the lists.
  const isAllowed = ({ reachCount, giftCount }: BonusRule) =>
    reachCounts.includes(reachCount) && giftCounts.includes(giftCount) && giftCount < reachCount
  check(rules.every(isAllowed), '满赠优惠规则不在可选范围内')
  check(rules.length <= MAX_BONUS_RULES, `满赠优惠最多配置${MAX_BONUS_RULES}条`)
  check(new Set(rules.map(({ reachCount }) => reachCount)).size === rules.length, '满赠优惠门槛不能重复')
  return rules
}
