/*
 * Runs the search page: a submitted keyword is looked up among people on the server and among
 * skills in a catalogue that is loaded once and filtered locally. The panel is derived from the
 * results and the history, and effects react to it: blank text drops the results, and the
 * recommendation panel loads companions to show. Each search replaces the whole results object,
 * while the catalogue and the recommendations belong to the page and outlive it.
 */
import { batch, untracked } from '@preact/signals'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { TextController } from '../../lib_base/controller/text_controller'
import { logger } from '../../lib_base/log/x_log'
import { Attempts } from '../../lib_base/util/attempts'
import { SpSearchHistoryStore } from '../../manager/search/sp_search_history_store'
import { UserManager } from '../../manager/user/user_manager'
import type { InterestCategoryOption, SkillGroupOption } from '../../model/companion/skill_catalogue'
import type { SearchRouteArgs, SearchTab } from '../../model/search/search_route_args'
import type { SearchRecommendedUser, SearchUserSummary } from '../../model/search/search_users'
import { openCompanionSpace, openSkillCompanions } from '../../service/companion/open_companion_pages'
import { AllSkillsApiService } from '../../service/home/all_skills_api_service'
import { SearchApiService } from '../../service/search/search_api_service'
import { SearchResults } from './search_results'

export interface SearchPageLogicOptions extends BaseLogicOptions {
  readonly users?: Pick<UserManager, 'userId'>
  readonly historyStore?: SpSearchHistoryStore
}

/** Finds skills and people by a keyword, and remembers the keywords. Typing alone searches for nothing. */
export class SearchPageLogic extends BaseLogic {
  readonly keyword: TextController
  /** The whole catalogue, which is searched here. */
  readonly skillGroups: PagedList<SkillGroupOption>
  @reactive accessor currentTab: SearchTab
  @reactive accessor history: readonly string[]
  @reactive accessor results: SearchResults | undefined
  @reactive accessor recommendedUsers: readonly SearchRecommendedUser[] = []
  readonly #service = new SearchApiService(this.api)
  readonly #users: Pick<UserManager, 'userId'>
  readonly #historyStore: SpSearchHistoryStore
  /**
   * Recommendations are asked for from two places, the panel and an empty result, so requests can
   * overlap; this tells which one is the newest.
   */
  readonly #recommendations = new Attempts(this)

  constructor(
    { initialKeyword, initialTab }: Required<SearchRouteArgs>,
    {
      users = registry.find(UserManager),
      historyStore = new SpSearchHistoryStore(),
      ...options
    }: SearchPageLogicOptions = {},
  ) {
    super({ viewState: 'idle', ...options })
    this.keyword = new TextController(initialKeyword)
    this.currentTab = initialTab
    this.#users = users
    this.#historyStore = historyStore
    this.history = historyStore.loadHistory(users.userId)
    const catalogue = new AllSkillsApiService(this.api)
    this.skillGroups = new PagedList(this, async () => ({ items: await catalogue.fetchSkillGroups() }), {
      name: '搜索技能分类',
      fallback: '技能分类加载失败',
    })
  }

  protected override onInit(): void {
    super.onInit()
    // Goes to the search directly and not through submitSearch, so a keyword the page was opened
    // with doesn't enter the history.
    if (this.keyword.text !== '') this.#search(this.keyword.text)
    // Runs once at the start and again whenever the text changes. Text that isn't blank leaves the
    // results alone, so they stay in sight while a new keyword is typed.
    this.effect(() => {
      if (this.keyword.text.trim() === '') this.#leaveResults()
    })
    this.effect(() => {
      // The effect should depend only on what panel reads. Untracked keeps signals that are read
      // while the request is being made from starting it again.
      if (this.panel === 'recommendation') untracked(() => void this.#recommend())
    })
  }

  /**
   * Results come before history, and history before recommendations. Without results, clearing the
   * history is therefore enough to bring the recommendations up.
   */
  get panel(): 'result' | 'history' | 'recommendation' {
    if (this.results) return 'result'
    return this.history.length > 0 ? 'history' : 'recommendation'
  }

  submitSearch = (text = this.keyword.text): void => {
    const keyword = text.trim()
    if (keyword === '') return
    // The text, the history and the results change as one step. Otherwise the effects and the page
    // would see states in between, such as the history panel just before the results.
    batch(() => {
      // The field takes the trimmed keyword, so that it matches what is searched for and
      // remembered.
      this.keyword.text = keyword
      this.history = this.#historyStore.saveKeyword(this.#users.userId, keyword)
      this.#search(keyword)
    })
  }

  clearHistory = (): void => {
    this.#historyStore.clearHistory(this.#users.userId)
    // Results that are showing stay; the panel changes only when there are none.
    this.history = []
  }

  switchTab = async (tab: SearchTab): Promise<void> => {
    this.currentTab = tab
    // The catalogue may have failed to load before.
    if (tab === 'skills') await this.skillGroups.loadIfNeeded()
  }

  openUser = ({ userId }: SearchUserSummary): Promise<void> =>
    openCompanionSpace({ userId, initialTab: 'profile' })

  openSkill = (skill: InterestCategoryOption): Promise<void> => openSkillCompanions(skill, 'search')

  #search(keyword: string): void {
    // The older results are let go first. Since each keyword has a list of its own, a late answer
    // to the older one can't end up in the list that is shown.
    this.disown(this.results)
    this.results = this.own(
      new SearchResults(keyword, {
        catalogue: this.skillGroups,
        findUsers: this.#service.searchUsers,
        // Called when a search finds nobody. The results panel is showing then, so the effect for
        // the recommendation panel wouldn't load any.
        recommend: () => this.#recommend(),
      }),
    )
    void this.results.users.load()
    // Asks for the catalogue on the first search, or again after a failure; once it is loaded,
    // later searches reuse it.
    void this.skillGroups.loadIfNeeded()
  }

  #leaveResults(): void {
    // Called from the effect on the text. A tracked read would make that effect depend on the
    // results, which it changes itself on the next line.
    this.disown(untracked(() => this.results))
    this.results = undefined
  }

  /**
   * Never rejects for a failed request, so callers need no handling of their own: the failure is
   * logged and counts as an empty list, which also replaces companions shown before.
   */
  async #recommend(): Promise<void> {
    const attempt = this.#recommendations.begin()
    const users = await this.#service.fetchRecommendedUsers().catch((error) => {
      logger.warning(`推荐陪玩师加载失败: ${error}`)
      return []
    })
    // A slower, older request must not overwrite what a newer one has brought.
    if (attempt.isCurrent) this.recommendedUsers = users
  }
}
