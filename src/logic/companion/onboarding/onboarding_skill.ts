import { reactive } from '../../../lib_base/controller/reactive'
import { TextController } from '../../../lib_base/controller/text_controller'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import { countCharacters } from '../../../lib_base/util/characters'
import { extensionOf } from '../../../lib_base/util/file_name'
import { type JsonMap, readInt, readRawText, readText } from '../../../lib_base/util/record_reader'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { CompanionOnboardingDraftStore } from '../../../manager/companion/companion_onboarding_draft_store'
import { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import type { CompanionSkillConfigResp } from '../../../model/companion/companion_skill_config_resp'
import type { CompanionSkillLevelOption } from '../../../model/companion/companion_skill_content_draft'
import {
  type CompanionSkillPriceOption,
  findSkillPriceOption,
} from '../../../model/companion/companion_skill_service_item_draft'
import type { CompanionUnitTemplateOption } from '../../../model/companion/companion_unit_template_option'
import type { SubmitCompanionApplicationReq } from '../../../model/companion/submit_companion_application_req'
import { nextMicros } from '../../../platform/clock/clock'
import { fileStore } from '../../../platform/files/browser_file_store'
import type { FileStore } from '../../../platform/files/file_store'
import { AppUploadService } from '../../../service/upload/app_upload_service'
import { uploadedUrlOf } from '../../../service/upload/uploaded_url'
import { VoiceIntroduction } from '../../common/voice/voice_introduction'
import { tellingAction } from './action_failure'
import type { OnboardingContext } from './onboarding_context'
import { OnboardingForm } from './onboarding_form'
import type { OnboardingMobile } from './onboarding_mobile'
import type { OnboardingProfile } from './onboarding_profile'

export interface OnboardingSkillParts {
  readonly draft: CompanionOnboardingDraftStore
  readonly mobile: Pick<OnboardingMobile, 'mobileBound' | 'isBindingMobile'>
  readonly profile: Pick<OnboardingProfile, 'uploadingAvatar'>
  readonly voice?: VoiceIntroduction
  readonly uploads?: Pick<AppUploadService, 'uploadLocalFile'>
  readonly files?: Pick<FileStore, 'read' | 'write'>
}

/**
 * The first skill, which the application is about. An old application may name a level, a unit or a price that isn't
 * offered any more: its id stays here, but nothing is selected.
 */
export class OnboardingSkill extends OnboardingForm {
  @reactive accessor selectedSkillLevelId = ''
  @reactive accessor selectedUnitTemplateId = ''
  @reactive accessor selectedSkillPriceOptionId = ''
  /** What there is to choose from. It stays while the page of an application that was just sent goes. */
  @reactive accessor config: CompanionSkillConfigResp | undefined
  @reactive accessor #units: readonly CompanionUnitTemplateOption[] = []
  readonly skillIntroductionController = new TextController()
  readonly voice: VoiceIntroduction
  readonly #submitting = new UserAction(this, { fallback: '提交申请失败', ...tellingAction })
  readonly #onboarding: OnboardingContext
  readonly #parts: Pick<OnboardingSkillParts, 'mobile' | 'profile'>
  readonly #uploads: Pick<AppUploadService, 'uploadLocalFile'>
  readonly #files: Pick<FileStore, 'read' | 'write'>

  constructor(onboarding: OnboardingContext, parts: OnboardingSkillParts) {
    super(parts.draft)
    this.#onboarding = onboarding
    this.#parts = parts
    this.#uploads = parts.uploads ?? new AppUploadService()
    this.#files = parts.files ?? fileStore
    this.voice = this.own(parts.voice ?? new VoiceIntroduction({ keepsRecording: true }))
    this.effect(() => void this.#keepRecording(this.voice.draft))
  }

  /** The levels that fit the gender on record. */
  get availableSkillLevelOptions(): readonly CompanionSkillLevelOption[] {
    const { gender } = this.#onboarding.userManager.user
    const options = this.config?.skillLevelOptions ?? []
    return options.filter(({ genderScope }) => genderScope === 'all' || genderScope === gender)
  }

  get availableUnitTemplates(): readonly CompanionUnitTemplateOption[] {
    const allowed = this.config?.allowedUnitTemplateIds ?? []
    return this.#units.filter(({ id }) => allowed.includes(id))
  }

  get availableSkillPriceOptions(): readonly CompanionSkillPriceOption[] {
    return this.config?.skillPriceOptions ?? []
  }

  get selectedSkillLevel(): CompanionSkillLevelOption | undefined {
    return this.availableSkillLevelOptions.find(({ id }) => id === this.selectedSkillLevelId)
  }

  get selectedUnitTemplate(): CompanionUnitTemplateOption | undefined {
    return this.availableUnitTemplates.find(({ id }) => id === this.selectedUnitTemplateId)
  }

  get selectedSkillPriceOption(): CompanionSkillPriceOption | undefined {
    return findSkillPriceOption(this.availableSkillPriceOptions, this.selectedSkillPriceOptionId)
  }

  /** As typed, with the blanks at its ends. */
  get skillIntroductionLength(): number {
    return countCharacters(this.skillIntroductionController.text)
  }

  get submittingApplication(): boolean {
    return this.#submitting.isRunning
  }

  get canSubmitApplication(): boolean {
    const { mobile, profile } = this.#parts
    return !this.submittingApplication && !mobile.isBindingMobile && !profile.uploadingAvatar
  }

  override applyDefaults(): void {
    this.config = this.#onboarding.skillConfig
    this.#units = this.#onboarding.unitTemplateOptions
    super.applyDefaults()
  }

  /** True when the back end has the application. It says itself why not. */
  submitSkillApplication = async (): Promise<boolean> => {
    if (!this.canSubmitApplication) return false
    const fault = this.#fault
    if (fault) {
      logger.warning(`陪玩入驻技能申请已拦截: ${fault}`)
      AppToast.show(fault)
      return false
    }
    const traceId = `companion_skill_apply_${nextMicros(this.clock)}`
    logger.info(`陪玩入驻技能申请开始: traceId=${traceId}`)
    const log = `陪玩入驻技能申请失败: traceId=${traceId}`
    const isSent = await this.#submitting.runWith({ log }, async () => {
      const request = await this.#request(traceId)
      if (!this.isAlive) return false
      await this.#send(request)
      const { voiceIntroUrl, voiceDurationSeconds } = request
      this.voice.apply(ProfileVoiceDraft.remote(voiceIntroUrl, { durationMs: voiceDurationSeconds * 1000 }))
      this.accepted()
      AppToast.show('申请已提交，请等待审核')
      await this.#onboarding.reloadOnboardingStateAndContextSilently()
      logger.info(`陪玩入驻技能申请成功: traceId=${traceId}`)
      return this.isAlive
    })
    return isSent ?? false
  }

  async #send(request: SubmitCompanionApplicationReq): Promise<void> {
    try {
      await this.#onboarding.service.submitApplication(request)
    } catch (error) {
      // This answer, or an earlier one, may have been lost on its way. The steps tell.
      await this.#onboarding.reloadOnboardingStateAndContextSilently()
      if (!this.#onboarding.onboardingState?.hasCompletedProfileStep) throw error
    }
  }

  /** What the applicant has to mend first. */
  get #fault(): string | undefined {
    const { config, skillIntroductionLength } = this
    if (!config) return '申请配置加载中，请稍后重试'
    const { skillIntroMinLength, skillIntroMaxLength } = config
    const isBlank = this.skillIntroductionController.text.trim() === ''
    if (!this.#parts.mobile.mobileBound) return '请先绑定手机号'
    if (!this.selectedSkillLevel) return '请选择技能等级'
    if (!this.selectedSkillPriceOption) return '请选择技能价档'
    if (!this.selectedUnitTemplate) return '请选择单位'
    if (isBlank || skillIntroductionLength < skillIntroMinLength)
      return `技能介绍不少于${skillIntroMinLength}字`
    if (skillIntroductionLength > skillIntroMaxLength) return `技能介绍最多${skillIntroMaxLength}字`
    return this.voice.draft ? undefined : '请先录制语音介绍'
  }

  /** Nothing is uploaded of a clip that is too short. */
  async #request(traceId: string): Promise<SubmitCompanionApplicationReq> {
    const { selectedSkillLevel, selectedSkillPriceOption, selectedUnitTemplate } = this
    const voice = await this.voice.measure()
    const shortest = this.config?.voiceIntroMinSeconds ?? 0
    if (!voice || voice.durationSeconds < shortest) throw new Error(`录音时长需不少于${shortest}秒`)
    return {
      agreedToTerms: true,
      skillPriceOptionId: selectedSkillPriceOption!.id,
      unitPrice: selectedSkillPriceOption!.diamondAmount,
      unitTemplateId: selectedUnitTemplate!.id,
      skillLevelId: selectedSkillLevel!.id,
      skillIntroduction: this.skillIntroductionController.text.trim(),
      voiceIntroUrl: await uploadedUrlOf(voice, 'voiceSignature', traceId, this.#uploads),
      voiceDurationSeconds: voice.durationSeconds,
    }
  }

  protected get entries() {
    const { remoteUrl = '', localPath = '', durationMs = 0 } = this.voice.draft ?? {}
    return {
      level: this.selectedSkillLevelId,
      unit: this.selectedUnitTemplateId,
      price: this.selectedSkillPriceOptionId,
      introduction: this.skillIntroductionController.text,
      voice: remoteUrl,
      ...(localPath && { recording: localPath, recordedMs: durationMs }),
    }
  }

  protected restore({ level, unit, price, introduction, voice, recording, recordedMs }: JsonMap): void {
    this.selectedSkillLevelId = readText(level)
    this.selectedUnitTemplateId = readText(unit)
    this.selectedSkillPriceOptionId = readText(price)
    this.skillIntroductionController.text = readRawText(introduction)
    if (recording)
      void this.#restoreRecording(ProfileVoiceDraft.local(readText(recording), readInt(recordedMs)))
    else if (!voice) this.voice.apply(undefined)
  }

  /** Copies the recording for the form: temporary files go after a day, and the form waits for longer. */
  async #keepRecording(recording: ProfileVoiceDraft | undefined): Promise<void> {
    if (!recording?.hasLocalFile) return
    const own = `/onboarding/${this.#onboarding.userManager.userId}/voice.${extensionOf(recording.localPath)}`
    if (recording.localPath === own) return
    const isWanted = () => this.isAlive && this.voice.draft === recording
    try {
      const file = await this.#files.read(recording.localPath)
      if (!file || !isWanted()) return
      await this.#files.write(own, file)
      if (isWanted()) this.voice.apply(ProfileVoiceDraft.local(own, recording.durationMs))
    } catch (error) {
      logger.warning(`陪玩入驻语音草稿保存失败: error=${error}`)
    }
  }

  /** The recording's file may be gone by now. */
  async #restoreRecording(recording: ProfileVoiceDraft): Promise<void> {
    const before = this.voice.draft
    const file = await this.#files.read(recording.localPath).catch(() => undefined)
    if (file && this.isAlive && this.voice.draft === before) this.voice.apply(recording)
  }

  protected fillIn(): void {
    const { config } = this
    const { application, userManager } = this.#onboarding
    const { introduction, voiceSignatureUrl } = userManager.user
    const snapshot = application?.defaultSkillSnapshot
    const prices = this.availableSkillPriceOptions.filter(({ id }) => id !== '')
    const usualPrice = prices.find(({ isDefault }) => isDefault) ?? prices[0]
    this.selectedSkillLevelId = snapshot?.skillLevelId || (config?.skillLevelOptions[0]?.id ?? '')
    this.selectedUnitTemplateId =
      snapshot?.unitTemplateId || config?.defaultUnitTemplateId || (this.availableUnitTemplates[0]?.id ?? '')
    this.selectedSkillPriceOptionId = snapshot?.skillPriceOptionId || (usualPrice?.id ?? '')
    this.skillIntroductionController.text = snapshot?.description || introduction.trim()
    const voiceUrl = snapshot?.voiceIntroUrl || voiceSignatureUrl.trim()
    const durationMs = snapshot?.voiceIntroUrl ? snapshot.voiceDurationSeconds * 1000 : 0
    this.voice.apply(voiceUrl ? ProfileVoiceDraft.remote(voiceUrl, { durationMs }) : undefined)
  }
}
