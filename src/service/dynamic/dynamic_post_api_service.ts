/*
 * Carries the requests around posts: the recommended feed, a post's detail, its comments, likes,
 * and publishing with the skills that may be linked. Each method describes its request and hands
 * it to answerOf, which gives back the parsed answer. The two paged calls share one helper for
 * cursor and page size; the caller keeps the cursor between pages. Nothing is stored here, and a
 * like is not announced to other lists: that is left to the caller.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord, asRecords } from '../../lib_base/util/json_record'
import {
  DynamicCommentItem,
  DynamicCommentListResp,
  DynamicLikeResp,
} from '../../model/dynamic/dynamic_comment'
import { DynamicDetailResp, DynamicFeedResp } from '../../model/dynamic/dynamic_post'
import {
  type DynamicPublishReq,
  DynamicPublishResp,
  DynamicPublishSkillOption,
} from '../../model/dynamic/dynamic_publish'

const pageSize = 20
/**
 * A missing or blank cursor becomes undefined, which asks for the first page; ' 12 ' becomes '12'.
 * The log text of the callers shows the cursor untrimmed.
 */
const pageAt = (cursor?: string) => ({ cursor: cursor?.trim() || undefined, pageSize })

/** Posts, and what people say and think of them. Each call fails with a text for the user. */
export class DynamicPostApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * The calls written as arrow fields keep their `this`, so they can be handed over as plain
   * functions.
   */
  fetchRecommendFeed = (cursor?: string): Promise<DynamicFeedResp> =>
    answerOf(this.api, {
      name: '动态广场请求',
      trace: 'dynamic_plaza',
      about: `cursor=${cursor ?? ''} pageSize=${pageSize}`,
      path: ApiPaths.dynamics.recommend,
      queryParameters: pageAt(cursor),
      parser: asRecord(DynamicFeedResp),
      describe: ({ items, hasMore }) => `itemCount=${items.length} hasMore=${hasMore}`,
      fallback: '获取动态广场失败',
    })

  fetchDetail = (postId: string): Promise<DynamicDetailResp> =>
    answerOf(this.api, {
      name: '动态详情请求',
      trace: 'dynamic_detail',
      about: `dynamicId=${postId}`,
      path: AppApiConfig.dynamicDetailPath(postId),
      parser: asRecord(DynamicDetailResp),
      fallback: '获取动态详情失败',
    })

  /**
   * Reading and writing comments use the same path; the HTTP method tells them apart.
   */
  fetchComments = (postId: string, cursor?: string): Promise<DynamicCommentListResp> =>
    answerOf(this.api, {
      name: '动态评论请求',
      trace: 'dynamic_comments',
      about: `dynamicId=${postId} cursor=${cursor ?? ''}`,
      path: AppApiConfig.dynamicCommentsPath(postId),
      queryParameters: pageAt(cursor),
      parser: asRecord(DynamicCommentListResp),
      describe: ({ items, hasMore }) => `itemCount=${items.length} hasMore=${hasMore}`,
      fallback: '获取评论失败',
    })

  /** `answered` is the id of the comment that it answers; '' for none. */
  createComment = (postId: string, content: string, answered: string): Promise<DynamicCommentItem> =>
    answerOf(this.api, {
      method: 'post',
      name: '动态评论提交',
      trace: 'dynamic_comment_submit',
      about: `dynamicId=${postId} parentCommentId=${answered}`,
      path: AppApiConfig.dynamicCommentsPath(postId),
      data: { content, ...(answered && { parentCommentId: answered }) },
      parser: asRecord(DynamicCommentItem),
      // Only ids are described, so the text of a comment stays out of this line.
      describe: ({ id }) => `commentId=${id}`,
      fallback: '评论失败',
    })

  /**
   * Takes the wanted state and does not toggle: true posts to the like path, false deletes there.
   * The answer has the `liked` and `likeCount` that a PostChange carries, so it can be passed on
   * to bring lists up to date.
   */
  setLiked = (postId: string, liked: boolean): Promise<DynamicLikeResp> =>
    answerOf(this.api, {
      method: liked ? 'post' : 'delete',
      name: liked ? '动态点赞' : '动态取消点赞',
      trace: 'dynamic_like',
      about: `dynamicId=${postId}`,
      path: AppApiConfig.dynamicLikePath(postId),
      parser: asRecord(DynamicLikeResp),
      describe: (answer) => `liked=${answer.liked} likeCount=${answer.likeCount}`,
      fallback: liked ? '点赞失败' : '取消点赞失败',
    })

  /** The user's own skills. */
  async fetchPublishSkillOptions(): Promise<readonly DynamicPublishSkillOption[]> {
    const options = await answerOf<readonly DynamicPublishSkillOption[]>(this.api, {
      name: '动态发布关联技能请求',
      trace: 'dynamic_skill_options',
      path: ApiPaths.dynamics.publishSkillOptions,
      parser: asRecords(DynamicPublishSkillOption),
      whenEmpty: [],
      // Counts the options before the filter below: with three received and one not selectable, it
      // says count=3 and the caller gets two.
      describe: ({ length }) => `count=${length}`,
      fallback: '加载关联技能失败',
    })
    // Options that can't be selected are dropped without notice, so an empty list can also mean
    // that there were some but none selectable.
    return options.filter(({ isSelectable }) => isSelectable)
  }

  /**
   * The request object is the body as it stands. Beside it go just the number of images, whether
   * there is a video and the linked skill, not what the user wrote.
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
