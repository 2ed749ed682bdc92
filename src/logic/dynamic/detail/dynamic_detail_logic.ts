/*
 * Holds the state of a post's page: the post itself, its like and, through PostComments, the talk
 * below it. Opening the page loads post and comments side by side, and the page turns idle only
 * when both are done. A like changes the shown post first and the confirmed state after the
 * answer. Whoever opened the page gets the difference between the loaded and the confirmed like.
 */
import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { logger } from '../../../lib_base/log/x_log'
import { isHandledByHook } from '../../../lib_base/net/exception_handle'
import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../../manager/user/user_manager'
import type { DynamicLikeResp } from '../../../model/dynamic/dynamic_comment'
import type { DynamicDetailRouteResult } from '../../../model/dynamic/dynamic_detail_route_args'
import type { DynamicDetailPost } from '../../../model/dynamic/dynamic_post'
import { openCompanionSpace } from '../../../service/companion/open_companion_pages'
import { DynamicPostApiService } from '../../../service/dynamic/dynamic_post_api_service'
import { postChanges } from '../../../service/dynamic/post_changes'
import { PostComments } from './post_comments'

type LikeState = Pick<DynamicLikeResp, 'liked' | 'likeCount'>

/** One post, whether the user likes it, and what people say below it. */
export class DynamicDetailLogic extends BaseLogic {
  @reactive accessor post: DynamicDetailPost | undefined
  @reactive accessor isLiking = false
  readonly comments: PostComments
  readonly #postId: string
  readonly #service: DynamicPostApiService
  /** What the back end said at first, and what it has said last. */
  #loaded: LikeState | undefined
  #confirmed: LikeState | undefined

  constructor(
    postId: string,
    service = new DynamicPostApiService(),
    users: Pick<UserManager, 'userId'> = registry.find(UserManager),
  ) {
    super()
    this.#postId = postId.trim()
    this.#service = service
    // A function rather than a value, so that each comment is timed by the server's clock at the
    // moment it is sent.
    const serverNow = () => this.serverNow
    this.comments = new PostComments({ owner: this, postId: this.#postId, service, users, serverNow })
  }

  protected override onInit(): void {
    super.onInit()
    void this.loadDetail()
  }

  /**
   * Only the post decides between idle and failed. After each wait the page may be gone, so its
   * state is touched only while it is alive.
   */
  loadDetail = async (): Promise<void> => {
    if (this.#postId === '') {
      logger.warning('动态详情加载已拦截: dynamicId 为空')
      this.setError(9999, '动态ID不能为空')
      return
    }
    this.setBusy()
    // The comments tell of their own failure.
    const comments = this.comments.list.load()
    try {
      const { post } = await this.#service.fetchDetail(this.#postId)
      await comments
      if (!this.isAlive) return
      // Both start out the same, so routeResult has nothing to tell until a like is confirmed.
      this.#loaded = this.#confirmed = post
      this.post = post
      this.setIdle()
    } catch (error) {
      if (this.isAlive) this.setFailed(error, '获取动态详情失败')
    }
  }

  /** Shows at once, and is taken back if the back end refuses. */
  toggleLike = async (): Promise<void> => {
    const { post } = this
    // One request at a time: a second tap during the first is dropped, not queued.
    if (!post || this.isLiking) return
    const liked = !post.liked
    this.isLiking = true
    // The floor matters when the loaded count lags behind the flag: unliking at 0 gives 0, not -1.
    this.post = post.copyWith({ liked, likeCount: Math.max(0, post.likeCount + (liked ? 1 : -1)) })
    try {
      const answer = await this.#service.setLiked(this.#postId, liked)
      const like = { liked: answer.liked, likeCount: answer.likeCount }
      this.#confirmed = like
      // Built on the post from before the tap, with the back end's count in place of the guess: 0
      // is shown as 1, then as 8 if that is the answer.
      this.post = post.copyWith(like)
      // Sent even if the page has been closed meanwhile, since lists elsewhere show the same post.
      postChanges.emit({ postId: post.id, like })
    } catch (error) {
      // The post from before the tap was kept whole, so putting it back undoes flag and count
      // together.
      this.post = post
      if (this.isAlive && !isHandledByHook(error)) AppToast.show('操作失败，请稍后重试')
    } finally {
      this.isLiking = false
    }
  }

  /**
   * Takes the id from the loaded post, so before a load has succeeded it only shows a toast.
   */
  openReport = async (): Promise<void> => {
    const targetId = this.post?.id ?? ''
    if (targetId === '') return AppToast.show('举报对象不能为空')
    await openPage('/report', { targetType: 'dynamicPost', targetId, scene: 'dynamicDetail' })
  }

  openAuthorSpace = async (): Promise<void> => {
    const userId = this.post?.authorUserId ?? ''
    if (userId === '') return AppToast.show('个人空间暂未配置')
    await openCompanionSpace({ userId })
  }

  /** For whoever opened the post: the like that has changed; nothing when all is as it was. */
  get routeResult(): DynamicDetailRouteResult | undefined {
    const { post } = this
    // Compares confirmed states, not the shown post, so a like still under way isn't reported.
    // Liking and unliking again yields nothing if the count returns as well.
    const [before, now] = [this.#loaded, this.#confirmed]
    if (!post || !before || !now) return undefined
    if (before.liked === now.liked && before.likeCount === now.likeCount) return undefined
    return { postId: post.id, liked: now.liked, likeCount: now.likeCount }
  }
}
