/*
 * Holds what a user's feedback sends, and the id that comes back.
 */
import { jsonRecord, text } from '../../lib_base/util/json_record'

export interface FeedbackSubmitReq {
  readonly content: string
  readonly imageUrls: readonly string[]
}

export class FeedbackSubmitResp extends jsonRecord({ id: text() }) {}
