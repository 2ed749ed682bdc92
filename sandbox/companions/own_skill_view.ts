/*
 * Shapes a companion's skills into the replies that the app gets. A skill can hold two offers, the
 * published one and a draft, and the list and the edit form prefer opposite ones. Both start from
 * the same head, and the edit form and the empty template share the same options to choose from.
 * The functions only read what they are given and the catalogue, and change nothing.
 */
import { localTime } from '../core/local_time'
import { type CatalogueSkill, findSkill, groupOf, levelsFor } from '../skills/catalogue'
import {
  firstOrderDiscounts,
  giftCounts,
  MAX_BONUS_RULES,
  priceTiers,
  reachCounts,
} from '../skills/price_tiers'
import { unitsFor } from '../skills/unit_templates'
import { type CompanionSkill, cheapestItem, type SkillOffer, unitName } from './companions'

/** A row in a companion's list of skills. Shows what is sold or, before the first approval, the draft. */
export function showOwnSkill(skill: CompanionSkill): object {
  // What is sold wins, so a draft with changes to a published skill stays out of the list. A skill
  // with neither offer still gives a row, with a count of 0 and no price.
  const offer = skill.published ?? skill.draft
  const cheapest = offer && cheapestItem(offer)
  return {
    ...head(skill),
    minUnitPrice: cheapest?.unitPrice,
    minUnitTemplateName: cheapest && unitName(cheapest),
    serviceItemCount: offer?.serviceItems.length ?? 0,
    skillLevelId: offer?.levelId,
    skillLevelName: levelName(skill.skillId, offer?.levelId),
    description: offer?.introduction,
    voiceIntroUrl: offer?.voiceUrl,
  }
}

/** The same skill with all that its companion can change. Shows the draft or, without one, what is sold. */
export function showSkillToEdit(skill: CompanionSkill, gender: string): object {
  // The other way round than in showOwnSkill: a companion who has begun to change a sold skill
  // goes on with the draft.
  const offer = skill.draft ?? skill.published
  // Without an offer the second spread adds nothing, and head and options remain. A time of 0
  // means not yet and is sent as an empty text, not as a day in 1970.
  return {
    ...head(skill),
    ...(offer && showOffer(offer, skill.skillId)),
    ...options(skill.skillId, gender),
    lastSubmittedAt: skill.submittedAt ? localTime(skill.submittedAt) : '',
    lastApprovedAt: skill.approvedAt ? localTime(skill.approvedAt) : '',
  }
}

/** The empty form for a skill that the companion doesn't offer yet. */
export const showTemplate = (skill: CatalogueSkill, gender: string): object => ({
  ...showCatalogueSkill(skill.id),
  visibilityStatus: 'OFF_SHELF',
  acceptOrderStatus: 'AVAILABLE',
  contentReviewStatus: 'DRAFT',
  ...options(skill.id, gender),
})

export const showPriceTiers = () =>
  priceTiers.map(({ id, diamonds, isDefault }) => ({
    id,
    diamondAmount: diamonds,
    displayText: `${diamonds}钻`,
    isDefault,
  }))

/**
 * A new skill begins with isOnShelf set, but is shown as OFF_SHELF until it has a published offer,
 * because buyers have nothing to order before that.
 */
const head = (skill: CompanionSkill) => ({
  id: skill.id,
  ...showCatalogueSkill(skill.skillId),
  visibilityStatus: skill.published && skill.isOnShelf ? 'ON_SHELF' : 'OFF_SHELF',
  acceptOrderStatus: skill.acceptsOrders ? 'AVAILABLE' : 'UNAVAILABLE',
  contentReviewStatus: skill.reviewStatus,
  lastReviewRemark: skill.reviewRemark,
})

const showCatalogueSkill = (skillId: string) => {
  // For an id that the catalogue lacks, name and icon stay undefined instead of the lookup
  // throwing.
  const { name, iconUrl } = findSkill(skillId) ?? {}
  return { catalogSkillId: skillId, categoryId: groupOf(skillId)?.id, skillName: name, iconUrl }
}

const levelName = (skillId: string, levelId?: string) =>
  findSkill(skillId)?.levels.find(({ id }) => id === levelId)?.name

/**
 * The item ids go out here and come back with the form, where readServiceItems uses them to
 * recognise known services. A first-order discount of 0 is sent as null.
 */
const showOffer = (offer: SkillOffer, skillId: string) => ({
  content: {
    skillLevelId: offer.levelId,
    skillLevelName: levelName(skillId, offer.levelId),
    description: offer.introduction,
    levelScreenshotUrls: offer.screenshotUrls,
    voiceIntroUrl: offer.voiceUrl,
    voiceDurationSeconds: offer.voiceSeconds,
  },
  serviceItems: offer.serviceItems.map((item, at) => ({
    id: item.id,
    name: item.name,
    description: item.description,
    skillPriceOptionId: item.priceTierId,
    unitPrice: item.unitPrice,
    unitTemplateId: item.unitId,
    unitTemplateName: unitName(item),
    sortOrder: at + 1,
  })),
  promotionConfig: {
    firstOrderDiscountAmount: offer.firstOrderDiscount || null,
    bonusRules: offer.bonusRules,
  },
})

/**
 * The levels come from the same lookup by skill and gender that readOffer checks against, so the
 * form offers the levels that a submit accepts for that gender.
 */
const options = (skillId: string, gender: string) => ({
  promotionOptions: {
    firstOrderDiscountAmounts: firstOrderDiscounts,
    bonusReachCounts: reachCounts,
    bonusGiftCounts: giftCounts,
    maxBonusRuleCount: MAX_BONUS_RULES,
  },
  skillLevelOptions: levelsFor(skillId, gender),
  skillPriceOptions: showPriceTiers(),
  unitTemplateOptions: unitsFor(findSkill(skillId)?.unit),
})
