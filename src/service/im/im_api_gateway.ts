/*
 * Reads chat details, short profiles and the blacklist, and blocks or unblocks people. Ids are
 * trimmed before they go into a path or a log text. Blocking and unblocking share one private
 * method, which refuses a blank id before a request is made. ImProfileStore takes its profiles
 * from the short ones read here.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecords } from '../../lib_base/util/json_record'
import { isMap, requireMap } from '../../lib_base/util/record_reader'
import { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import { ImChatProfile } from '../../model/im/im_chat_profile'
import { BlacklistUser } from '../../model/settings/blacklist_user'

const readBlacklist = asRecords(BlacklistUser)

/** What the back end knows about chats and the people in them. Each call fails with a text for the user. */
export class ImApiGateway {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchChatInfo(targetUserId: string): Promise<ImChatInfoVm> {
    const id = targetUserId.trim()
    return answerOf(this.api, {
      ...told('获取会话信息', id),
      path: AppApiConfig.imChatInfoPath(id),
      parser: (data) => ImChatInfoVm.fromJson(requireMap(data)),
      fallback: '获取会话信息失败',
    })
  }

  fetchSimpleInfo(targetUserId: string): Promise<ImChatProfile> {
    const id = targetUserId.trim()
    return answerOf(this.api, {
      ...told('获取简版资料', id),
      path: AppApiConfig.imSimpleInfoPath(id),
      parser: (data) => ImChatProfile.fromJson(requireMap(data)),
      fallback: '获取用户资料失败',
    })
  }

  /** All whom the user has blocked. */
  fetchBlacklist = (): Promise<readonly BlacklistUser[]> =>
    answerOf(this.api, {
      name: '黑名单列表加载',
      path: ApiPaths.social.blacklist,
      // The list may come bare or under `items` of a map. Entries with an empty userId are
      // dropped, since unblockUser could not name them.
      parser: (data) => readBlacklist(isMap(data) ? data.items : data).filter(({ userId }) => userId !== ''),
      describe: (users) => `count=${users.length}`,
      level: 'error',
      fallback: '加载黑名单失败，请稍后重试',
    })

  blockUser = (targetUserId: string): Promise<void> => this.#changeBlacklist('拉黑', 'post', targetUserId)
  unblockUser = (targetUserId: string): Promise<void> =>
    this.#changeBlacklist('解除拉黑', 'delete', targetUserId)

  /**
   * `name` fits into every text: '拉黑' gives '缺少拉黑对象' for a blank id and '拉黑失败，请稍后重试' as the
   * fallback. Being async, the method turns its throw into a rejection, so callers handle both
   * failures in one way.
   */
  async #changeBlacklist(name: string, method: 'post' | 'delete', targetUserId: string): Promise<void> {
    const id = targetUserId.trim()
    if (id === '') {
      logger.warning(`IM API ${name}已拦截: targetUserId 为空`)
      throw new Error(`缺少${name}对象`)
    }
    const path = AppApiConfig.blacklistItemPath(id)
    await answerOf(this.api, { ...told(name, id), method, path, fallback: `${name}失败，请稍后重试` })
  }
}

/**
 * `as const` keeps `level` as the literal 'error' instead of widening it to a string.
 */
const told = (name: string, targetUserId: string) =>
  ({ name: `IM API ${name}`, about: `targetUserId=${targetUserId}`, level: 'error' }) as const
