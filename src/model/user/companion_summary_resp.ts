import { record } from '../../lib_base/util/record'
import { type JsonMap, pick, readText, readTruth } from '../../lib_base/util/record_reader'
import {
  CompanionAcceptOrderStatus,
  CompanionApplicationStatus,
  CompanionOnlineVisibilityStatus,
  readCompanionAcceptOrderStatus,
  readCompanionApplicationStatus,
  readCompanionOnlineVisibilityStatus,
} from '../companion/companion_status'

interface CompanionSummaryFields {
  readonly applicationStatus: CompanionApplicationStatus
  readonly canSwitchPanel: boolean
  readonly onlineVisibilityStatus: CompanionOnlineVisibilityStatus
  readonly acceptOrderStatus: CompanionAcceptOrderStatus
  readonly displayOnlineStatus: string
  readonly primaryCompanionSkillId: string
}

/** The user's standing as a companion. */
export class CompanionSummaryResp extends record<CompanionSummaryFields>() {
  static fromJson(json: JsonMap): CompanionSummaryResp {
    return new CompanionSummaryResp({
      applicationStatus: readCompanionApplicationStatus(
        pick(json, 'applicationStatus', 'application_status'),
      ),
      canSwitchPanel: readTruth(pick(json, 'canSwitchPanel', 'can_switch_panel')),
      onlineVisibilityStatus: readCompanionOnlineVisibilityStatus(
        pick(json, 'onlineVisibilityStatus', 'online_visibility_status'),
      ),
      acceptOrderStatus: readCompanionAcceptOrderStatus(
        pick(json, 'acceptOrderStatus', 'accept_order_status'),
      ),
      displayOnlineStatus: readText(pick(json, 'displayOnlineStatus', 'display_online_status')),
      primaryCompanionSkillId: readText(pick(json, 'primaryCompanionSkillId', 'primary_companion_skill_id')),
    })
  }

  toJson() {
    return {
      applicationStatus: CompanionApplicationStatus[this.applicationStatus],
      canSwitchPanel: this.canSwitchPanel,
      onlineVisibilityStatus: CompanionOnlineVisibilityStatus[this.onlineVisibilityStatus],
      acceptOrderStatus: CompanionAcceptOrderStatus[this.acceptOrderStatus],
      displayOnlineStatus: this.displayOnlineStatus,
      primaryCompanionSkillId: this.primaryCompanionSkillId,
    }
  }
}
