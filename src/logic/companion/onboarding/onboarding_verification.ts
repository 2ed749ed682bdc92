import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { TextController } from '../../../lib_base/controller/text_controller'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import type { ApiClient } from '../../../lib_base/net/api_client'
import { errorToastText } from '../../../lib_base/net/exception_handle'
import type { Route } from '../../../lib_base/routers/route'
import { Attempts } from '../../../lib_base/util/attempts'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { proveRealName } from '../../../manager/user/prove_real_name'
import type { CompanionOnboardingStateResp } from '../../../model/companion/companion_onboarding_state_resp'
import { RealNameAuthFormValue } from '../../../model/settings/real_name_auth_models'
import {
  RealPersonAuthStatusResp,
  type RealPersonFaceAuthResultResp,
} from '../../../model/settings/real_person_auth_models'
import { nextMicros } from '../../../platform/clock/clock'
import { AppPermissionService } from '../../../service/permission/app_permission_service'
import { AliyunFaceAuthPluginGateway } from '../../../service/settings/aliyun_face_auth_plugin_gateway'
import { RealPersonAuthApiService } from '../../../service/settings/real_person_auth_api_service'
import { RealPersonFaceAuthFlow } from '../../../service/settings/real_person_face_auth_flow'
import type { OnboardingContext } from './onboarding_context'

export interface OnboardingVerificationParts {
  readonly permissions?: Pick<AppPermissionService, 'request'>
  readonly facePlugin?: AliyunFaceAuthPluginGateway
}

const sessionExpired = '当前认证会话已失效，请重新认证'

/** Proves who the applicant is: first the name, then the face. */
export class OnboardingVerification extends Lifetime {
  /** As far as it is known. */
  @reactive accessor realPersonAuthStatus: RealPersonAuthStatusResp | undefined
  @reactive accessor isSubmittingRealNameAuth = false
  /** The last face check has expired. The back end would go on offering it. */
  @reactive accessor forceNewFaceAuthSession = false
  readonly realNameController = new TextController()
  readonly idCardNumberController = new TextController()
  readonly #starting = new UserAction(this, { fallback: '实名认证失败，请稍后重试', afterClose: 'keepQuiet' })
  readonly #service: RealPersonAuthApiService
  readonly #loads = new Attempts(this)

  constructor(
    private readonly onboarding: OnboardingContext,
    api: ApiClient,
    private readonly parts: OnboardingVerificationParts = {},
  ) {
    super()
    this.#service = new RealPersonAuthApiService(api)
  }

  get realPersonAuthPassed(): boolean {
    return !!(this.onboarding.onboardingState?.realPersonAuthPassed || this.realPersonAuthStatus?.hasPassed)
  }

  get needCompleteRealNameAuth(): boolean {
    const known = this.realPersonAuthStatus ?? this.onboarding.onboardingState
    return !known?.realNameVerified
  }

  /** The consent is given: who applies has agreed already. */
  get realNameAuthFormValue(): RealNameAuthFormValue {
    return new RealNameAuthFormValue(this.realNameController.text, this.idCardNumberController.text, true)
  }

  get canSubmitRealNameAuth(): boolean {
    return this.realNameAuthFormValue.canSubmit && !this.isSubmittingRealNameAuth
  }

  get isStartingRealPersonAuth(): boolean {
    return this.#starting.isRunning
  }

  get canStartRealPersonAuth(): boolean {
    if (this.realPersonAuthPassed || this.isStartingRealPersonAuth) return false
    return this.forceNewFaceAuthSession || !this.needCompleteRealNameAuth || this.canSubmitRealNameAuth
  }

  get realPersonAuthPrimaryActionLabel(): string {
    if (this.realPersonAuthPassed) return '已完成'
    if (this.needCompleteRealNameAuth) return '提交并继续认证'
    const isRunning = this.realPersonAuthStatus?.faceAuthStatus === 'processing'
    return isRunning && !this.forceNewFaceAuthSession ? '继续认证' : '开始认证'
  }

  get realPersonAuthStatusMessage(): string {
    const status = this.realPersonAuthStatus
    const failReason = this.onboarding.onboardingState?.realPersonAuthFailReason
    if (!status) return failReason || '完成实名认证后，才能继续填写技能资料'
    if (status.hasPassed) return '已完成实名认证，可以继续填写技能资料'
    if (this.forceNewFaceAuthSession) return status.faceAuthMessage || sessionExpired
    if (status.faceAuthStatus === 'processing') return '实名认证进行中，请继续完成认证'
    const next = this.needCompleteRealNameAuth
      ? '请先完成基础实名认证，再继续实人认证'
      : '请完成实名认证后继续下一步'
    return status.faceAuthMessage || failReason || next
  }

  /** Follows a new state of the onboarding, which doesn't depend on whether this succeeds. */
  async refresh(state: CompanionOnboardingStateResp): Promise<void> {
    if (state.entryState === 'realPersonAuth' || state.realNameVerified || state.realPersonAuthPassed) {
      await this.#loadStatus()
    } else this.#show(undefined)
  }

  /** For the page when it opens. */
  loadRealPersonAuthStatus = async (): Promise<void> => {
    await this.#loadStatus({ toastsFailure: true })
    const { onboardingState } = this.onboarding
    // The verification was passed elsewhere, so the steps are old.
    if (this.realPersonAuthStatus?.hasPassed && !onboardingState?.realPersonAuthPassed)
      await this.onboarding.reloadOnboardingStateAndContextSilently()
  }

  /** Goes through what is still to be proved. True when nothing is. Who leaves the page, or is called meanwhile, isn't shown the camera. */
  startRealPersonAuth = async (page: Pick<Route, 'isVisible'>): Promise<boolean> => {
    if (this.isStartingRealPersonAuth) {
      logger.info('陪玩入驻实人认证已忽略: 当前流程启动中')
      return false
    }
    const about = `traceId=companion_real_person_${nextMicros()}`
    logger.info(`陪玩入驻实人认证开始: ${about} forceStartNewSession=${this.forceNewFaceAuthSession}`)
    const log = `陪玩入驻实人认证失败: ${about}`
    const isProved = await this.#starting.runWith({ log }, async () => {
      await this.#loadStatus()
      if (this.realPersonAuthPassed) {
        logger.info(`陪玩入驻实人认证已通过，直接复用: ${about}`)
        await this.onboarding.reloadOnboardingStateAndContextSilently()
        return true
      }
      if (this.needCompleteRealNameAuth && !(await this.#proveName())) return false
      return page.isVisible && (await this.#proveFace(about))
    })
    return isProved ?? false
  }

  /** False when the name is still to be proved. */
  async #proveName(): Promise<boolean> {
    const form = this.realNameAuthFormValue
    const objection = objectionTo(form)
    if (objection) {
      logger.warning(`陪玩入驻基础实名认证已拦截: message=${objection}`)
      this.#toast(objection)
      return false
    }
    const about = `traceId=companion_real_name_${nextMicros()}`
    const { userManager } = this.onboarding
    logger.info(`陪玩入驻基础实名认证开始: ${about}`)
    this.isSubmittingRealNameAuth = true
    try {
      await proveRealName(userManager, this.#service, form, 'companionOnboarding')
      logger.info(`陪玩入驻基础实名认证成功: ${about} userId=${userManager.userId}`)
    } catch (error) {
      logger.error(`陪玩入驻基础实名认证失败: ${about}`, { error })
      this.#toast(errorToastText(error, '基础实名认证失败，请稍后重试'))
      return false
    } finally {
      this.isSubmittingRealNameAuth = false
    }
    await this.#loadStatus({ toastsFailure: true })
    return !this.needCompleteRealNameAuth
  }

  async #proveFace(about: string): Promise<boolean> {
    const {
      permissions = registry.find(AppPermissionService),
      facePlugin = new AliyunFaceAuthPluginGateway(),
    } = this.parts
    if ((await permissions.request('realPersonFaceAuthCamera')) !== 'granted') {
      logger.warning(`陪玩入驻实人认证失败: ${about} 相机权限未通过`)
      return false
    }
    const before = this.realPersonAuthStatus
    const flow = new RealPersonFaceAuthFlow(this.#service, facePlugin)
    const { isSuccess, isRetryableInvalid, verdict } = await flow.start(
      before?.certifyId ?? '',
      this.forceNewFaceAuthSession,
    )
    this.forceNewFaceAuthSession = isRetryableInvalid
    const { authLevel, faceAuthStatus, message } = verdict
    if (isSuccess) {
      this.#show(statusAfter(verdict, before))
      await this.onboarding.reloadOnboardingStateAndContextSilently()
      this.#toast('实名认证成功')
      logger.info(`陪玩入驻实人认证成功: ${about} authLevel=${authLevel}`)
      return true
    }
    const isLoaded = await this.#loadStatus()
    if (isRetryableInvalid) {
      const expired = { authLevel: 'id2Meta', faceAuthStatus: 'none', certifyId: '' } as const
      this.#show(statusAfter(verdict.copyWith({ ...expired, message: message || sessionExpired }), before))
    } else if (!isLoaded) this.#show(statusAfter(verdict, before))
    this.#toast(message || '实名认证未完成，请重试')
    logger.warning(`陪玩入驻实人认证未通过: ${about} faceAuthStatus=${faceAuthStatus} message=${message}`)
    return false
  }

  /** False when it couldn't be read, or something newer is known. */
  async #loadStatus({ toastsFailure = false } = {}): Promise<boolean> {
    const load = this.#loads.begin()
    try {
      const status = await this.#service.fetchAuthStatus()
      if (!load.isCurrent) return false
      const { faceAuthStatus, authLevel, faceAuthMessage } = status
      if (faceAuthStatus === 'success' || authLevel === 'idPro') this.forceNewFaceAuthSession = false
      const isExpired = this.forceNewFaceAuthSession && faceAuthStatus === 'processing'
      const message = faceAuthMessage || sessionExpired
      this.realPersonAuthStatus = isExpired
        ? status.copyWith({ faceAuthStatus: 'none', certifyId: '', faceAuthMessage: message })
        : status
      if (status.realNameVerified) {
        this.realNameController.text = ''
        this.idCardNumberController.text = ''
      }
      return true
    } catch (error) {
      logger.error('陪玩入驻读取实人认证状态失败', { error })
      if (toastsFailure && load.isCurrent)
        this.#toast(errorToastText(error, '实名认证状态读取失败，请稍后重试'))
      return false
    }
  }

  /** What is known now is newer than what is being loaded. */
  #show(status: RealPersonAuthStatusResp | undefined): void {
    this.#loads.cancel()
    this.realPersonAuthStatus = status
  }

  #toast(text: string | undefined): void {
    if (text && this.isAlive) AppToast.show(text)
  }
}

/** What is wrong with the form, if anything. */
function objectionTo({ hasName, hasCertNo, isCertNoValid }: RealNameAuthFormValue): string | undefined {
  if (!hasName) return '请输入真实姓名'
  if (!hasCertNo) return '请输入身份证号'
  return isCertNoValid ? undefined : '请输入正确的身份证号'
}

/** The face check tells nothing of the name, but there is none without a name that is proved. */
const statusAfter = (
  { authLevel, faceAuthStatus, message, certifyId }: RealPersonFaceAuthResultResp,
  before: RealPersonAuthStatusResp | undefined,
) =>
  new RealPersonAuthStatusResp({
    stage: 'unverified',
    realNameVerified: true,
    realName: '',
    idCard: '',
    authLevel,
    faceAuthStatus,
    faceAuthMessage: message,
    certifyId,
    lastPassedAt: before?.lastPassedAt ?? '',
  })
