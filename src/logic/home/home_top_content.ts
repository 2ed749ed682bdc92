import { untracked } from '@preact/signals'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { Reloads } from '../../lib_base/controller/reloads'
import { logger } from '../../lib_base/log/x_log'
import type { UserManager } from '../../manager/user/user_manager'
import type { InterestCategoryOption } from '../../model/companion/skill_catalogue'
import type { HomeSpotlightCompanion } from '../../model/home/home_spotlight_companion'
import type { HomeApiService } from '../../service/home/home_api_service'
import { whenBlocked } from '../../service/social/block_changes'

/** The header has room for so many skills. */
const categoryCount = 4

type Ids = readonly string[]

/** What the head of the home page shows of the back end: skills that suit the user, and a companion. */
export class HomeTopContent extends Lifetime {
  @reactive accessor categories: readonly InterestCategoryOption[] = []
  /** Undefined while nobody stands in the spotlight. */
  @reactive accessor spotlightCompanion: HomeSpotlightCompanion | undefined
  readonly #users: UserManager
  readonly #api: HomeApiService
  /** The interests with which the skills were last loaded, until that fails, and last tried again. */
  #loadedFor: Ids | undefined
  #retriedFor: Ids = []

  constructor(users: UserManager, api: HomeApiService) {
    super()
    this.#users = users
    this.#api = api
  }

  /** Loads everything, and the skills again when the user's interests change. */
  open(): void {
    void this.loadSpotlightCompanion()
    whenBlocked(this, (userId) => {
      if (userId === this.spotlightCompanion?.userId) void this.reloadSpotlightCompanion()
    })
    this.effect(() => {
      const { isLogin, interestSkillIds } = this.#users.user
      if (!isLogin || (this.#loadedFor && areSame(this.#loadedFor, interestSkillIds))) return
      untracked(() => void this.reloadCategories())
    })
  }

  get areCategoriesLoading(): boolean {
    return this.#categoryLoads.isRunning
  }
  get isSpotlightCompanionLoading(): boolean {
    return this.#spotlightLoads.isRunning
  }

  async reload(): Promise<void> {
    await Promise.all([this.reloadCategories(), this.reloadSpotlightCompanion()])
  }

  /** Loads the skills unless some are there. */
  async loadCategories(): Promise<void> {
    if (this.categories.length === 0) await this.#categoryLoads.run()
  }

  reloadCategories = () => this.#categoryLoads.run({ fresh: true })
  loadSpotlightCompanion = () => this.#spotlightLoads.run()
  reloadSpotlightCompanion = () => this.#spotlightLoads.run({ fresh: true })

  readonly #categoryLoads = new Reloads(async () => {
    const interests = this.#users.user.interestSkillIds
    this.#loadedFor = interests
    try {
      const skills = await this.#api.fetchSkills()
      if (this.isAlive) this.categories = skills.slice(0, categoryCount)
      this.#retriedFor = []
    } catch (error) {
      logger.warning(`首页技能分类加载失败: error=${error}`)
      this.#loadedFor = undefined
      // It is tried again once for each set of interests.
      if (!this.isAlive || areSame(interests, this.#retriedFor)) return
      this.#retriedFor = interests
      this.#categoryLoads.repeat()
    }
  })

  readonly #spotlightLoads = new Reloads(async () => {
    try {
      const companion = await this.#api.fetchSpotlightCompanion()
      if (this.isAlive) this.spotlightCompanion = companion
    } catch (error) {
      logger.warning(`首页热门陪玩师加载失败: error=${error}`)
    }
  })
}

const areSame = (some: Ids, others: Ids): boolean => some.join('\n') === others.join('\n')
