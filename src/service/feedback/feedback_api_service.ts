/*
 * Posts a user's feedback to the back end and returns the parsed answer with its id.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import type { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { type FeedbackSubmitReq, FeedbackSubmitResp } from '../../model/feedback/feedback_submit'

export class FeedbackApiService {
  /**
   * There is no default client here, so whoever creates the service has to bring one.
   */
  constructor(private readonly api: ApiClient) {}

  /**
   * The images go as addresses inside the request, so they must have been uploaded beforehand.
   * Only their number is described.
   */
  submit = (data: FeedbackSubmitReq): Promise<FeedbackSubmitResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '反馈提交',
      trace: 'feedback_submit',
      about: `imageCount=${data.imageUrls.length}`,
      path: ApiPaths.safety.feedbacks,
      data,
      parser: asRecord(FeedbackSubmitResp),
      describe: ({ id }) => `feedbackId=${id}`,
      fallback: '提交反馈失败',
    })
}
