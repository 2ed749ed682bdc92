/*
 * Reads one of a companion's skills with its editable parts and the choices for them, and builds
 * the same record for a skill not yet saved. Missing content, promotion or options are read from
 * {}, so their own defaults apply. Service items are joined with the price options of the same
 * JSON while reading. The update request picks its three parts from the record's type.
 */
import { asRecord, asRecords, by, from, jsonRecord, text } from '../../lib_base/util/json_record'
import { CompanionSkillContentDraft, CompanionSkillLevelOption } from './companion_skill_content_draft'
import {
  CompanionSkillPromotionDraft,
  CompanionSkillPromotionOptions,
} from './companion_skill_promotion_draft'
import {
  CompanionSkillPriceOption,
  CompanionSkillServiceItemDraft,
} from './companion_skill_service_item_draft'
import {
  readCompanionAcceptOrderStatus,
  readCompanionSkillContentReviewStatus,
  readCompanionSkillVisibilityStatus,
} from './companion_status'
import { CompanionUnitTemplateOption } from './companion_unit_template_option'

/**
 * Shared by the price list itself and by the service items. It must stand above the class, whose
 * field readers are set up as soon as the module loads.
 */
const readPriceOptions = asRecords(CompanionSkillPriceOption)

/** A companion's own skill, with all that can be edited and what may be chosen for it. */
export class CompanionSkillDetailResp extends jsonRecord({
  id: text(),
  catalogSkillId: text(),
  /** The group that the catalogue has it in. */
  categoryId: text(),
  skillName: text(),
  iconUrl: text(),
  visibilityStatus: by(readCompanionSkillVisibilityStatus),
  acceptOrderStatus: by(readCompanionAcceptOrderStatus),
  contentReviewStatus: by(readCompanionSkillContentReviewStatus),
  content: by((value) => asRecord(CompanionSkillContentDraft)(value ?? {})),
  serviceItems: from((json) => {
    // An item needs the price options beside it to get its price text, so this field reads the
    // whole JSON instead of its own key. The prices are read here once more because
    // `skillPriceOptions` is a separate field.
    const prices = readPriceOptions(json.skillPriceOptions)
    const items = asRecords(CompanionSkillServiceItemDraft)(json.serviceItems)
    return items.map((item) => item.withPriceText(prices))
  }),
  promotionConfig: by((value) => asRecord(CompanionSkillPromotionDraft)(value ?? {})),
  promotionOptions: by((value) => asRecord(CompanionSkillPromotionOptions)(value ?? {})),
  skillLevelOptions: by(asRecords(CompanionSkillLevelOption)),
  skillPriceOptions: by(readPriceOptions),
  unitTemplateOptions: by(asRecords(CompanionUnitTemplateOption)),
  lastReviewRemark: text(),
  lastSubmittedAt: text(),
  lastApprovedAt: text(),
}) {
  /** A skill that the back end doesn't know yet. */
  static draft(skill: Omit<CompanionSkillDetailFields, keyof typeof notReviewed>): CompanionSkillDetailResp {
    // `notReviewed` is spread last, so its values win even if the object passed in carries review
    // fields at run time.
    return new CompanionSkillDetailResp({ ...skill, ...notReviewed })
  }
}

/**
 * Taken from the constructor, so that `draft` asks for a new field as soon as the record gets one.
 */
type CompanionSkillDetailFields = ConstructorParameters<typeof CompanionSkillDetailResp>[0]

/**
 * `as const` keeps 'draft' a literal type instead of a plain string. A field added here is no
 * longer asked of the callers of `draft`.
 */
const notReviewed = {
  contentReviewStatus: 'draft',
  lastReviewRemark: '',
  lastSubmittedAt: '',
  lastApprovedAt: '',
} as const

/** What a companion has changed of a skill. */
export type UpdateCompanionSkillDetailReq = Pick<
  CompanionSkillDetailResp,
  'content' | 'serviceItems' | 'promotionConfig'
>
