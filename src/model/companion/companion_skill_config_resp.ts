import { int, jsonRecord, recordsOrFail, text, texts } from '../../lib_base/util/json_record'
import { CompanionSkillLevelOption } from './companion_skill_content_draft'
import { CompanionSkillPriceOption } from './companion_skill_service_item_draft'

/** What an applicant chooses from for the first skill, and what the application must say. */
export class CompanionSkillConfigResp extends jsonRecord({
  skillLevelOptions: recordsOrFail(CompanionSkillLevelOption),
  skillPriceOptions: recordsOrFail(CompanionSkillPriceOption),
  defaultSkillName: text(),
  allowedUnitTemplateIds: texts(),
  defaultUnitTemplateId: text(),
  skillIntroMinLength: int().or(30),
  skillIntroMaxLength: int().or(250),
  voiceIntroMinSeconds: int().or(7),
  personalProfileRequiredFields: texts(),
}) {}
