/*
 * Reads a companion application from the back end's JSON and flattens the nested snapshot of its
 * first skill. The response class passes the snapshot on to `fromJson`, which takes the price
 * option and unit from a service item and the rest from `content`. An empty snapshot object gives
 * empty texts and 0.
 */
import { by, child, jsonRecord } from '../../lib_base/util/json_record'
import { record } from '../../lib_base/util/record'
import { isMap, readInt, readText, requireList, requireMap } from '../../lib_base/util/record_reader'
import { readCompanionApplicationStatus } from './companion_status'

interface SkillSnapshotFields {
  readonly skillPriceOptionId: string
  readonly unitTemplateId: string
  readonly skillLevelId: string
  readonly description: string
  readonly voiceIntroUrl: string
  readonly voiceDurationSeconds: number
}

/** The first skill as it was applied with. */
export class CompanionApplicationSkillSnapshot extends record<SkillSnapshotFields>() {
  static fromJson(json: Readonly<Record<string, unknown>>): CompanionApplicationSkillSnapshot {
    // Entries that are no objects are passed over. With none left, `service` is undefined and both
    // of its ids become ''.
    const service = requireList(json.serviceItems).find(isMap)
    // Missing or null content counts as empty, but a list in its place throws a TypeError.
    const content = requireMap(json.content ?? {})
    return new CompanionApplicationSkillSnapshot({
      skillPriceOptionId: readText(service?.skillPriceOptionId),
      unitTemplateId: readText(service?.unitTemplateId),
      skillLevelId: readText(content.skillLevelId),
      description: readText(content.description),
      voiceIntroUrl: readText(content.voiceIntroUrl),
      voiceDurationSeconds: readInt(content.voiceDurationSeconds),
    })
  }
}

/** The user's application to become a companion. */
export class CompanionApplicationResp extends jsonRecord({
  applicationStatus: by(readCompanionApplicationStatus),
  defaultSkillSnapshot: child(CompanionApplicationSkillSnapshot),
}) {}
