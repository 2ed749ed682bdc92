import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { TextController } from '../../lib_base/controller/text_controller'
import { errorDetails } from '../../lib_base/log/error_details'
import { logger } from '../../lib_base/log/x_log'
import { Attempts } from '../../lib_base/util/attempts'
import { proveRealName } from '../../manager/user/prove_real_name'
import { UserManager } from '../../manager/user/user_manager'
import { RealNameAuthFormValue } from '../../model/settings/real_name_auth_models'
import type { RealPersonAuthStatusResp } from '../../model/settings/real_person_auth_models'
import { nextMicros } from '../../platform/clock/clock'
import { RealPersonAuthApiService } from '../../service/settings/real_person_auth_api_service'

export type RealNameAuthStage = 'form' | 'success' | 'failure'

const failure = '请仔细核对填写信息，以及验证过程中是否按照要求完成验证'

/** Proves the user's name by their identity number. */
export class RealNameAuthLogic extends BaseLogic {
  readonly nameController = new TextController()
  readonly certNoController = new TextController()
  @reactive accessor agreementAccepted = false
  @reactive accessor submitting = false
  /** '' until the back end has refused the name. */
  @reactive accessor failureMessage = ''
  /** What the back end last said; until then the user's record counts. */
  @reactive accessor authStatus: RealPersonAuthStatusResp | undefined
  @reactive accessor #hasSucceeded = false
  readonly #users: UserManager
  readonly #service = new RealPersonAuthApiService(this.api)
  readonly #loads = new Attempts(this)

  constructor({ userManager, ...options }: BaseLogicOptions & { readonly userManager?: UserManager } = {}) {
    super({ viewState: 'idle', ...options })
    this.#users = userManager ?? registry.find(UserManager)
  }

  get stage(): RealNameAuthStage {
    const isVerified = this.authStatus?.realNameVerified ?? this.#users.user.realNameStatus
    if (isVerified || this.#hasSucceeded) return 'success'
    return this.failureMessage ? 'failure' : 'form'
  }

  get formValue(): RealNameAuthFormValue {
    return new RealNameAuthFormValue(
      this.nameController.text,
      this.certNoController.text,
      this.agreementAccepted,
    )
  }

  get canSubmit(): boolean {
    return !this.submitting && this.formValue.canSubmit
  }

  protected override onInit(): void {
    if (!this.#users.isLogin) return
    void this.#refreshAuthStatus('open_status')
    void this.#refreshUser()
  }

  toggleAgreementAccepted = (): void => {
    this.agreementAccepted = !this.agreementAccepted
    logger.info(`实名认证协议勾选切换: accepted=${this.agreementAccepted}`)
  }

  submit = async (): Promise<void> => {
    const { canSubmit, formValue: form } = this
    if (!canSubmit) {
      const { hasAcceptedAgreement, hasName, isCertNoValid } = form
      logger.warning(
        `实名认证提交已忽略: canSubmit=false, hasAcceptedAgreement=${hasAcceptedAgreement}, hasName=${hasName}, isCertNoValid=${isCertNoValid}`,
      )
      return
    }
    const traceId = `real_name_auth_${nextMicros()}`
    logger.info(`实名认证提交流程开始: traceId=${traceId}`)
    this.submitting = true
    try {
      await proveRealName(this.#users, this.#service, form, 'refresh')
      // The status has the name as it is shown from now on.
      await this.#refreshAuthStatus('submit_status')
      this.#hasSucceeded = true
      logger.info(`实名认证提交流程成功: traceId=${traceId}`)
    } catch (error) {
      this.failureMessage = BaseLogic.resolveErrorMessage(error, failure)
      logger.warning(`实名认证提交流程失败: traceId=${traceId}, failureMessage=${this.failureMessage}`)
    } finally {
      this.submitting = false
    }
  }

  async #refreshAuthStatus(source: string): Promise<void> {
    const load = this.#loads.begin()
    try {
      const status = await this.#service.fetchAuthStatus()
      if (load.isCurrent) this.authStatus = status
    } catch (error) {
      logger.warning(`实名认证状态查询失败: source=${source} ${errorDetails(error)}`)
    }
  }

  async #refreshUser(): Promise<void> {
    const { session } = this.#users
    try {
      await session.merge(await this.#service.fetchCurrentUserProfile(), 'refresh')
    } catch (error) {
      logger.warning(`实名认证进入页刷新用户信息失败: ${errorDetails(error)}`)
    }
  }
}
