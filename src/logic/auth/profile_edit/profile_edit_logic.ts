import { untracked } from '@preact/signals'
import { BaseLogic, type BaseLogicOptions } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { TextController } from '../../../lib_base/controller/text_controller'
import { logLine, stopwatch } from '../../../lib_base/log/log_line'
import { logger } from '../../../lib_base/log/x_log'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../../manager/user/user_manager'
import { EditProfileReq } from '../../../model/auth/auth_requests'
import { calculateAge, defaultAdultBirthDate } from '../../../model/user/birth_date'
import type { UserResp } from '../../../model/user/user_resp'
import { nextMicros } from '../../../platform/clock/clock'
import { ProfileApiService } from '../../../service/user/profile_api_service'
import { VoiceIntroduction } from '../../common/voice/voice_introduction'
import {
  changeUnderReview,
  draftOf,
  faultOf,
  followStored,
  isStored,
  type ProfileDraft,
  signatureOf,
} from './profile_draft'
import { ProfileEditPhotos } from './profile_edit_photos'
import { ProfileMediaUpload } from './profile_media_upload'

const reviewPendingText = (label: string) => `${label}正在审核中，请等待审核结果`

export interface ProfileEditOptions extends BaseLogicOptions {
  readonly userManager?: UserManager
  readonly photos?: (editor: ProfileEditLogic) => ProfileEditPhotos
  readonly voice?: VoiceIntroduction
  readonly media?: ProfileMediaUpload
}

/** Lets the user change what others see of him, and publishes all of it at once. */
export class ProfileEditLogic extends BaseLogic {
  readonly nicknameController = new TextController()
  readonly introductionController = new TextController()
  readonly photos: ProfileEditPhotos
  readonly voice: VoiceIntroduction
  /** A local day. */
  @reactive accessor birthDate: Date | undefined
  @reactive accessor isPublishing = false
  readonly #users: UserManager
  readonly #profileApi = new ProfileApiService(this.api)
  readonly #media: ProfileMediaUpload
  /** The stored profile that the user's changes start from. */
  #stored: ProfileDraft

  constructor(options: ProfileEditOptions = {}) {
    super({ viewState: 'idle', ...options })
    this.#users = options.userManager ?? registry.find(UserManager)
    this.#media = options.media ?? new ProfileMediaUpload()
    this.photos = options.photos?.(this) ?? new ProfileEditPhotos(this)
    this.voice = this.own(options.voice ?? new VoiceIntroduction())
    this.#stored = draftOf(this.currentUser)
  }

  protected override onInit(): void {
    this.#fill(this.#stored)
    // A review may be over since the app last heard of it.
    this.effect(() => this.#follow(draftOf(this.currentUser)))
    void this.#users.refreshCurrentUserFromServer()
  }

  #follow(stored: ProfileDraft): void {
    if (signatureOf(stored) === signatureOf(this.#stored)) return
    untracked(() => this.#fill(followStored(this.#draft, this.#stored, stored)))
    this.#stored = stored
  }

  #fill({ nickname, introduction, birthDate, photos, voice }: ProfileDraft): void {
    const { nicknameController, introductionController } = this
    // Who is just typing a blank keeps it.
    if (nicknameController.text.trim() !== nickname) nicknameController.text = nickname
    if (introductionController.text.trim() !== introduction) introductionController.text = introduction
    this.birthDate = birthDate
    this.photos.items = photos
    this.voice.draft = voice
  }

  get currentUser(): UserResp {
    return this.#users.user
  }

  get #draft(): ProfileDraft {
    return {
      nickname: this.nicknameController.text.trim(),
      introduction: this.introductionController.text.trim(),
      birthDate: this.birthDate,
      photos: this.photos.items,
      voice: this.voice.draft,
    }
  }

  get hasChanges(): boolean {
    return signatureOf(this.#draft) !== signatureOf(this.#stored)
  }

  get birthDatePickerInitialDate(): Date {
    return this.birthDate ?? defaultAdultBirthDate(this.clock.now())
  }

  get ageDisplayText(): string {
    return this.birthDate ? `${calculateAge(this.birthDate, this.clock.now())}岁` : '请选择'
  }

  get voiceReviewDisplayText(): string {
    if (this.currentUser.isVoiceSignatureReviewPending) return '审核中，当前展示上次内容'
    return this.voice.draft ? '已设置，点击编辑' : '未设置，点击添加'
  }

  setBirthDate(date: Date): void {
    this.birthDate = new Date(date.getFullYear(), date.getMonth(), date.getDate())
  }

  showProfileReviewPendingToast(label: string): void {
    AppToast.show(reviewPendingText(label))
  }

  /** True when the profile was stored. It says itself why it wasn't. */
  async publish(): Promise<boolean> {
    if (!this.isAlive || this.isPublishing) return false
    const draft = this.#draft
    const refusal = this.#refusalOf(draft)
    if (refusal) {
      AppToast.show(refusal)
      return false
    }

    this.isPublishing = true
    const traceId = `profile_edit_publish_${nextMicros(this.clock)}`
    const elapsedMs = stopwatch(this.clock)
    logger.info(logLine('profile edit publish started', { traceId, photoCount: draft.photos.length }))
    try {
      const isPublished = await this.#store(draft, traceId)
      const outcome = isPublished ? 'finished' : 'result ignored'
      logger.info(logLine(`profile edit publish ${outcome}`, { traceId, totalElapsedMs: elapsedMs() }))
      return isPublished
    } catch (error) {
      logger.warning(logLine('profile edit publish failed', { traceId, elapsedMs: elapsedMs(), error }))
      if (this.isAlive) this.toastError(error, '资料发布失败')
      return false
    } finally {
      this.isPublishing = false
    }
  }

  #refusalOf(draft: ProfileDraft): string | undefined {
    const fault = faultOf(draft, this.clock.now())
    if (fault) return fault
    if (!this.hasChanges) return '资料暂无变更'
    const label = changeUnderReview(draft, this.currentUser)
    return label && reviewPendingText(label)
  }

  /** False when the page has gone, or somebody else is signed in by now. */
  async #store({ nickname, introduction, birthDate, photos }: ProfileDraft, traceId: string) {
    const { session } = this.#users
    const voiceDurationSeconds = await this.#newVoiceSeconds()
    const media = await this.#media.upload(photos, this.voice.draft, traceId)
    if (!this.isAlive) return false
    const profile = { nickname, introduction, birthDate: birthDate!, voiceDurationSeconds, ...media }
    const answer = await this.#profileApi.editProfile(new EditProfileReq(profile))
    if (!this.isAlive || !(await session.merge(answer, 'profileEdit')) || !this.isAlive) return false
    AppToast.show(answer.hasPendingProfileReview ? '资料已提交审核' : '资料发布成功')
    return true
  }

  /** Undefined for none, and for the one that is stored already. */
  async #newVoiceSeconds(): Promise<number | undefined> {
    if (isStored(this.voice.draft, this.currentUser.voiceSignatureUrl)) return undefined
    const voice = await this.voice.measure()
    if (voice && !voice.hasAllowedLength) throw new Error('语音介绍时长需为7-15秒')
    return voice?.durationSeconds
  }
}
