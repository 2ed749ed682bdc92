/*
 * Turns the back end's JSON for a companion's skill into a skill record and a list of its
 * orderable service items. The level, description, screenshots and voice intro come from the
 * nested `publishedContent` map, the other fields from the skill's top level. Reading the items
 * goes through the skill record first, because its id and its order status are carried over to
 * them.
 */
import { by, from, int, jsonRecord, text, texts, truthBy } from '../../lib_base/util/json_record'
import {
  asMap,
  byText,
  type JsonMap,
  readMember,
  readOptionalInt,
  readRecords,
  readText,
  readTextList,
  strictTruth,
} from '../../lib_base/util/record_reader'
import { CompanionAcceptOrderStatus } from '../companion/companion_status'

const contentOf = (skill: JsonMap) => asMap(skill.publishedContent)

/** A skill as its buyers see it. */
export class CompanionSpaceSkill extends jsonRecord({
  id: text('companionSkillId'),
  skillName: text(),
  iconUrl: text(),
  acceptOrderStatus: by((value) =>
    readMember(value, CompanionAcceptOrderStatus, 'unknown', { byName: true }),
  ),
  serviceItemIds: texts(),
  sortOrder: int(),
  skillLevelName: from((skill) => readText(contentOf(skill).skillLevelName)),
  description: from((skill) => readText(contentOf(skill).description)),
  /** Screenshots that prove the level. */
  levelImageUrls: from((skill) => readTextList(contentOf(skill).levelScreenshotUrls)),
  voiceIntroUrl: from((skill) => readText(contentOf(skill).voiceIntroUrl)),
  voiceDurationSeconds: from((skill) => readOptionalInt(contentOf(skill).voiceDurationSeconds)),
}) {
  /**
   * Nothing but `available` counts as open, so a status that falls back to `unknown` closes the
   * skill too.
   */
  get isAvailable(): boolean {
    return this.acceptOrderStatus === 'available'
  }

  get firstLevelImageUrl(): string {
    return this.levelImageUrls[0] ?? ''
  }
}

/** What can be ordered of a skill, at its own price. */
export class CompanionSpaceServiceItem extends jsonRecord({
  id: text(),
  companionSkillId: text(),
  name: text(),
  description: text(),
  unitPriceDiamond: int('unitPrice'),
  unitTemplateId: text(),
  unitTemplateName: text().or('次'),
  rawPriceText: text('priceText'),
  promotionText: text(),
  orderCountText: text(),
  ratingText: text(),
  bonusText: text(),
  canOrder: truthBy(byText(strictTruth)).or(true),
  isDefault: truthBy(byText(strictTruth)),
  sortOrder: int(),
}) {
  /** The items of a skill as the back end sends it. While the skill is closed, none can be ordered. */
  static ofSkill(skill: JsonMap): readonly CompanionSpaceServiceItem[] {
    const { id, isAvailable } = CompanionSpaceSkill.fromJson(skill)
    return readRecords(skill.serviceItems, (json) => {
      // The skill's id is spread in last, so it wins over a `companionSkillId` that the item
      // brings along.
      const item = CompanionSpaceServiceItem.fromJson({ ...json, companionSkillId: id })
      // An open skill leaves `canOrder` as the item has it; it doesn't reopen an item that was
      // sent as closed.
      return isAvailable ? item : item.copyWith({ canOrder: false })
    })
  }

  get priceText(): string {
    // A price text that was sent wins over the computed one: a price of 30 without a template name
    // gives "30钻/次". Spaces are taken out of either.
    return (this.rawPriceText || `${this.unitPriceDiamond}钻/${this.unitTemplateName}`).replaceAll(' ', '')
  }
}
