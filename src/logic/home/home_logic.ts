import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { navigator } from '../../lib_base/routers/navigator'
import { UserManager } from '../../manager/user/user_manager'
import type { InterestCategoryOption } from '../../model/companion/skill_catalogue'
import type { SkillCompanionListRouteArgs } from '../../model/companion/skill_companion_list_route_args'
import type { InviteOrderRouteArgs } from '../../model/invite_order/invite_order_route_args'
import type { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { HomeApiService } from '../../service/home/home_api_service'
import { HomeFeedLogic, type LinkOpener } from './home_feed_logic'
import { HomeTopContent } from './home_top_content'
import { LiveRoomEntrance } from './live_room_entrance'

export interface HomeLogicOptions {
  readonly openLink: LinkOpener
  readonly users?: UserManager
  readonly homeApi?: HomeApiService
}

/** The page that every sign-in leads to: its tabs, and the ways from it to other pages. */
export class HomeLogic extends BaseLogic {
  /** Which of the five tabs shows. */
  @reactive accessor tabIndex = 0
  readonly top: HomeTopContent
  readonly feed: HomeFeedLogic
  readonly #users: UserManager
  readonly #rooms = new LiveRoomEntrance()

  constructor({
    openLink,
    users = registry.find(UserManager),
    homeApi = new HomeApiService(),
  }: HomeLogicOptions) {
    super({ viewState: 'idle' })
    this.#users = users
    this.top = this.own(new HomeTopContent(users, homeApi))
    this.feed = this.own(
      new HomeFeedLogic({
        homeApi,
        openLink,
        openLiveRoom: this.openLiveRoom,
        reloadTopContent: () => this.top.reload(),
      }),
    )
  }

  protected override onInit(): void {
    super.onInit()
    this.top.open()
    this.feed.open()
  }

  /** Companions see the open orders of others on the order tab, while they are companions; players see their own. */
  get showsOrderHall(): boolean {
    const { isCompanion, hasCurrentIdentityField, currentIdentity } = this.#users.user
    return isCompanion && (!hasCurrentIdentityField || currentIdentity === 'companion')
  }

  switchTab(index: number): void {
    this.tabIndex = index
  }

  openLiveRoom = (room: LiveRoomRouteArgs) => this.#rooms.open(room)
  openLeaderboard = () => navigator.push('/home/leaderboard')
  openSearch = () => this.#openForUser('/search')
  openAllSkills = () => this.#openForUser('/home/all-skills')
  openDynamicPlaza = () => this.#openForUser('/dynamics/plaza')

  openInviteOrderCreate(): Promise<unknown> {
    const args: InviteOrderRouteArgs = { source: 'home:fast-order' }
    return navigator.push('/invite-order/create', args)
  }

  openSkillCompanions({ id, name }: InterestCategoryOption): Promise<void> {
    const args: SkillCompanionListRouteArgs = { skillId: id, skillName: name, source: 'home' }
    return this.#openForUser('/home/skill-companions', args)
  }

  /** The session may have ended a moment ago. */
  async #openForUser(page: string, args?: unknown): Promise<void> {
    if (this.#users.isLogin) await navigator.push(page, args)
  }
}
