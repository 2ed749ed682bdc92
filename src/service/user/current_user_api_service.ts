import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { requireMap } from '../../lib_base/util/record_reader'
import { UserResp } from '../../model/user/user_resp'

export const readUser = (data: unknown): UserResp => UserResp.fromJson(requireMap(data))

/** The signed-in user's record as the back end has it. Fails with a text for the user. */
export const loadCurrentUserProfileFromServer = (api = ApiClient.instance): Promise<UserResp> =>
  answerOf(api, {
    name: '当前用户资料刷新',
    path: ApiPaths.users.info,
    parser: readUser,
    describe: ({ userId }) => `userId=${userId}`,
    fallback: '刷新用户资料失败，请稍后重试',
  })

/** Asks for a new IM token. The old one is void from then on. Fails with a text for the user. */
export const refreshCurrentUserImTokenFromServer = (api = ApiClient.instance): Promise<UserResp> =>
  answerOf(api, {
    method: 'post',
    name: '当前用户 IM Token 强制刷新',
    path: ApiPaths.users.refreshImToken,
    parser: readUser,
    describe: ({ userId, imToken }) => `userId=${userId} hasImToken=${imToken.trim() !== ''}`,
    fallback: '刷新聊天服务凭证失败，请稍后重试',
  })
