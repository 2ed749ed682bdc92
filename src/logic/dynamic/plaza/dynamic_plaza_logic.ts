/*
 * Runs the feed of all posts: a paged list, kept in step with likes, deletions and blocks that
 * happen elsewhere. The list asks the service for each page and the first one also starts fetching
 * pictures. Opening the logic subscribes to the changes and then loads. Publishing a visible post
 * reloads the list.
 */
import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { PagedList } from '../../../lib_base/controller/paged_list'
import { ImageUtils } from '../../../lib_base/image/image_utils'
import { logger } from '../../../lib_base/log/x_log'
import { isHandledByHook } from '../../../lib_base/net/exception_handle'
import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { DynamicFeedItem } from '../../../model/dynamic/dynamic_post'
import { openDynamicAuthorSpace } from '../../../service/companion/open_companion_pages'
import { DynamicPostApiService } from '../../../service/dynamic/dynamic_post_api_service'
import { followPostChanges } from '../../../service/dynamic/post_changes'
import { whenBlocked } from '../../../service/social/block_changes'

const failed = '加载失败，请稍后重试'

/** What everybody has posted, page after page. */
export class DynamicPlazaLogic extends BaseLogic {
  readonly list: PagedList<DynamicFeedItem, string>

  /**
   * Both parameters have working defaults; a test passes its own to do without network and image
   * cache.
   */
  constructor(
    service: Pick<DynamicPostApiService, 'fetchRecommendFeed'> = new DynamicPostApiService(),
    private readonly prefetch: (picture: string) => Promise<void> = ImageUtils.prefetch,
  ) {
    super()
    this.list = new PagedList(
      this,
      async (cursor) => {
        const { items, hasMore, nextCursor } = await service.fetchRecommendFeed(cursor)
        // No cursor means the first page. Later pages are left to their cards.
        if (!cursor) this.#fetchAhead(items)
        return { items, next: hasMore ? nextCursor : undefined }
      },
      {
        name: '动态广场',
        // Pages can overlap when posts are added between two requests: a, b followed by b, c is
        // listed as a, b, c.
        idOf: ({ id }) => id,
        fallback: { first: '获取动态广场失败', refresh: '获取动态广场失败', more: failed },
        // The reason stands below the list.
        onFail: ({ at, error }) => {
          logger.error(`动态广场加载失败: at=${at}`, { error })
          // A failed first load has the whole page to show its error, and a handled error has been
          // dealt with by the hook, so neither gets a toast.
          if (at === 'first' || isHandledByHook(error)) return
          AppToast.show(at === 'refresh' ? '刷新失败，请稍后重试' : failed)
        },
      },
    )
  }

  protected override onInit(): void {
    super.onInit()
    const { list } = this
    // Subscribed before the load starts, so no change is missed while it runs.
    followPostChanges(this, list)
    whenBlocked(this, (userId) => {
      // Assigns a new array instead of removing in place, so that the list notices the change and
      // can turn empty.
      list.items = list.items.filter(({ authorUserId }) => authorUserId !== userId)
    })
    void list.load()
  }

  /** What is seen first is on its way before its cards are drawn. */
  #fetchAhead(posts: readonly DynamicFeedItem[]): void {
    // Posts without a picture drop out here, before the cut to four, so they don't take a place.
    const pictures = posts.flatMap(({ media }) => media?.displayImageUrl || [])
    // The card tells when its picture fails.
    for (const picture of pictures.slice(0, 4)) void this.prefetch(picture).catch(() => {})
  }

  /** The author's page, with the post in view. */
  openPost = async ({ id, authorUserId }: DynamicFeedItem): Promise<void> => {
    if (id === '' || authorUserId === '') return AppToast.show('个人空间暂未配置')
    await openDynamicAuthorSpace(authorUserId, id)
  }

  /** True once a new post has come into the list. */
  publish = async (): Promise<boolean> => {
    // Without a result, or with a post that the feed doesn't show, there is nothing to reload for.
    const published = await openPage('/dynamics/publish')
    if (!published?.feedVisible) return false
    const result = await this.list.reload()
    // A reload that brings the last page at once reports noMore, which is a success too.
    return result === 'success' || result === 'noMore'
  }
}
