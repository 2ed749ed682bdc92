/*
 * Fetches the member level page through `answerOf`, which gets the path, the parser, a short
 * description of the answer and a fallback message. Without a client of its own, the service uses
 * the shared `ApiClient.instance`.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { MemberLevelPageResp } from '../../model/member/member_level_models'

export class MemberLevelApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchLevels = (): Promise<MemberLevelPageResp> =>
    answerOf(this.api, {
      name: '会员等级信息请求',
      path: ApiPaths.users.memberLevel,
      parser: asRecord(MemberLevelPageResp),
      describe: ({ currentLevelName, currentPoints }) => `level=${currentLevelName} points=${currentPoints}`,
      fallback: '加载失败，请重试',
    })
}
