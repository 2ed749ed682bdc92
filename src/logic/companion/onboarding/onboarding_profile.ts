/*
 * Holds the personal part of the application: nickname, picture, gender and birthday. The base
 * form fills the fields from the user's record, restores a draft over them and watches the entries
 * for edits. Saving checks the fields, sends the avatar and then the basic info, each only if it
 * differs from the record, and merges the answers into the session that was current at the start.
 * Then the form counts as accepted and the onboarding is reloaded, in that order, so that the
 * reload may fill the fields anew.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { TextController } from '../../../lib_base/controller/text_controller'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import type { ApiClient } from '../../../lib_base/net/api_client'
import type { Route } from '../../../lib_base/routers/route'
import { countCharacters } from '../../../lib_base/util/characters'
import { localDateText } from '../../../lib_base/util/date_time'
import { type JsonMap, readText } from '../../../lib_base/util/record_reader'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { CompanionOnboardingDraftStore } from '../../../manager/companion/companion_onboarding_draft_store'
import type { UserSession } from '../../../manager/user/user_session'
import { UpdateBasicInfoReq } from '../../../model/auth/auth_requests'
import { calculateAge, defaultAdultBirthDate, isAdult, parseBirthDate } from '../../../model/user/birth_date'
import { type Gender, readGender } from '../../../model/user/user_enums'
import { type Clock, nextMicros } from '../../../platform/clock/clock'
import { ProfileApiService } from '../../../service/user/profile_api_service'
import { AvatarUpload } from '../../common/avatar/avatar_upload'
import { tellingAction } from './action_failure'
import type { OnboardingContext } from './onboarding_context'
import { OnboardingForm } from './onboarding_form'
import type { OnboardingMobile } from './onboarding_mobile'

/**
 * Counted with countCharacters and not by string length, which would count an emoji more than
 * once.
 */
export const LONGEST_NICKNAME = 12

const notChosen = '请选择'
const genderTexts = { male: '男', female: '女', unknown: notChosen }

export interface OnboardingProfileParts {
  readonly draft: CompanionOnboardingDraftStore
  /**
   * All that is needed of the mobile step is whether a number is bound.
   */
  readonly mobile: Pick<OnboardingMobile, 'mobileBound'>
  readonly clock: Clock
  readonly api: ApiClient
  readonly avatarUpload?: Pick<AvatarUpload, 'run'>
}

/** Who the applicant is to others. */
export class OnboardingProfile extends OnboardingForm {
  readonly nicknameController = new TextController()
  /** A picture that isn't saved yet; '' when there is none. */
  @reactive accessor uploadedAvatarUrl = ''
  /**
   * Undefined while nothing is chosen; fillIn turns an 'unknown' on record into that.
   */
  @reactive accessor selectedGender: Gender | undefined
  /** A local day. */
  @reactive accessor selectedBirthDate: Date | undefined
  readonly #saving = new UserAction(this, { fallback: '保存个人资料失败', ...tellingAction })
  readonly #uploading = new UserAction(this, { fallback: '头像上传失败', ...tellingAction })
  readonly #onboarding: OnboardingContext
  readonly #mobile: OnboardingProfileParts['mobile']
  readonly #profileApi: ProfileApiService
  readonly #avatarUpload: Pick<AvatarUpload, 'run'>

  constructor(onboarding: OnboardingContext, parts: OnboardingProfileParts) {
    super(parts.draft, parts.clock)
    this.#onboarding = onboarding
    this.#mobile = parts.mobile
    this.#profileApi = new ProfileApiService(parts.api, { name: '陪玩入驻', trace: 'companion' })
    this.#avatarUpload = parts.avatarUpload ?? new AvatarUpload()
  }

  get savingPersonalProfile(): boolean {
    return this.#saving.isRunning
  }

  get uploadingAvatar(): boolean {
    return this.#uploading.isRunning
  }

  /**
   * An uploaded picture that isn't saved yet goes before the one on record.
   */
  get displayAvatarUrl(): string {
    return this.uploadedAvatarUrl || this.#user.avatar.trim()
  }

  get genderText(): string {
    return genderTexts[this.selectedGender ?? 'unknown']
  }

  get ageText(): string {
    return this.selectedBirthDate ? `${calculateAge(this.selectedBirthDate, this.clock.now())}` : notChosen
  }

  get birthDatePickerInitialDate(): Date {
    return this.selectedBirthDate ?? defaultAdultBirthDate(this.clock.now())
  }

  get #user() {
    return this.#onboarding.userManager.user
  }

  /** A gender that is on record stays, which is better told here than when all of it is saved. */
  canSelectGender(gender: Gender): boolean {
    const { gender: known } = this.#user
    if (known === 'unknown' || known === gender) return true
    AppToast.show('注册成功后性别不可修改')
    return false
  }

  selectProfileBirthDate(date: Date): void {
    // Drops the time of day: 10 March 2008 at 17:00 becomes that day's local midnight.
    this.selectedBirthDate = new Date(date.getFullYear(), date.getMonth(), date.getDate())
  }

  /** Picks, crops and uploads a picture. Others see it once the profile is saved. */
  pickProfileAvatarFromGallery = async (page: Route): Promise<void> => {
    if (this.uploadingAvatar) {
      logger.info('陪玩入驻个人资料头像上传已忽略: 当前正在上传')
      return
    }
    const traceId = `companion_profile_avatar_${nextMicros(this.clock)}`
    logger.info(`陪玩入驻个人资料头像上传开始: traceId=${traceId}`)
    const log = `陪玩入驻个人资料头像上传失败: traceId=${traceId}`
    await this.#uploading.runWith({ log }, async () => {
      const avatar = await this.#avatarUpload.run(page, traceId)
      // Without a picture there is nothing to show, and the current one stays.
      if (!avatar || !this.isAlive) return
      // The url is one of the entries, so from here the form can count as edited and be kept as a
      // draft.
      this.uploadedAvatarUrl = avatar.url
      logger.info(`陪玩入驻个人资料头像上传成功: traceId=${traceId} hasAvatar=${avatar.url !== ''}`)
      AppToast.show('头像上传成功')
    })
  }

  /** True when the back end has all of it. It says itself why not. */
  savePersonalProfile = async (): Promise<boolean> => {
    if (this.savingPersonalProfile) {
      logger.info('陪玩入驻保存个人资料已忽略: 当前正在保存')
      return false
    }
    const fault = this.#fault
    if (fault) {
      logger.warning(`陪玩入驻保存个人资料已拦截: ${fault}`)
      AppToast.show(fault)
      return false
    }
    // Taken before the requests, so that their answers can't be merged into the record of a later
    // user.
    const { session } = this.#onboarding.userManager
    const traceId = `companion_profile_save_${nextMicros(this.clock)}`
    logger.info(`陪玩入驻保存个人资料开始: traceId=${traceId}`)
    const log = `陪玩入驻保存个人资料失败: traceId=${traceId}`
    const isSaved = await this.#saving.runWith({ log }, async () => {
      // The avatar goes first, and the basic info isn't sent if the session has changed by then.
      // An avatar that was accepted stays saved even if the second request is refused.
      if (!(await this.#saveAvatar(session)) || !(await this.#saveBasicInfo(session))) return false
      // Must precede the reload: a form that still counts as edited would refuse the new defaults.
      // It also removes the draft.
      this.accepted()
      await this.#onboarding.reloadOnboardingStateAndContextSilently()
      logger.info(`陪玩入驻保存个人资料成功: traceId=${traceId}`)
      return this.isAlive
    })
    // A failed request leaves undefined, which counts as not saved.
    return isSaved ?? false
  }

  protected get entries() {
    const { nicknameController, uploadedAvatarUrl: avatar, selectedGender: gender, selectedBirthDate } = this
    // Kept as the text of the local day. A Date would turn into UTC in JSON, and local midnight on
    // 10 March at UTC+8 falls on 9 March there.
    const birthDate = selectedBirthDate ? localDateText(selectedBirthDate) : ''
    return { nickname: nicknameController.text, avatar, gender, birthDate }
  }

  protected restore({ nickname, avatar, gender, birthDate }: JsonMap): void {
    this.nicknameController.text = readText(nickname)
    this.uploadedAvatarUrl = readText(avatar)
    // JSON leaves out an undefined gender, so a draft without one means that none was chosen.
    this.selectedGender = gender === undefined ? undefined : readGender(gender)
    this.selectedBirthDate = parseBirthDate(readText(birthDate))
  }

  protected fillIn(): void {
    const { nickname, gender, birthDate } = this.#user
    this.nicknameController.text = nickname.trim()
    // Cleared so that the picture on record shows again; after a save that is the new one.
    this.uploadedAvatarUrl = ''
    this.selectedGender = gender === 'unknown' ? undefined : gender
    this.selectedBirthDate = parseBirthDate(birthDate)
  }

  /** What the applicant has to mend first. */
  get #fault(): string | undefined {
    const { selectedGender, selectedBirthDate } = this
    const nickname = this.nicknameController.text.trim()
    // Until the config is loaded, every field is required.
    const required = this.#onboarding.skillConfig?.personalProfileRequiredFields ?? everyField
    const lacks = (field: string, value: unknown) => required.includes(field) && !value
    // A nickname is needed whatever the config says.
    if (nickname === '') return '请输入昵称'
    if (countCharacters(nickname) > LONGEST_NICKNAME) return `昵称最多${LONGEST_NICKNAME}个字`
    if (lacks('AVATAR', this.displayAvatarUrl)) return '请上传头像'
    if (lacks('GENDER', selectedGender)) return '请选择性别'
    if (lacks('BIRTH_DATE', selectedBirthDate)) return '请选择生日'
    // A birthday that was chosen is checked even where none is required.
    if (selectedBirthDate && !isAdult(selectedBirthDate, this.clock.now())) return '暂未对未成年用户开放服务'
    return lacks('MOBILE', this.#mobile.mobileBound) ? '请先绑定手机号' : undefined
  }

  /** False when somebody else is signed in by now. */
  async #saveAvatar(session: UserSession): Promise<boolean> {
    const avatar = this.displayAvatarUrl
    // Covers both no new picture and none at all; either way no request is made.
    if (avatar === this.#user.avatar.trim()) return true
    return session.merge(await this.#profileApi.updateAvatar({ avatar }), 'companionOnboarding')
  }

  async #saveBasicInfo(session: UserSession): Promise<boolean> {
    const { selectedGender: gender, selectedBirthDate: birthDate } = this
    const nickname = this.nicknameController.text.trim()
    // Read anew here, after the avatar's answer may have changed the record.
    const user = this.#user
    // Compares in the forms that the record uses: no gender counts as 'unknown' and no birthday as
    // an empty text. One difference is enough to send all three.
    const isSaved =
      nickname === user.nickname.trim() &&
      (gender ?? 'unknown') === user.gender &&
      (birthDate ? localDateText(birthDate) : '') === user.birthDate.trim()
    if (isSaved) return true
    const request = new UpdateBasicInfoReq({ nickname, gender, birthDate })
    // False, like for the avatar, when the session is no longer the current one.
    return session.merge(await this.#profileApi.updateBasicInfo(request), 'companionOnboarding')
  }
}

/**
 * Stands below the class that uses it, which works because it is read when a save is checked,
 * after the module has been evaluated.
 */
const everyField = ['AVATAR', 'GENDER', 'BIRTH_DATE', 'MOBILE']
