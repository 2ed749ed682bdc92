import { from, int, jsonRecord, readAs, text, texts } from '../../lib_base/util/json_record'
import { readRecords, requireList } from '../../lib_base/util/record_reader'
import { CompanionSkillLevelOption } from './companion_skill_content_draft'
import { CompanionSkillPriceOption } from './companion_skill_service_item_draft'

/** What an applicant chooses from for the first skill, and what the application must say. */
export class CompanionSkillConfigResp extends jsonRecord({
  skillLevelOptions: from((json) =>
    readRecords(requireList(json.skillLevelOptions), (option) => readAs(CompanionSkillLevelOption, option)),
  ),
  skillPriceOptions: from((json) =>
    readRecords(requireList(json.skillPriceOptions), (option) => readAs(CompanionSkillPriceOption, option)),
  ),
  defaultSkillName: text(),
  allowedUnitTemplateIds: texts(),
  defaultUnitTemplateId: text(),
  skillIntroMinLength: int().or(30),
  skillIntroMaxLength: int().or(250),
  voiceIntroMinSeconds: int().or(7),
  personalProfileRequiredFields: texts(),
}) {}
