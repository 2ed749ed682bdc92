import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure, type ApiResult, type Parser } from '../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { requireMap } from '../../lib_base/util/record_reader'
import { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import { ImChatProfile } from '../../model/im/im_chat_profile'

/** What the back end knows about chats and the people in them. Each call fails with a text for the user. */
export class ImApiGateway {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchChatInfo(targetUserId: string): Promise<ImChatInfoVm> {
    const read = (data: unknown) => ImChatInfoVm.fromJson(requireMap(data))
    return this.#fetch('获取会话信息', '获取会话信息失败', AppApiConfig.imChatInfoPath, targetUserId, read)
  }

  fetchSimpleInfo(targetUserId: string): Promise<ImChatProfile> {
    const read = (data: unknown) => ImChatProfile.fromJson(requireMap(data))
    return this.#fetch('获取简版资料', '获取用户资料失败', AppApiConfig.imSimpleInfoPath, targetUserId, read)
  }

  blockUser(targetUserId: string): Promise<void> {
    return this.#changeBlacklist('拉黑', targetUserId, (path) => this.api.postTyped(path, () => true))
  }

  unblockUser(targetUserId: string): Promise<void> {
    return this.#changeBlacklist('解除拉黑', targetUserId, (path) => this.api.deleteTyped(path, () => true))
  }

  async #fetch<T>(
    name: string,
    fallback: string,
    pathOf: (id: string) => string,
    targetUserId: string,
    parser: Parser<T>,
  ): Promise<T> {
    const id = targetUserId.trim()
    const result = await this.api.getTyped(pathOf(id), parser)
    if (result.code === 0 && result.data !== undefined) return result.data
    throw failure(name, id, result, fallback)
  }

  async #changeBlacklist(
    name: string,
    targetUserId: string,
    send: (path: string) => Promise<ApiResult<unknown>>,
  ): Promise<void> {
    const id = targetUserId.trim()
    if (id === '') {
      logger.warning(`IM API ${name}已拦截: targetUserId 为空`)
      throw new Error(`缺少${name}对象`)
    }
    const result = await send(AppApiConfig.blacklistItemPath(id))
    if (result.code !== 0) throw failure(name, id, result, `${name}失败，请稍后重试`)
  }
}

function failure(name: string, id: string, { code, msg }: ApiResult<unknown>, fallback: string): ApiFailure {
  logger.error(`IM API ${name}失败: targetUserId=${id} msg=${msg?.trim() ?? ''}`)
  return new ApiFailure(code, resolveErrorMessage(msg ?? '', fallback))
}
