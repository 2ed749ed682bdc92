/*
 * Serves the publishing of a post: it fetches the skills that can be linked to it, then sends the
 * finished post. The two calls share only the client, and the chosen skill travels inside the
 * request that the caller builds. DynamicPostApiService sends the same two requests, so a change
 * to a path or body concerns both.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord, asRecords } from '../../lib_base/util/json_record'
import {
  type DynamicPublishReq,
  DynamicPublishResp,
  DynamicPublishSkillOption,
} from '../../model/dynamic/dynamic_publish'

/** Brings the user's posts out. It fails with a text for the user. */
export class DynamicPublishApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * Returns only selectable options; the described count is taken before that filter and can be
   * higher than the list's length.
   */
  async fetchSkillOptions(): Promise<readonly DynamicPublishSkillOption[]> {
    const options = await answerOf<readonly DynamicPublishSkillOption[]>(this.api, {
      name: '动态发布关联技能请求',
      trace: 'dynamic_skill_options',
      path: ApiPaths.dynamics.publishSkillOptions,
      parser: asRecords(DynamicPublishSkillOption),
      whenEmpty: [],
      describe: ({ length }) => `count=${length}`,
      fallback: '加载关联技能失败',
    })
    return options.filter(({ isSelectable }) => isSelectable)
  }

  /**
   * `images` must be a list, even an empty one, since its length is read before sending; video and
   * linked skill may be missing.
   */
  publish = (post: DynamicPublishReq): Promise<DynamicPublishResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '动态发布请求',
      trace: 'dynamic_publish',
      about: `imageCount=${post.images.length} hasVideo=${!!post.video} relatedSkillId=${post.relatedCompanionSkillId ?? ''}`,
      path: ApiPaths.dynamics.all,
      data: post,
      parser: asRecord(DynamicPublishResp),
      describe: ({ postId, feedVisible }) => `postId=${postId} feedVisible=${feedVisible}`,
      fallback: '发布动态失败',
    })
}
