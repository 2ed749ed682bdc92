import { jsonRecord, texts, truthBy } from '../../lib_base/util/json_record'
import { byText, plainTruth } from '../../lib_base/util/record_reader'

/** Whether the account may be closed, and what its owner should know before. */
export class LogoffCheckResp extends jsonRecord({
  accessible: truthBy(byText(plainTruth)),
  tips: texts(),
}) {}
