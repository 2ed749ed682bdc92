import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { TextController } from '../../lib_base/controller/text_controller'
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { unknownErrorMessage } from '../../lib_base/net/net_error'
import { openOnlyPage } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import { UpdateBasicInfoReq } from '../../model/auth/auth_requests'
import { isAdult, parseBirthDate } from '../../model/user/birth_date'
import { type ProfileSetupEntryStep, resolveProfileSetupEntryStep } from '../../model/user/entry_target'
import type { Gender } from '../../model/user/user_enums'
import type { UserResp } from '../../model/user/user_resp'
import { nextMicros } from '../../platform/clock/clock'
import { ProfileApiService } from '../../service/user/profile_api_service'
import { AvatarUpload } from '../common/avatar/avatar_upload'
import type { UploadedProfileImage } from '../common/avatar/profile_image_upload'
import { failureToast } from './failure_toast'
import { InterestChoiceLogic } from './interest_choice_logic'
import { RegisterSuggestions } from './register_suggestions'

const avatarInReview = '头像正在审核中，请等待审核结果'
const nicknameInReview = '昵称正在审核中，请等待审核结果'

export interface ProfileSetupOptions extends BaseLogicOptions {
  readonly userManager?: UserManager
  readonly avatarUpload?: AvatarUpload
}

/**
 * Leads a new user through what others see of him. Each step is stored before the next one comes; who leaves meanwhile
 * goes on with the first that is missing.
 */
export class ProfileSetupLogic extends BaseLogic {
  readonly nicknameController = new TextController()
  readonly suggestions: RegisterSuggestions
  readonly interests: InterestChoiceLogic
  @reactive accessor currentStep: ProfileSetupEntryStep = 'basicInfo'
  @reactive accessor selectedGender: Gender | undefined
  /** A local day. */
  @reactive accessor selectedBirthDate: Date | undefined
  @reactive accessor selectedAvatarUrl = ''
  /** How far the user's own picture is. */
  @reactive accessor avatarHint = ''
  /** Something is being stored: one thing at a time. */
  @reactive accessor isActionBusy = false
  readonly #users: UserManager
  readonly #profileApi: ProfileApiService
  readonly #avatarUpload: AvatarUpload

  constructor(options: ProfileSetupOptions = {}) {
    super({ viewState: 'idle', ...options })
    const profileApi = new ProfileApiService(this.api)
    this.#profileApi = profileApi
    this.#users = options.userManager ?? registry.tryFind(UserManager) ?? new UserManager()
    this.#avatarUpload = options.avatarUpload ?? new AvatarUpload()
    this.suggestions = new RegisterSuggestions(this, () => profileApi.fetchRegisterInfo())
    this.interests = this.own(
      new InterestChoiceLogic({
        clock: this.clock,
        fetchOptions: () => profileApi.fetchInterestOptions(),
        selectedIds: this.#users.user.interestSkillIds,
      }),
    )
  }

  protected override onInit(): void {
    const { user } = this.#users
    const birthDate = parseBirthDate(user.birthDate)
    if (user.gender !== 'unknown') this.selectedGender = user.gender
    if (birthDate) this.selectBirthDate(birthDate)
    this.nicknameController.text = user.nickname.trim()
    this.selectedAvatarUrl = user.avatar.trim()
    this.currentStep = resolveProfileSetupEntryStep(user) ?? 'basicInfo'
  }

  get isAvatarReviewPending(): boolean {
    return this.#users.user.isAvatarReviewPending
  }
  get isNicknameReviewPending(): boolean {
    return this.#users.user.isNicknameReviewPending
  }

  selectGender(gender: Gender): void {
    this.selectedGender = gender
  }

  selectBirthDate(date: Date): void {
    this.selectedBirthDate = new Date(date.getFullYear(), date.getMonth(), date.getDate())
  }

  /** Brings what a step shows, once for each time that it comes up: after a failure the user asks again. */
  onStepDisplayed(step: ProfileSetupEntryStep): void {
    if (step === 'avatarNickname') void this.ensureAvatarSuggestionsLoaded()
    if (step === 'interests') void this.interests.ensureInterestOptionsLoaded()
  }

  async ensureAvatarSuggestionsLoaded({ forceRefresh = false } = {}): Promise<void> {
    if (!(await this.suggestions.load(forceRefresh))) return
    if (this.selectedAvatarUrl === '' && !this.isAvatarReviewPending) {
      this.selectedAvatarUrl = this.suggestions.items[0]?.avatar.trim() ?? ''
    }
    if (this.nicknameController.text.trim() === '' && !this.isNicknameReviewPending) this.#applyNextNickname()
  }

  async refreshNicknameSuggestion(): Promise<void> {
    if (this.isNicknameReviewPending) {
      AppToast.show(nicknameInReview)
      return
    }
    await this.#runBusy(async () => {
      if (this.#applyNextNickname()) return
      await this.ensureAvatarSuggestionsLoaded({ forceRefresh: true })
      this.suggestions.restartNicknames()
      if (!this.#applyNextNickname()) throw new Error('暂无可用昵称推荐')
    })
  }

  selectAvatarSuggestion(url: string): void {
    if (this.isAvatarReviewPending) {
      AppToast.show(avatarInReview)
      return
    }
    this.selectedAvatarUrl = url.trim()
    this.avatarHint = ''
  }

  /** Picks, crops and uploads a picture of the user's own. The step's button stores it. */
  async pickAvatarFromGallery(page: Route): Promise<void> {
    if (this.isAvatarReviewPending) {
      AppToast.show(avatarInReview)
      return
    }
    if (this.isActionBusy) {
      logger.info('资料完善选择头像已忽略: 当前 busy')
      return
    }
    this.isActionBusy = true
    const traceId = `profile_setup_pick_avatar_${nextMicros(this.clock)}`
    logger.info(`资料完善选择头像开始: traceId=${traceId}`)
    try {
      const avatar = await this.#avatarUpload.run(page, traceId, (text) => {
        this.avatarHint = text
      })
      if (avatar) this.#takeUploaded(avatar, traceId)
      else this.avatarHint = ''
    } catch (error) {
      logger.error(`资料完善选择头像失败: traceId=${traceId}`, { error })
      this.avatarHint = '头像上传失败，请重试'
      if (this.isAlive) failureToast(error, '头像处理失败，请稍后重试')
    } finally {
      this.isActionBusy = false
    }
  }

  async submitBasicInfoStep(): Promise<void> {
    const { selectedGender: gender, selectedBirthDate: birthDate } = this
    if (!gender) return this.#refuse('提交基础信息', '未选择性别', '请选择性别')
    if (!birthDate) return this.#refuse('提交基础信息', '未选择生日', '请选择生日')
    if (!isAdult(birthDate, this.clock.now())) {
      return this.#refuse('提交基础信息', '未成年', '暂未对未成年用户开放服务')
    }
    await this.#runBusy(async () => {
      const request = new UpdateBasicInfoReq({ gender, birthDate })
      if (!(await this.#saved(() => this.#profileApi.updateBasicInfo(request)))) return
      this.currentStep = 'avatarNickname'
      await this.ensureAvatarSuggestionsLoaded()
    })
  }

  async submitAvatarNicknameStep(): Promise<void> {
    const nickname = this.nicknameController.text.trim()
    const avatar = this.selectedAvatarUrl
    // What is under review has been given, and can't be changed until that is over.
    const isNewAvatar = !this.isAvatarReviewPending && avatar !== this.#users.user.avatar.trim()
    const isNewNickname = () => !this.isNicknameReviewPending && nickname !== this.#users.user.nickname.trim()
    if (nickname === '' && !this.isNicknameReviewPending) {
      return this.#refuse('提交头像昵称', '昵称为空', '请输入昵称')
    }
    if (avatar === '' && !this.isAvatarReviewPending) {
      return this.#refuse('提交头像昵称', '头像为空', '请选择头像')
    }
    await this.#runBusy(async () => {
      if (isNewAvatar && !(await this.#saved(() => this.#profileApi.updateAvatar({ avatar })))) return
      const request = new UpdateBasicInfoReq({ nickname })
      if (isNewNickname() && !(await this.#saved(() => this.#profileApi.updateBasicInfo(request)))) return
      this.currentStep = 'interests'
      await this.interests.ensureInterestOptionsLoaded()
    })
  }

  async submitInterestStep(): Promise<void> {
    await this.#runBusy(async () => {
      const interestSkillIds = [...this.interests.selectedIds]
      if (await this.#saved(() => this.#profileApi.updateInterestSkills({ interestSkillIds }))) {
        await this.#finish()
      }
    })
  }

  /** Skips what is left. */
  finishProfileSetup = () => this.#runBusy(() => this.#finish())

  async #finish(): Promise<void> {
    await this.#users.session.change({ needCompleteProfile: false, newUser: false })
    if (this.isAlive) void openOnlyPage('/home')
  }

  #applyNextNickname(): boolean {
    const nickname = this.suggestions.nextNickname()
    if (nickname === undefined) return false
    this.setTextControllerText(this.nicknameController, nickname)
    return true
  }

  #takeUploaded({ url, isCompressed }: UploadedProfileImage, traceId: string): void {
    logger.info(`资料完善选择头像成功: traceId=${traceId} selectedAvatarUrl=${url}`)
    this.selectedAvatarUrl = url
    this.avatarHint = isCompressed ? '头像已自动压缩后上传' : '头像上传成功'
    if (this.isAlive) AppToast.show(this.avatarHint)
  }

  #refuse(action: string, reason: string, message: string): void {
    logger.warning(`资料完善${action}已拦截: ${reason}`)
    AppToast.show(message)
  }

  /** False when the answer came too late to go on with. */
  async #saved(request: () => Promise<UserResp>): Promise<boolean> {
    const { session, userId } = this.#users
    const answer = await request()
    logger.info(`资料完善合并用户信息: previousUserId=${userId} nextUserId=${answer.userId}`)
    return (await session.merge(answer, 'profileSetup')) && this.isAlive
  }

  async #runBusy(action: () => Promise<void>): Promise<void> {
    if (this.isActionBusy) {
      logger.info('资料完善 busy 任务已忽略: 当前已有任务执行中')
      return
    }
    this.isActionBusy = true
    try {
      await action()
    } catch (error) {
      const reason = resolveErrorMessage(error, '')
      if (reason === unknownErrorMessage) logger.error('资料完善执行异常', { error })
      else logger.warning(`资料完善业务失败: message=${reason}`)
      if (this.isAlive) failureToast(error, '操作失败，请稍后重试')
    } finally {
      this.isActionBusy = false
    }
  }
}
