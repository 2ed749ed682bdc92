import { by, jsonRecord, text, truth } from '../../lib_base/util/json_record'
import {
  CompanionAcceptOrderStatus,
  CompanionApplicationStatus,
  CompanionOnlineVisibilityStatus,
  readCompanionAcceptOrderStatus,
  readCompanionApplicationStatus,
  readCompanionOnlineVisibilityStatus,
} from '../companion/companion_status'

/** The user's standing as a companion. */
export class CompanionSummaryResp extends jsonRecord({
  applicationStatus: by(readCompanionApplicationStatus, 'applicationStatus', 'application_status'),
  canSwitchPanel: truth('canSwitchPanel', 'can_switch_panel'),
  onlineVisibilityStatus: by(
    readCompanionOnlineVisibilityStatus,
    'onlineVisibilityStatus',
    'online_visibility_status',
  ),
  acceptOrderStatus: by(readCompanionAcceptOrderStatus, 'acceptOrderStatus', 'accept_order_status'),
  displayOnlineStatus: text('displayOnlineStatus', 'display_online_status'),
  primaryCompanionSkillId: text('primaryCompanionSkillId', 'primary_companion_skill_id'),
}) {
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
