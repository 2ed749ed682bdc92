import { record } from '../../lib_base/util/record'
import type { CompanionSkillContentDraft, CompanionSkillLevelOption } from './companion_skill_content_draft'
import type { CompanionSkillDetailResp } from './companion_skill_detail_resp'
import type {
  CompanionSkillPriceOption,
  CompanionSkillServiceItemDraft,
} from './companion_skill_service_item_draft'
import type { CompanionUnitTemplateOption } from './companion_unit_template_option'

interface SkillIds {
  readonly companionSkillId: string
  readonly catalogSkillId: string
}

/** These pages work on what their opener hands them: a link, which has only texts, leads to none of them. */
const accept = <T extends SkillIds>(args: unknown, Args: new (fields: never) => T): T | undefined =>
  args instanceof Args && args.companionSkillId.trim() !== '' && args.catalogSkillId.trim() !== ''
    ? args
    : undefined

/** What "/companion/skill-management/detail" shows. */
export class CompanionSkillDetailArgs extends record<
  SkillIds & {
    /** A skill that the back end doesn't know yet. Without it, the page loads the skill. */
    readonly draftDetail?: CompanionSkillDetailResp
  }
>() {
  static draft = (draftDetail: CompanionSkillDetailResp) =>
    new CompanionSkillDetailArgs({
      companionSkillId: draftDetail.id,
      catalogSkillId: draftDetail.catalogSkillId,
      draftDetail,
    })

  static tryParse(args: unknown): CompanionSkillDetailArgs | undefined {
    const accepted = accept(args, CompanionSkillDetailArgs)
    const draft = accepted?.draftDetail
    const isOther =
      draft &&
      (draft.id.trim() !== accepted.normalizedCompanionSkillId ||
        draft.catalogSkillId.trim() !== accepted.normalizedCatalogSkillId)
    return isOther ? undefined : accepted
  }

  get normalizedCompanionSkillId(): string {
    return this.companionSkillId.trim()
  }

  get normalizedCatalogSkillId(): string {
    return this.catalogSkillId.trim()
  }
}

/** What "/companion/skill-management/detail/intro-level" edits. */
export class CompanionSkillIntroLevelArgs extends record<
  SkillIds & {
    readonly content: CompanionSkillContentDraft
    readonly skillLevelOptions: readonly CompanionSkillLevelOption[]
  }
>() {
  static tryParse = (args: unknown) => accept(args, CompanionSkillIntroLevelArgs)
}

/** What "/companion/skill-management/detail/service-setting" edits. */
export class CompanionSkillServiceSettingArgs extends record<
  SkillIds & {
    /** '' for a new service. */
    readonly serviceItemId: string
    readonly serviceItem?: CompanionSkillServiceItemDraft
    readonly skillPriceOptions: readonly CompanionSkillPriceOption[]
    readonly unitTemplateOptions: readonly CompanionUnitTemplateOption[]
    /** Where a new service stands, from 1. */
    readonly nextSortOrder: number
  }
>() {
  static tryParse = (args: unknown) => accept(args, CompanionSkillServiceSettingArgs)

  get normalizedServiceItemId(): string {
    return this.serviceItemId.trim()
  }
}
