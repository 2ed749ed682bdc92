import { by, jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import { byText, plainTruth } from '../../lib_base/util/record_reader'
import {
  readCompanionAcceptOrderStatus,
  readCompanionApplicationStatus,
  readCompanionOnlineVisibilityStatus,
} from './companion_status'

/** How a companion stands, as the answer to every change of that tells. */
export class CompanionManageOverviewResp extends jsonRecord({
  applicationStatus: by(readCompanionApplicationStatus),
  canManage: truthBy(byText(plainTruth)),
  acceptOrderStatus: by(readCompanionAcceptOrderStatus),
  onlineVisibilityStatus: by(readCompanionOnlineVisibilityStatus),
  primaryCompanionSkillId: text(),
}) {}
