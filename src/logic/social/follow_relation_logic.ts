/*
 * Keeps two tabs of people and their totals, and follows or unfollows somebody from either.
 * `handleRelationAction` waits for the back end; then `#apply` corrects totals and lists by hand
 * and reloads what may still be answered from before the change. Opening starts the summary and
 * the current tab, while the other tab loads when it is selected. The summary has requests of its
 * own, and a failure there is only logged.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { ListTabs } from '../../lib_base/controller/list_tabs'
import { reactive } from '../../lib_base/controller/reactive'
import { UserAction } from '../../lib_base/controller/user_action'
import { errorDetails } from '../../lib_base/log/error_details'
import { logger } from '../../lib_base/log/x_log'
import { Attempts } from '../../lib_base/util/attempts'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { FollowRelationItem, FollowRelationSummaryResp } from '../../model/social/follow_relation_models'
import type {
  FollowRelationRouteArgs,
  FollowRelationTab,
} from '../../model/social/follow_relation_route_args'
import { openCompanionSpace } from '../../service/companion/open_companion_pages'
import { AppCompanionSpaceGateway } from '../../service/companion_space/companion_space_gateway'
import { SocialApiService } from '../../service/social/social_api_service'
import { peopleList } from './people_list'

const labels: Readonly<Record<FollowRelationTab, string>> = { following: '我关注的人', followers: '我的粉丝' }

/** Whom the user follows, and who follows the user. */
export class FollowRelationLogic extends BaseLogic {
  readonly tabs: ListTabs<FollowRelationTab, FollowRelationItem>
  /** Undefined until it is known. */
  @reactive private accessor summary: FollowRelationSummaryResp | undefined
  readonly #changing = new UserAction(this, { afterClose: 'tell' })
  /**
   * Field initialisers run once `super` has returned, so `this.api` is there by then.
   */
  readonly #service = new SocialApiService(this.api)
  readonly #relations = new AppCompanionSpaceGateway(this.api)
  readonly #summaries = new Attempts(this)

  constructor({ initialTab }: FollowRelationRouteArgs, options: BaseLogicOptions = {}) {
    super({ viewState: 'idle', ...options })
    const listOf = (tab: FollowRelationTab) =>
      peopleList(this, labels[tab], (page) => this.#service.fetchFollows(tab, page))
    this.tabs = new ListTabs(initialTab, { following: listOf('following'), followers: listOf('followers') })
  }

  protected override onInit(): void {
    void this.loadSummary()
    void this.tabs.list.loadIfNeeded()
  }

  /** With how many there are: "我的粉丝（12）". */
  get labels(): Readonly<Record<FollowRelationTab, string>> {
    // Until a summary is known, both totals read '--'. The defaults stand in for undefined only,
    // so a total of 0 shows as 0.
    const { followingTotal = '--', followerTotal = '--' } = this.summary ?? {}
    return {
      following: `${labels.following}（${followingTotal}）`,
      followers: `${labels.followers}（${followerTotal}）`,
    }
  }

  async loadSummary(): Promise<void> {
    const attempt = this.#summaries.begin()
    try {
      const summary = await this.#service.fetchFollowSummary()
      // Of two requests on their way, only the later may set the totals. Otherwise an old answer
      // that arrives last would bring back the number from before a change.
      if (attempt.isCurrent) this.summary = summary
    } catch (error) {
      logger.warning(`关注关系汇总加载失败: ${errorDetails(error)}`)
    }
  }

  /** What the user does there shows here afterwards. */
  async openSpace({ user: { userId } }: FollowRelationItem): Promise<void> {
    await openCompanionSpace({ userId, initialTab: 'profile' })
    // This logic may have been closed while the space was being opened.
    if (!this.isAlive) return
    void this.loadSummary()
    // A tab that has no answer yet is left to its own first load.
    for (const list of Object.values(this.tabs.lists)) if (list.hasAnswer) void list.reload()
  }

  /** Who is being followed, or no longer. */
  get changingIds(): ReadonlySet<string> {
    return this.#changing.runningKeys
  }

  /** Follows them, or stops it. While that runs for somebody, it isn't done again. */
  async handleRelationAction({ user: { userId }, following }: FollowRelationItem): Promise<void> {
    if (userId === '') return AppToast.show('目标用户不存在')
    const fallback = following ? '取消关注失败，请稍后重试' : '关注失败，请稍后重试'
    await this.#changing.runWith({ key: userId, fallback }, async () => {
      await (following ? this.#relations.unfollow(userId) : this.#relations.follow(userId))
      // A refusal throws on the line before, so `#apply` sees only changes that the back end has
      // accepted.
      if (this.isAlive) this.#apply(userId, !following)
    })
  }

  /** Shows it at once, and asks again for what may have been on its way without knowing of it. */
  #apply(userId: string, isFollowed: boolean): void {
    const { summary } = this
    // With 12 followed, one more gives 13 and one fewer 11. Without a summary the number is
    // dropped, because `summary?.copyWith` then gives undefined and the labels stay at '--' until
    // the request below is answered.
    const total = (summary?.followingTotal ?? 0) + (isFollowed ? 1 : -1)
    this.summary = summary?.copyWith({ followingTotal: Math.max(0, total) })
    // Beginning a new request also outdates any summary asked for before the change.
    void this.loadSummary()
    const { following, followers } = this.tabs.lists
    // Followers stay in their list either way; only the flag changes.
    followers.items = followers.items.map((item) =>
      item.user.userId === userId ? item.copyWith({ following: isFollowed }) : item,
    )
    // Somebody newly followed isn't inserted by hand: the reload below brings them.
    if (!isFollowed) following.items = following.items.filter(({ user }) => user.userId !== userId)
    // A list that has no answer and no load under way is skipped, since its first load will know
    // of the change anyway.
    if (following.hasAnswer || following.isRefreshing) void following.reload()
    // Who is in this list doesn't depend on the change, so only a load under way, which may carry
    // the old flag, is repeated.
    if (followers.isRefreshing) void followers.reload()
  }
}
