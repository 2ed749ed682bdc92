import type { BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { BaseRefreshListLogic } from '../../lib_base/controller/base_refresh_list_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import type { RefreshResult } from '../../lib_base/controller/refresh_controller'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { enterLiveRoom } from '../../manager/live_room/live_room_entrance'
import type { HomeHotVoiceRoomItem } from '../../model/home/home_hot_feed_items'
import { openCompanionSpace, openDynamicAuthorSpace } from '../../service/companion/open_companion_pages'
import { postChanges } from '../../service/dynamic/post_changes'
import type { HomeApiService } from '../../service/home/home_api_service'
import { whenBlocked } from '../../service/social/block_changes'
import { type HomeRecommendCardData, type RecommendCardTaps, recommendCardOf } from './home_recommend_cards'

/** Opens a link of the back end; false when the app can't open it. */
export type LinkOpener = (
  link: string,
  options: { readonly title: string; readonly injectAppTokenCookie: boolean },
) => Promise<boolean>

export interface HomeFeedLogicOptions extends BaseLogicOptions {
  readonly homeApi: HomeApiService
  readonly openLink: LinkOpener
  /** Loads what stands above the feed anew, when the user pulls the page down. */
  readonly reloadTopContent: () => unknown
}

export interface FeedRow {
  /** Unique in the feed, where a room and a post may have the same number. */
  readonly id: string
  readonly card: HomeRecommendCardData
}

/** The recommendations of the home page, page after page, and where their cards lead. */
export class HomeFeedLogic extends BaseRefreshListLogic implements RecommendCardTaps {
  readonly #options: HomeFeedLogicOptions
  #firstCards = Promise.resolve()
  readonly #list = new PagedList<FeedRow, string>(
    this,
    async (cursor) => {
      const { items, nextCursor, resolvedHasMore } = await this.#options.homeApi.fetchHotFeed(cursor)
      const cards = items.flatMap((item) => recommendCardOf(item, this) ?? [])
      const rows = cards.map((card) => ({ id: `${card.kind}_${card.id}`, card }))
      return { items: rows, next: resolvedHasMore ? nextCursor : undefined }
    },
    {
      name: '首页热门推荐',
      // A back end whose order changes meanwhile may send an item again.
      idOf: ({ id }) => id,
      fallback: {
        first: '获取热门推荐失败',
        refresh: '获取热门推荐失败',
        more: '加载更多热门推荐失败',
      },
      // A next page that didn't come is told by the footer.
      onFail: ({ at, message, error }) => {
        logger.error('首页热门推荐加载失败', { error })
        this.setLastLoadFailedMessage(message)
        if (at === 'refresh') AppToast.show(message)
      },
      refreshController: this.refreshController,
    },
  )

  constructor(options: HomeFeedLogicOptions) {
    super(options)
    this.#options = options
  }

  protected override onInit(): void {
    super.onInit()
    this.listen(postChanges, ({ postId, like }) => {
      if (!like) this.#drop((card) => 'dynamicId' in card.item && card.item.dynamicId === postId)
    })
    whenBlocked(this, (userId) => this.#drop((card) => authorOf(card) === userId))
    this.#firstCards = this.refreshController.load(this.loadMoreFeed)
  }

  /** Settles when they are there, or have failed to come. */
  get firstCards(): Promise<void> {
    return this.#firstCards
  }

  get rows(): readonly FeedRow[] {
    return this.#list.items
  }

  get cards(): readonly HomeRecommendCardData[] {
    return this.rows.map(({ card }) => card)
  }

  #drop(isGone: (card: HomeRecommendCardData) => boolean): void {
    this.#list.items = this.rows.filter(({ card }) => !isGone(card))
  }

  /** What pulling the page down does. While anything loads, it does nothing. */
  refreshHomeContent = async (): Promise<RefreshResult> => {
    if (this.#list.isLoading) return 'refused'
    this.#options.reloadTopContent()
    this.clearLastLoadFailedMessage()
    return this.#list.refresh()
  }

  /** Appends the next page; without any cards that is the first one. */
  loadMoreFeed = (): Promise<RefreshResult> => {
    this.clearLastLoadFailedMessage()
    return this.#list.loadMore()
  }

  async openCompanionSpace(userId: string, companionSkillId: string): Promise<void> {
    if (userId === '') return AppToast.show('个人空间暂未配置')
    await openCompanionSpace({ userId, initialTab: 'skill', initialCompanionSkillId: companionSkillId })
  }

  /** The author's page with the post on top; a post without an author opens by itself. */
  async openDynamicAuthorSpace(dynamicId: string, authorUserId: string): Promise<void> {
    if (authorUserId === '') return this.openDynamicDetail(dynamicId)
    await openDynamicAuthorSpace(authorUserId, dynamicId)
  }

  async openDynamicDetail(dynamicId: string): Promise<void> {
    if (dynamicId === '') return AppToast.show('动态详情暂未配置')
    await openPage('/dynamics/detail', { dynamicId })
  }

  openVoiceRoom({ title, avatarSources, ...room }: HomeHotVoiceRoomItem): void {
    const known = { ...room, roomName: title, memberAvatarSources: avatarSources, heatText: '', tagText: '' }
    void enterLiveRoom(known)
  }

  async openWebLink(link: string, injectAppTokenCookie: boolean, title: string): Promise<void> {
    if (link === '') return AppToast.show('链接暂未配置')
    const about = { title: title || '活动详情', injectAppTokenCookie }
    const isOpened = await this.#options.openLink(link, about)
    if (!isOpened) AppToast.show('当前跳转暂不支持')
  }
}

const authorOf = ({ item }: HomeRecommendCardData): string | undefined =>
  'authorUserId' in item ? item.authorUserId : 'userId' in item ? item.userId : undefined
