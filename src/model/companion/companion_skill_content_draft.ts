import { countCharacters } from '../../lib_base/util/characters'
import { by, int, jsonRecord, member, text } from '../../lib_base/util/json_record'
import { readTextList } from '../../lib_base/util/record_reader'

/** Who may claim a level. */
export const CompanionSkillLevelGenderScope = { male: 'MALE', female: 'FEMALE', all: 'ALL' } as const
export type CompanionSkillLevelGenderScope = keyof typeof CompanionSkillLevelGenderScope

/** How good one can be at a skill. */
export class CompanionSkillLevelOption extends jsonRecord({
  id: text(),
  name: text(),
  genderScope: member(CompanionSkillLevelGenderScope, 'all', 'genderScope', 'gender_scope'),
}) {}

/** How a companion describes a skill: its level, with proof, a text and a voice. */
export class CompanionSkillContentDraft extends jsonRecord({
  skillLevelId: text(),
  skillLevelName: text(),
  description: text(),
  levelScreenshotUrls: by((value) => [...new Set(readTextList(value))] as readonly string[]),
  voiceIntroUrl: text(),
  voiceDurationSeconds: int(),
}) {
  /** Complete enough to be reviewed. */
  get isValid(): boolean {
    const length = countCharacters(this.description.trim())
    return (
      this.skillLevelId.trim() !== '' &&
      this.levelScreenshotUrls.length > 0 &&
      length >= 30 &&
      length <= 250 &&
      this.voiceIntroUrl.trim() !== '' &&
      this.voiceDurationSeconds >= 7 &&
      this.voiceDurationSeconds <= 15
    )
  }

  toSubmitJson() {
    return {
      skillLevelId: this.skillLevelId.trim(),
      description: this.description.trim(),
      levelScreenshotUrls: readTextList(this.levelScreenshotUrls),
      voiceIntroUrl: this.voiceIntroUrl.trim(),
      voiceDurationSeconds: this.voiceDurationSeconds,
    }
  }
}
