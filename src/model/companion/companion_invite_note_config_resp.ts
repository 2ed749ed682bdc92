import { jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import { byText, plainTruth } from '../../lib_base/util/record_reader'

/** What a companion lets the platform send to whoever looks at their space. */
export class CompanionInviteNoteConfigResp extends jsonRecord({
  content: text(),
  autoSendEnabled: truthBy(byText(plainTruth)),
  /** As the back end says it. */
  reviewStatus: text(),
}) {}
