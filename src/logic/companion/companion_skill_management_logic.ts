import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { RefreshController, type RefreshResult } from '../../lib_base/controller/refresh_controller'
import { logger } from '../../lib_base/log/x_log'
import { LostAnswer } from '../../lib_base/net/api_result'
import { openPage } from '../../lib_base/routers/open_page'
import { Attempts } from '../../lib_base/util/attempts'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type {
  CompanionManageOverviewResp,
  CompanionManageSkillItem,
} from '../../model/companion/companion_manage_overview_resp'
import { CompanionSkillDetailArgs } from '../../model/companion/companion_skill_route_args'
import { nextMicros } from '../../platform/clock/clock'
import { CompanionManageApiService } from '../../service/companion/companion_manage_api_service'

/** A companion's own skills: their order, which of them buyers see, and whether any can be ordered now. */
export class CompanionSkillManagementLogic extends BaseLogic {
  @reactive accessor overview: CompanionManageOverviewResp | undefined
  @reactive accessor isAcceptOrderSubmitting = false
  @reactive accessor visibilitySubmittingSkillIds: ReadonlySet<string> = new Set()
  readonly refreshController = new RefreshController()
  readonly #service = new CompanionManageApiService(this.api)
  readonly #loads = new SingleFlight<RefreshResult>()
  /** Looks at the overview; a change makes them stale. */
  readonly #looks = new Attempts(this)
  #isReorderSubmitting = false

  protected override onInit(): void {
    void this.loadInitial()
  }

  /** What shows already stays until the answer comes, and when none does. */
  loadInitial = (): Promise<RefreshResult> => this.#loads.run(() => this.#load())

  refreshPage = (): Promise<RefreshResult> =>
    this.#loads.run(() => this.#load({ showRefreshErrorToast: true }))

  async #load({ showRefreshErrorToast = false } = {}): Promise<RefreshResult> {
    if (!this.overview) this.setBusy()
    try {
      const look = this.#looks.begin()
      const overview = await this.#service.fetchOverview()
      if (this.isAlive && !look.isCurrent) return await this.#load({ showRefreshErrorToast })
      this.overview = overview
      this.setIdle()
      return 'success'
    } catch (error) {
      const hasCachedOverview = this.overview !== undefined
      logger.error(`陪玩技能管理初始加载失败: hasCachedOverview=${hasCachedOverview}`, { error })
      const fallback = '技能管理页加载失败'
      if (!hasCachedOverview) this.setFailed(error, fallback)
      else if (showRefreshErrorToast && this.isAlive) this.toastError(error, fallback)
      return 'fail'
    }
  }

  /** Shows the new order at once. `newIndex` is counted without the skill that moves. */
  async reorderSkills(oldIndex: number, newIndex: number): Promise<void> {
    const about = `oldIndex=${oldIndex} newIndex=${newIndex}`
    if (this.#isReorderSubmitting) {
      logger.info(`陪玩技能管理排序已忽略: 当前正在提交 ${about}`)
      return
    }
    const before = this.overview?.skills ?? []
    const moved = before[oldIndex]
    if (!moved || before.length < 2) {
      logger.warning(`陪玩技能管理排序已拦截: overview 不可用或技能数不足 skillCount=${before.length}`)
      return
    }
    this.#isReorderSubmitting = true
    const ids = before.map(({ id }) => id)
    const order = ids.toSpliced(oldIndex, 1).toSpliced(newIndex, 0, moved.id)
    this.#showInOrder(order)
    await this.#change({
      name: '陪玩技能管理排序',
      trace: 'companion_skill_reorder',
      about: `${about} order=${order}`,
      fallback: '排序保存失败，请重试',
      send: () => this.#service.reorderSkills(order),
      // The order that the back end has kept is the one that counts.
      accept: (overview) => {
        this.overview = overview
      },
      undo: () => this.#showInOrder(ids),
    })
    this.#isReorderSubmitting = false
  }

  /** Leaves alone what else has changed meanwhile. */
  #showInOrder(ids: readonly string[]): void {
    const skills = this.overview?.skills.toSorted((a, b) => ids.indexOf(a.id) - ids.indexOf(b.id))
    this.overview = this.overview?.copyWith({ skills, primaryCompanionSkillId: skills?.[0]?.id })
  }

  isVisibilitySubmitting = (id: string): boolean => this.visibilitySubmittingSkillIds.has(id.trim())

  /** The switch shows the new state once the back end has it. */
  async toggleSkillVisibility(item: CompanionManageSkillItem, visible: boolean): Promise<void> {
    const id = item.id.trim()
    if (id === '') {
      logger.warning('陪玩技能管理切换可见性已拦截: skillId 为空')
      return
    }
    if (this.isVisibilitySubmitting(id)) {
      logger.info(`陪玩技能管理切换可见性已忽略: skillId=${id} 正在提交`)
      return
    }
    this.visibilitySubmittingSkillIds = new Set([...this.visibilitySubmittingSkillIds, id])
    await this.#change({
      name: '陪玩技能管理切换可见性',
      trace: 'companion_skill_visibility',
      about: `skillId=${id} visible=${visible}`,
      fallback: '切换技能状态失败',
      send: () => this.#service.changeSkillVisibility(id, visible),
      accept: (answer) => {
        const skills = this.overview?.skills.map((skill) => (skill.id === answer.id ? answer : skill))
        this.overview = this.overview?.copyWith({ skills })
        AppToast.show(visible ? '技能已公开' : '技能已隐藏')
      },
    })
    this.visibilitySubmittingSkillIds = new Set(
      [...this.visibilitySubmittingSkillIds].filter((each) => each !== id),
    )
  }

  /** Changes only what this page shows: the user's record learns of it with its next refresh. */
  async toggleAcceptOrder(enabled: boolean): Promise<void> {
    if (this.isAcceptOrderSubmitting) {
      logger.info(`陪玩技能管理切换接单已忽略: 当前正在提交 enabled=${enabled}`)
      return
    }
    if (!this.overview) {
      logger.warning('陪玩技能管理切换接单已拦截: overview 为空')
      return
    }
    this.isAcceptOrderSubmitting = true
    await this.#change({
      name: '陪玩技能管理切换接单',
      trace: 'companion_accept_order',
      about: `enabled=${enabled}`,
      fallback: '切换接单状态失败',
      send: () => this.#service.changeAcceptOrderStatus(enabled),
      accept: (overview) => {
        this.overview = overview
        AppToast.show(enabled ? '已开启接单' : '已暂停接单')
      },
    })
    this.isAcceptOrderSubmitting = false
  }

  /** Sends a change, and tells of a failure. What arrives after the page has closed is dropped. */
  async #change<Answer>(change: Change<Answer>): Promise<void> {
    const { name, about, send, accept, undo, fallback } = change
    const traceId = `${change.trace}_${nextMicros()}`
    logger.info(`${name}开始: traceId=${traceId} ${about}`)
    try {
      const answer = await send()
      if (!this.isAlive) return
      this.#looks.cancel()
      accept(answer)
      logger.info(`${name}成功: traceId=${traceId}`)
    } catch (error) {
      logger.error(`${name}失败: traceId=${traceId} ${about}`, { error })
      undo?.()
      if (!this.isAlive) return
      this.toastError(error, fallback)
      // The back end may have made the change.
      if (error instanceof LostAnswer) {
        this.#looks.cancel()
        void this.loadInitial()
      }
    }
  }

  async openSkillDetail({ id, catalogSkillId }: CompanionManageSkillItem): Promise<void> {
    await openPage(
      '/companion/skill-management/detail',
      new CompanionSkillDetailArgs({ companionSkillId: id, catalogSkillId }),
    )
    await this.#lookAgain()
  }

  /** Even an addition that failed may have left a draft. */
  async openAddSkillPage(): Promise<void> {
    await openPage('/companion/skill-management/add-skill')
    await this.#lookAgain()
  }

  /** What was asked for before that page changed something is old. */
  async #lookAgain(): Promise<void> {
    this.#looks.cancel()
    if (this.isAlive) await this.loadInitial()
  }
}

interface Change<Answer> {
  /** As the log lines name it. */
  readonly name: string
  readonly trace: string
  readonly about: string
  readonly fallback: string
  readonly send: () => Promise<Answer>
  readonly accept: (answer: Answer) => void
  readonly undo?: () => void
}
