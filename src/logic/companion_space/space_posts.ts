import { PagedList } from '../../lib_base/controller/paged_list'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { ApiFailure, LostAnswer } from '../../lib_base/net/api_result'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../lib_base/widgets/basic/toast_error'
import type { CompanionSpaceDynamicsPage } from '../../model/companion_space/companion_space_profile_resp'
import type { DynamicFeedItem } from '../../model/dynamic/dynamic_post'
import { postChanges } from '../../service/dynamic/post_changes'
import type { SpaceScope } from './space_scope'

/** What the user has posted. */
export class SpacePosts {
  readonly list: PagedList<DynamicFeedItem, string>
  /** What the user has just posted from here; '' for nothing yet. */
  @reactive accessor publishedId = ''

  constructor(private readonly scope: SpaceScope) {
    this.list = new PagedList(
      scope,
      async (cursor) => pageOf(await scope.gateway.fetchUserDynamics(scope.userId, cursor)),
      {
        idOf: ({ id }) => id,
        name: '陪玩空间动态',
        about: () => `userId=${scope.userId}`,
        fallback: {
          first: '加载动态失败，请稍后重试',
          refresh: '加载动态失败，请稍后重试',
          more: '加载更多动态失败',
        },
      },
    )
  }

  /** The first posts may come with the space, at each time anew. What the list has, or has asked for, counts more. */
  take(dynamics: CompanionSpaceDynamicsPage): void {
    const isKnown = this.list.hasAnswer || this.list.isLoading
    if (dynamics.isUsable && !isKnown) this.list.put(pageOf(dynamics))
  }

  /** A like that was given or taken back there shows here too. */
  open = async (postId: string): Promise<void> => {
    const result = await openPage('/dynamics/detail', { dynamicId: postId })
    if (!result) return
    const { liked, likeCount } = result
    this.list.items = this.list.items.map((post) =>
      post.id === result.postId ? post.copyWith({ liked, likeCount }) : post,
    )
  }

  report = (postId: string) =>
    openPage('/report', { targetType: 'dynamicPost', targetId: postId, scene: 'userSpace' })

  /** Deletes a post of the user's own. */
  delete = async (postId: string): Promise<void> => {
    const { scope } = this
    if (!scope.isSelfView) return
    logger.info(`陪玩空间删除动态开始: dynamicId=${postId}`)
    try {
      await scope.gateway.deleteDynamic(postId)
      postChanges.emit({ postId })
      logger.info(`陪玩空间删除动态成功: dynamicId=${postId}`)
      AppToast.show('动态已删除')
    } catch (error) {
      logger.error(`陪玩空间删除动态失败: dynamicId=${postId}`, { error })
      toastError(error, '删除失败，请稍后重试')
      // Refused, it may be gone already: the answer to an earlier try was lost.
      if (error instanceof ApiFailure && !(error instanceof LostAnswer)) await this.list.reload()
    }
  }

  publish = async (): Promise<void> => {
    const published = await openPage('/dynamics/publish')
    if (!published) return
    await this.list.reload()
    this.publishedId = published.postId
  }
}

const pageOf = ({ items, nextCursor, hasMore }: CompanionSpaceDynamicsPage) => ({
  items,
  next: hasMore ? nextCursor : undefined,
})
