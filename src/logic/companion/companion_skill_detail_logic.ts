/*
 * Holds one skill while a companion edits it, and sends it as a whole when it is submitted. The
 * skill comes from the route's arguments as a draft, or is loaded by its id. Edits from the two
 * setting pages return through openPage and go through change, which replaces the skill by a copy,
 * so views that read the reactive field follow. Submitting checks the skill, creates it first if
 * it is a draft, and then either returns to the workbench or stays with the reason for the
 * refusal.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { backToPage, openPage } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CompanionSkillDetailResp } from '../../model/companion/companion_skill_detail_resp'
import {
  type CompanionSkillDetailArgs,
  CompanionSkillIntroLevelArgs,
  CompanionSkillServiceSettingArgs,
} from '../../model/companion/companion_skill_route_args'
import type { CompanionSkillServiceItemDraft } from '../../model/companion/companion_skill_service_item_draft'
import { companionSkillReviews } from '../../model/companion/companion_status'
import { nextMicros } from '../../platform/clock/clock'
import { CompanionSkillApiService } from '../../service/companion/companion_skill_api_service'
import { VoiceClipPlayer, type VoiceClipPlayerParts } from '../common/voice/voice_clip_player'
import { type EditedSkill, SkillPromotions } from './skill_promotions'

export interface CompanionSkillDetailOptions extends BaseLogicOptions {
  readonly createMedia?: VoiceClipPlayerParts['createMedia']
}

/** One skill of a companion while it is edited. Nothing reaches the back end before all of it is submitted. */
export class CompanionSkillDetailLogic extends BaseLogic implements EditedSkill {
  /** As it was loaded, with every change since. */
  @reactive accessor skill: CompanionSkillDetailResp | undefined
  /**
   * Gets this logic as its EditedSkill, so changes to promotions end up in the same skill that
   * submit sends.
   */
  readonly promotions = new SkillPromotions(this)
  /** The back end doesn't know the skill yet. */
  readonly isDraftMode: boolean
  readonly #service = new CompanionSkillApiService(this.api)
  readonly #submitting = new UserAction(this, { fallback: '保存失败', afterClose: 'keepQuiet' })
  readonly #voice: VoiceClipPlayer
  /** The id of a draft that was created but not accepted: the next try doesn't create it again. */
  #createdSkillId = ''

  constructor(
    readonly args: CompanionSkillDetailArgs,
    private readonly route: Route,
    { createMedia, ...options }: CompanionSkillDetailOptions = {},
  ) {
    // A draft has everything it needs and can be shown at once; any other skill begins as busy
    // until loadInitial has its answer. The options come last, so a viewState given by the caller
    // wins.
    super({ viewState: args.draftDetail ? 'idle' : 'busy', ...options })
    this.skill = args.draftDetail
    this.isDraftMode = args.draftDetail !== undefined
    this.#voice = this.own(
      new VoiceClipPlayer(
        { name: '陪玩技能详情语音', failure: '语音播放失败，请稍后重试' },
        { clock: options.clock, createMedia },
      ),
    )
  }

  protected override onInit(): void {
    // A draft must not be loaded, as the back end has no skill under its id.
    if (!this.isDraftMode) void this.loadInitial()
  }

  loadInitial = async (): Promise<void> => {
    const { normalizedCompanionSkillId: id } = this.args
    this.setBusy()
    try {
      this.skill = await this.#service.fetchSkill(id)
      this.setIdle()
    } catch (error) {
      logger.error(`陪玩技能详情初始加载失败: companionSkillId=${id}`, { error })
      this.setFailed(error, '技能详情加载失败')
    }
  }

  get title(): string {
    // A name made of spaces alone is trimmed to '' and also gives way to the general title.
    return this.skill?.skillName.trim() || '技能详情'
  }

  get saveButtonLabel(): string {
    return this.isDraftMode ? '提交审核' : '保存'
  }

  get isSubmitting(): boolean {
    return this.#submitting.isRunning
  }

  change(changes: Partial<CompanionSkillDetailResp>): void {
    // Does nothing while no skill is loaded. Afterwards the fields that aren't named in the
    // changes keep their values.
    this.skill = this.skill?.copyWith(changes)
  }

  async openIntroLevelSetting(): Promise<void> {
    const { skill } = this
    if (!skill) return
    // A clip that still plays would be heard in what is recorded on that page.
    void this.#voice.stop()
    const content = await openPage(
      '/companion/skill-management/detail/intro-level',
      new CompanionSkillIntroLevelArgs({
        companionSkillId: skill.id,
        catalogSkillId: skill.catalogSkillId,
        content: skill.content,
        skillLevelOptions: skill.skillLevelOptions,
      }),
    )
    // Whoever leaves that page without saving returns nothing, and the skill stays as it is.
    if (content) this.change({ content })
  }

  /** Without a service, one is added. */
  async openServiceSetting(serviceItem?: CompanionSkillServiceItemDraft): Promise<void> {
    const { skill } = this
    if (!skill) return
    const item = await openPage(
      '/companion/skill-management/detail/service-setting',
      new CompanionSkillServiceSettingArgs({
        companionSkillId: skill.id,
        catalogSkillId: skill.catalogSkillId,
        serviceItemId: serviceItem?.id ?? '',
        serviceItem,
        skillPriceOptions: skill.skillPriceOptions,
        unitTemplateOptions: skill.unitTemplateOptions,
        nextSortOrder: skill.serviceItems.length + 1,
      }),
    )
    if (item) this.#putServiceItem(item)
  }

  #putServiceItem(item: CompanionSkillServiceItemDraft): void {
    const items = this.skill?.serviceItems ?? []
    const known = items.findIndex(({ id }) => id === item.id)
    // An unknown id gets the place after the last item, where toSpliced finds nothing to remove
    // and just inserts. With two items, a new one goes to place 2 and gets sortOrder 3, while an
    // edited first one replaces place 0 and keeps sortOrder 1.
    const place = known < 0 ? items.length : known
    this.change({ serviceItems: items.toSpliced(place, 1, item.copyWith({ sortOrder: place + 1 })) })
  }

  get isVoicePlaying(): boolean {
    // The player names the clip it plays by its key, and '' stands for silence.
    return this.#voice.playing !== ''
  }

  async playVoiceIntro(): Promise<void> {
    // The fallbacks let a skill that hasn't loaded be treated like one without a voice. The
    // address also serves as the key, so a second tap on the same clip stops it.
    const { voiceIntroUrl: source = '', voiceDurationSeconds: seconds } = this.skill?.content ?? {}
    if (source === '') AppToast.show('暂未添加语音介绍')
    else await this.#voice.toggle({ key: source, source, seconds })
  }

  /** Sends the whole skill for review, and goes back to the workbench once the back end has taken it. */
  submit = async (): Promise<void> => {
    // Comes before the checks, so a double tap neither shows a message nor sends a second request.
    if (this.isSubmitting) {
      logger.info('陪玩技能详情提交已忽略: 当前正在提交')
      return
    }
    const { skill } = this
    const fault = faultOf(skill)
    // faultOf already reports a missing skill; testing it again tells the compiler that skill is
    // defined from here on.
    if (!skill || fault) {
      logger.warning(`陪玩技能详情提交已拦截: ${fault}`)
      AppToast.show(fault)
      return
    }
    const about = `traceId=companion_skill_submit_${nextMicros()} draftMode=${this.isDraftMode}`
    logger.info(`陪玩技能详情提交开始: ${about}`)
    this.showPbDialog('资料提交中')
    const log = `陪玩技能详情提交失败: ${about}`
    // Sends the skill as it was at the tap. Since change makes copies, a later edit can't alter
    // what is being sent.
    const answer = await this.#submitting.runWith({ log }, () => this.#send(skill))
    // Closed before the outcome is looked at, so the dialog also goes when the request failed or
    // the page was left.
    this.closePbDialog()
    // Without an answer the edited skill is kept for another try.
    if (!answer || !this.isAlive) return
    this.skill = answer
    // A refusal keeps the companion on this page, where the skill now carries the review's remark.
    // Every other state leads back to the workbench.
    if (answer.contentReviewStatus !== 'rejected') {
      backToPage('/companion/skill-management', undefined, this.route)
    }
    AppToast.show(this.#outcomeOf(answer))
  }

  async #send(skill: CompanionSkillDetailResp): Promise<CompanionSkillDetailResp | undefined> {
    const id = this.isDraftMode ? await this.#create() : this.args.normalizedCompanionSkillId
    // Creating takes a request of its own. If the page was left during it, the skill exists but
    // isn't submitted, and submit gets undefined.
    return this.isAlive ? this.#service.submitSkill(id, skill) : undefined
  }

  async #create(): Promise<string> {
    // The request is made only while no id is stored. When creation succeeds and submission fails,
    // the next try finds the id, for example 'new-canyon', and goes straight to submitting.
    this.#createdSkillId ||= (await this.#service.createSkill(this.args.normalizedCatalogSkillId)).id
    // An empty id would end up in the path of the submission. It counts as a failure instead, and
    // because '' is falsy the next try creates the skill again.
    if (this.#createdSkillId === '') throw new Error('技能创建失败，请稍后重试')
    return this.#createdSkillId
  }

  #outcomeOf({ contentReviewStatus, lastReviewRemark }: CompanionSkillDetailResp): string {
    const { outcome } = companionSkillReviews[contentReviewStatus]
    // Tested before the draft mode, so a refused draft shows its reason and not that it was
    // submitted.
    if (contentReviewStatus === 'rejected')
      return lastReviewRemark ? `资料未通过：${lastReviewRemark}` : outcome
    return this.isDraftMode ? '已提交审核' : outcome
  }
}

/** What the companion has to do first, or ''. */
function faultOf(skill: CompanionSkillDetailResp | undefined): string {
  // The order matters: the later checks read the skill, and the companion is told the first fault
  // alone.
  if (!skill) return '技能详情加载中，请稍后重试'
  if (!skill.content.isValid) return '请完善技能等级和介绍'
  // Needs a check of its own, because every() is true for an empty list.
  if (skill.serviceItems.length === 0) return '请至少添加一个服务'
  return skill.serviceItems.every((item) => item.isValid) ? '' : '请完善服务名称、价格和单位'
}
