import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { RefreshController, type RefreshResult } from '../../lib_base/controller/refresh_controller'
import { logger } from '../../lib_base/log/x_log'
import { Attempts } from '../../lib_base/util/attempts'
import type { CompanionScoreResp } from '../../model/companion/companion_score_resp'
import { CompanionManageApiService } from '../../service/companion/companion_manage_api_service'

/** A companion's score, for all skills or for the one that was chosen. */
export class CompanionScoreLogic extends BaseLogic {
  @reactive accessor score: CompanionScoreResp | undefined
  /** What shows or is on its way; '' for all skills. */
  @reactive accessor selectedSkillId = ''
  /** Another score is on its way while one shows. */
  @reactive accessor isRefreshing = false
  readonly refreshController = new RefreshController()
  readonly #service = new CompanionManageApiService(this.api)
  readonly #loads = new Attempts(this)
  /** The newest load, while it runs. */
  #running: { readonly skillId: string; readonly result: Promise<RefreshResult> } | undefined

  protected override onInit(): void {
    void this.refreshPage()
  }

  get selectedSkillName(): string {
    const options = this.score?.skillOptions ?? []
    const selected = options.find(({ companionSkillId }) => companionSkillId === this.selectedSkillId)
    return this.selectedSkillId === '' ? '全部技能' : (selected?.skillName ?? '全部技能')
  }

  refreshPage = (): Promise<RefreshResult> => this.#loadScore(this.selectedSkillId)

  /** The skill's name shows at once, and goes again when its score can't be had. */
  async selectSkill(companionSkillId: string): Promise<void> {
    const skillId = companionSkillId.trim()
    if (skillId === this.selectedSkillId && this.score) return
    this.selectedSkillId = skillId
    await this.#loadScore(skillId)
  }

  #loadScore(skillId: string): Promise<RefreshResult> {
    if (this.#running?.skillId !== skillId) this.#running = { skillId, result: this.#load(skillId) }
    return this.#running.result
  }

  async #load(skillId: string): Promise<RefreshResult> {
    const load = this.#loads.begin()
    if (this.score) this.isRefreshing = true
    else this.setBusy()
    try {
      const score = await this.#service.fetchScore(skillId)
      if (!load.isCurrent) return 'stale'
      this.score = score
      this.#settle()
      return 'success'
    } catch (error) {
      logger.error('综合评分加载失败', { error })
      if (!load.isCurrent) return 'stale'
      this.#settle()
      if (this.score) this.toastError(error, '综合评分加载失败，请稍后重试')
      return 'fail'
    }
  }

  #settle(): void {
    this.#running = undefined
    this.isRefreshing = false
    this.selectedSkillId = this.score?.selectedCompanionSkillId ?? ''
    if (this.score) this.setIdle()
    else this.setError(9999, '综合评分加载失败')
  }
}
