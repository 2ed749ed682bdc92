import { ApiPaths } from '../../config/api_paths'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure } from '../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { requireMap } from '../../lib_base/util/record_reader'
import { UserResp } from '../../model/user/user_resp'

export const readUser = (data: unknown): UserResp => UserResp.fromJson(requireMap(data))

/** The signed-in user's record as the back end has it. Fails with a text for the user. */
export async function loadCurrentUserProfileFromServer(
  options: { readonly loadCurrentUserProfile?: () => Promise<UserResp>; readonly api?: ApiClient } = {},
): Promise<UserResp> {
  if (options.loadCurrentUserProfile) return options.loadCurrentUserProfile()
  logger.info('当前用户资料刷新开始')
  const api = options.api ?? ApiClient.instance
  const { code, data, msg } = await api.getTyped(ApiPaths.users.info, readUser)
  if (code === 0 && data) {
    logger.info(`当前用户资料刷新成功: userId=${data.userId}`)
    return data
  }
  logger.warning(`当前用户资料刷新失败: msg=${msg ?? ''}`)
  throw new ApiFailure(code, resolveErrorMessage(msg, '刷新用户资料失败，请稍后重试'))
}

/** Asks for a new IM token. The old one is void from then on. Fails with a text for the user. */
export async function refreshCurrentUserImTokenFromServer(api = ApiClient.instance): Promise<UserResp> {
  logger.info('当前用户 IM Token 强制刷新开始')
  const { code, data, msg } = await api.postTyped(ApiPaths.users.refreshImToken, readUser)
  if (code === 0 && data) {
    const hasImToken = data.imToken.trim() !== ''
    logger.info(`当前用户 IM Token 强制刷新成功: userId=${data.userId} hasImToken=${hasImToken}`)
    return data
  }
  logger.warning(`当前用户 IM Token 强制刷新失败: msg=${msg ?? ''}`)
  throw new ApiFailure(code, resolveErrorMessage(msg, '刷新聊天服务凭证失败，请稍后重试'))
}
