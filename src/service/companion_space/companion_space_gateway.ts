/*
 * Sends the requests behind a user's space: loading it or just its skills, paging through its
 * posts, deleting a post, and following or blocking its owner. A call first passes its id through
 * requireId, so a blank one is turned away before a request goes out, and then leaves the rest to
 * answerOf. The four relationship calls meet in one private method. The gateway keeps no state
 * besides its client, so calls need no order.
 */
import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import {
  CompanionSpaceDynamicsPage,
  CompanionSpaceProfileResp,
} from '../../model/companion_space/companion_space_profile_resp'

const pageSize = 10

/** People's spaces, and what the signed-in user does there. Each call fails with a text for the user. */
export type CompanionSpaceGateway = Pick<AppCompanionSpaceGateway, keyof AppCompanionSpaceGateway>

/**
 * The private members make this class hard to replace by a plain object; the picked type above has
 * just the public ones, so callers should depend on that.
 */
export class AppCompanionSpaceGateway {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  async fetchSpace(userId: string): Promise<CompanionSpaceProfileResp> {
    const id = requireId('目标用户 ID', userId)
    return answerOf(this.api, {
      name: '陪玩空间网关加载',
      about: `action=fetchSpace userId=${id}`,
      path: AppApiConfig.companionSpacePath(id),
      parser: asRecord(CompanionSpaceProfileResp),
      level: 'error',
      fallback: '加载空间失败，请稍后重试',
    })
  }

  /** A space with nothing but the skills and their service items. */
  async fetchSpaceSkills(userId: string): Promise<CompanionSpaceProfileResp> {
    const id = requireId('目标用户 ID', userId)
    return answerOf(this.api, {
      name: '陪玩空间网关加载',
      about: `action=fetchSpaceSkills userId=${id}`,
      path: AppApiConfig.companionSpaceSkillsPath(id),
      parser: asRecord(CompanionSpaceProfileResp),
      level: 'error',
      fallback: '加载技能失败，请稍后重试',
    })
  }

  async fetchUserDynamics(userId: string, cursor = ''): Promise<CompanionSpaceDynamicsPage> {
    const id = requireId('目标用户 ID', userId)
    // A blank cursor asks for the first page and leaves the cursor key out of the query: ' a1 ' is
    // sent as cursor=a1, while '  ' sends pageSize alone.
    const place = cursor.trim()
    return answerOf(this.api, {
      name: '陪玩空间网关加载',
      about: `action=fetchUserDynamics userId=${id} cursor=${place} pageSize=${pageSize}`,
      path: AppApiConfig.userDynamicsPath(id),
      queryParameters: { pageSize, ...(place && { cursor: place }) },
      parser: asRecord(CompanionSpaceDynamicsPage),
      level: 'error',
      fallback: '加载更多动态失败',
    })
  }

  /**
   * Follow and unfollow share one path and differ in the HTTP method, as block and unblock do.
   */
  follow = (userId: string) =>
    this.#change('follow', 'post', AppApiConfig.socialFollowUserPath, userId, '关注失败，请稍后重试')
  unfollow = (userId: string) =>
    this.#change('unfollow', 'delete', AppApiConfig.socialFollowUserPath, userId, '取消关注失败，请稍后重试')
  block = (userId: string) =>
    this.#change('block', 'post', AppApiConfig.blacklistItemPath, userId, '拉黑失败，请稍后重试')
  unblock = (userId: string) =>
    this.#change('unblock', 'delete', AppApiConfig.blacklistItemPath, userId, '解除拉黑失败，请稍后重试')

  async deleteDynamic(dynamicId: string): Promise<void> {
    const id = requireId('动态 ID', dynamicId)
    await answerOf(this.api, {
      method: 'delete',
      name: '陪玩空间网关请求',
      about: `action=deleteDynamic dynamicId=${id}`,
      path: AppApiConfig.dynamicDetailPath(id),
      level: 'error',
      fallback: '删除失败，请稍后重试',
    })
  }

  /**
   * Being async, it turns requireId's throw into a rejection, so callers handle one kind of
   * failure. The path function arrives detached from AppApiConfig and is called without a `this`.
   */
  async #change(
    action: string,
    method: 'post' | 'delete',
    pathOf: (userId: string) => string,
    userId: string,
    fallback: string,
  ): Promise<void> {
    const id = requireId('目标用户 ID', userId)
    const about = `action=${action} userId=${id}`
    await answerOf(this.api, {
      method,
      name: '陪玩空间网关请求',
      about,
      path: pathOf(id),
      level: 'error',
      fallback,
    })
  }
}

/**
 * Returns the trimmed id, which callers must use in place of their argument. A blank one is logged
 * and thrown with its label in the text.
 */
function requireId(label: string, id: string): string {
  if (id.trim() !== '') return id.trim()
  logger.warning(`陪玩空间网关参数校验失败: ${label} 为空`)
  throw new Error(`${label} 不能为空`)
}
