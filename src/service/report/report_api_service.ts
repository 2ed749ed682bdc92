/*
 * Posts a user's report with its evidence images to the safety endpoint. `answerOf` gets the whole
 * request as one description, along with the parser for the reply and a fallback text.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import type { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { ReportScene, ReportTargetType } from '../../model/report/report_route_args'
import { ReportReason, type ReportSubmitReq, ReportSubmitResp } from '../../model/report/report_submit'

export class ReportApiService {
  constructor(private readonly api: ApiClient) {}

  /**
   * The body carries what the enums hold under the three values, while `about` carries the values
   * as they came in. Being an arrow property, it keeps `this` when handed over as a callback.
   */
  submit = ({ targetType, targetId, scene, reason, evidenceImageUrls }: ReportSubmitReq) =>
    answerOf<ReportSubmitResp>(this.api, {
      method: 'post',
      name: '举报提交',
      trace: 'report_submit',
      about: `targetType=${targetType}, targetId=${targetId}, scene=${scene}, reason=${reason}`,
      path: ApiPaths.safety.reports,
      data: {
        targetType: ReportTargetType[targetType],
        targetId,
        scene: ReportScene[scene],
        reason: ReportReason[reason],
        evidenceImageUrls,
      },
      parser: asRecord(ReportSubmitResp),
      describe: ({ id, riskStatus }) => `reportId=${id}, riskStatus=${riskStatus}`,
      fallback: '提交举报失败',
    })
}
