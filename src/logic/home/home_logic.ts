import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { openPage, type PageName, preparePage } from '../../lib_base/routers/open_page'
import { UserManager } from '../../manager/user/user_manager'
import type { InterestCategoryOption } from '../../model/companion/skill_catalogue'
import { picturesLoaded } from '../../platform/image_cache/pictures_loaded'
import { outsideServices } from '../../platform/outside_services'
import { openSkillCompanions } from '../../service/companion/open_companion_pages'
import { HomeApiService } from '../../service/home/home_api_service'
import { HomeFeedLogic, type LinkOpener } from './home_feed_logic'
import { HomeTopContent } from './home_top_content'

export interface HomeLogicOptions extends Pick<BaseLogicOptions, 'clock'> {
  readonly openLink: LinkOpener
  readonly users?: UserManager
  readonly homeApi?: HomeApiService
  /** Settles when the pictures on the screen are there. */
  readonly picturesLoaded?: () => Promise<void>
}

/** The tabs, where people go from them most, and what a call from somebody else opens at any moment. */
const nextPages: readonly PageName[] = [
  '/home/orders',
  '/invite-order/hall-tab',
  '/home/rooms',
  '/chat/conversations',
  '/home/mine',
  '/companion/space',
  '/orders/confirm',
  '/chat/detail',
  '/call/session',
]

/** What this page shows comes first; after this long, the code of other pages is loaded all the same. */
const longestWaitMs = 10_000

/** The page that every sign-in leads to: its tabs, and the ways from it to other pages. */
export class HomeLogic extends BaseLogic {
  /** Which of the five tabs shows. */
  @reactive accessor tabIndex = 0
  readonly top: HomeTopContent
  readonly feed: HomeFeedLogic
  readonly #users: UserManager
  readonly #picturesLoaded: () => Promise<void>

  constructor(options: HomeLogicOptions) {
    const { openLink, clock, users = registry.find(UserManager), homeApi = new HomeApiService() } = options
    super({ viewState: 'idle', clock })
    this.#users = users
    this.#picturesLoaded = options.picturesLoaded ?? picturesLoaded
    this.top = this.own(new HomeTopContent(users, homeApi))
    this.feed = this.own(
      new HomeFeedLogic({
        homeApi,
        openLink,
        reloadTopContent: () => this.top.reload(),
      }),
    )
  }

  protected override onInit(): void {
    super.onInit()
    this.top.open()
    this.feed.open()
  }

  protected override onReady(): void {
    super.onReady()
    const stopWaiting = this.after(longestWaitMs, () => this.#prepareOthers())
    void this.feed.firstCards.then(this.#picturesLoaded).then(() => {
      stopWaiting()
      this.#prepareOthers()
    })
  }

  /** Loads the code of other pages, so that they open at once, also without a network. */
  #prepareOthers(): void {
    if (!this.isAlive) return
    for (const name of nextPages) preparePage(name)
    // What doesn't load now does when it's needed.
    this.after(4_000, () => void outsideServices.prepareRtcEngine().catch(() => {}))
  }

  /** Companions see the open orders of others on the order tab, while they are companions; players see their own. */
  get showsOrderHall(): boolean {
    const { isCompanion, hasCurrentIdentityField, currentIdentity } = this.#users.user
    return isCompanion && (!hasCurrentIdentityField || currentIdentity === 'companion')
  }

  switchTab(index: number): void {
    this.tabIndex = index
  }

  openLeaderboard = () => openPage('/home/leaderboard')
  openInviteOrderCreate = () => openPage('/invite-order/create', { source: 'home:fast-order' })
  openSearch = () => this.#forUser(() => openPage('/search'))
  openAllSkills = () => this.#forUser(() => openPage('/home/all-skills'))
  openDynamicPlaza = () => this.#forUser(() => openPage('/dynamics/plaza'))
  openSkillCompanions = (skill: InterestCategoryOption) =>
    this.#forUser(() => openSkillCompanions(skill, 'home'))

  /** The session may have ended a moment ago. */
  async #forUser(open: () => Promise<unknown>): Promise<void> {
    if (this.#users.isLogin) await open()
  }
}
