import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { Reloads } from '../../../lib_base/controller/reloads'
import { UserAction } from '../../../lib_base/controller/user_action'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { Attempts } from '../../../lib_base/util/attempts'
import { UserManager } from '../../../manager/user/user_manager'
import type { UserIdentity } from '../../../model/user/user_enums'
import type { UserResp } from '../../../model/user/user_resp'
import { HomeProfileApiService } from '../../../service/home/home_profile_api_service'
import { HomeProfileCompanionStatus } from './home_profile_companion_status'

export interface HomeProfileLogicOptions {
  readonly service?: HomeProfileApiService
  readonly users?: UserManager
}

/** What the user has; each is undefined until it is known. */
export interface HomeProfileAssets {
  readonly availableCoupons?: number
  /** In yuan. */
  readonly availableIncomeAmount?: string
  readonly visitorTotal?: number
}

/** The mine tab: who the user is and what they have, as a player or as a companion. */
export class HomeProfileLogic extends BaseLogic {
  @reactive accessor assets: HomeProfileAssets = {}
  readonly companionStatus: HomeProfileCompanionStatus
  readonly #service: HomeProfileApiService
  readonly #users: UserManager
  /** Looks for the user's record; a change of identity or status makes them stale. */
  readonly #looks = new Attempts(this)
  readonly #switching = new UserAction(this, { fallback: '身份切换失败，请重试', afterClose: 'tell' })

  constructor({
    service = new HomeProfileApiService(),
    users = registry.find(UserManager),
  }: HomeProfileLogicOptions = {}) {
    super({ viewState: 'idle' })
    this.#service = service
    this.#users = users
    this.companionStatus = new HomeProfileCompanionStatus(users, service, {
      drop: () => this.#looks.cancel(),
      repeat: () => void this.refresh(),
    })
  }

  get user(): UserResp {
    return this.#users.user
  }

  /** The user may act as a companion or as a player. */
  get canSwitch(): boolean {
    return this.user.companionSummary?.canSwitchPanel ?? false
  }

  /** For whenever the tab comes into view. */
  refresh = (): Promise<void> => this.#refreshes.run({ fresh: true })

  readonly #refreshes = new Reloads(async () => {
    if (this.#users.isLogin)
      await Promise.all([this.#refreshUser(), this.#loadAssets(), this.#loadVisitors()])
  })

  async #refreshUser(): Promise<void> {
    if (this.#switching.isRunning || this.companionStatus.submitting.size > 0) return
    const look = this.#looks.begin()
    const { session } = this.#users
    try {
      const answer = await this.#service.fetchUser()
      if (look.isCurrent && answer.hasCurrentIdentityField) await session.merge(answer, 'refresh')
    } catch (error) {
      logger.warning(`我的页用户资料刷新失败: ${errorDetails(error)}`)
    }
  }

  async #loadAssets(): Promise<void> {
    await this.#load('资产', async () => {
      const [{ availableCount: availableCoupons }, { availableIncomeAmount }] = await Promise.all([
        this.#service.fetchCouponSummary(),
        this.#service.fetchIncomeSummary(),
      ])
      return { availableCoupons, availableIncomeAmount }
    })
  }

  async #loadVisitors(): Promise<void> {
    await this.#load('访问记录', async () => {
      const { visitorTotal } = await this.#service.fetchVisitSummary()
      return { visitorTotal }
    })
  }

  /** What can't be loaded stays as it was last known. */
  async #load(name: string, load: () => Promise<HomeProfileAssets>): Promise<void> {
    const { session } = this.#users
    try {
      const assets = await load()
      if (session.isCurrent) this.assets = { ...this.assets, ...assets }
    } catch (error) {
      logger.warning(`我的页${name}摘要加载失败: ${errorDetails(error)}`)
    }
  }

  /** Everything that follows the user shows the other panel then. False when nothing has changed. */
  async switchIdentity(target: UserIdentity): Promise<boolean> {
    const { isLogin, session } = this.#users
    if (!isLogin) return false
    const log = `我的页身份切换失败: target=${target}`
    const isSwitched = await this.#switching.runWith({ log }, async () => {
      this.#looks.cancel()
      const answer = await this.#service.switchIdentity(target)
      if (!answer.hasCurrentIdentityField) throw new Error('身份切换响应缺少当前身份')
      return session.merge(answer, 'refresh')
    })
    return isSwitched ?? false
  }
}
