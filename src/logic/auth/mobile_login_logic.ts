import { ApiPaths } from '../../config/api_paths'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { Countdown } from '../../lib_base/controller/countdown'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { digitsOf } from '../../lib_base/util/characters'
import { DisplayFormatters } from '../../lib_base/util/display_formatters'
import { PhoneRule } from '../../lib_base/validation/phone_rule'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import type { UserResp } from '../../model/user/user_resp'
import { nextMicros } from '../../platform/clock/clock'
import { LoginApiService } from '../../service/auth/login_api_service'
import { failureToast } from './failure_toast'

const mobileLength = 11
const codeLength = 4
const resendIntervalSeconds = 60
const sendFailed = '发送验证码失败，请稍后重试'
const loginFailed = '登录失败，请稍后重试'
const telling = { afterClose: 'keepQuiet', tell: failureToast } as const

export interface MobileLoginOptions extends BaseLogicOptions {
  readonly userManager?: UserManager
  readonly initialMobile?: string
}

/** Sign-in by SMS code: first the number, then the four digits that were sent to it. */
export class MobileLoginLogic extends BaseLogic {
  @reactive accessor mobile: string
  @reactive accessor code = ''
  @reactive accessor showCodeInput = false
  /** The page that shows takes over from here. */
  onLoginSuccess: ((user: UserResp) => unknown) | undefined
  /** The number that the code was sent to, and that the code stage belongs to. */
  #codeSentMobile = ''
  /** The number of the last request for a code, when its answer was lost. */
  #unansweredMobile = ''
  #lastAutoSubmittedCode = ''
  readonly #sending = new UserAction(this, { fallback: sendFailed, ...telling })
  readonly #signingIn = new UserAction(this, { fallback: loginFailed, ...telling })
  readonly #countdown = this.own(new Countdown(this.clock))
  readonly #userManager: UserManager
  readonly #loginApi = new LoginApiService(this.api)

  constructor(options: MobileLoginOptions = {}) {
    super({ viewState: 'idle', ...options })
    this.#userManager = options.userManager ?? registry.find(UserManager)
    this.mobile = digitsOf(options.initialMobile ?? this.#userManager.user.mobile).slice(0, mobileLength)
  }

  get countdownSeconds(): number {
    return this.#countdown.secondsLeft
  }
  get sendingCode(): boolean {
    return this.#sending.isRunning
  }
  get submitting(): boolean {
    return this.#signingIn.isRunning
  }
  override get isBusy(): boolean {
    return this.sendingCode || this.submitting
  }
  get isMobileReady(): boolean {
    return new PhoneRule(this.mobile.trim()).validate()
  }
  get hasCompleteSmsCode(): boolean {
    return this.code.trim().length === codeLength
  }
  get canSendCode(): boolean {
    return !this.showCodeInput && !this.isBusy && this.countdownSeconds === 0 && this.isMobileReady
  }
  get canSubmit(): boolean {
    return this.showCodeInput && !this.isBusy && this.isMobileReady && this.hasCompleteSmsCode
  }
  get canResendCode(): boolean {
    return this.showCodeInput && !this.isBusy && this.isMobileReady && this.countdownSeconds === 0
  }
  get primaryButtonText(): string {
    if (this.submitting) return '登录中...'
    if (this.sendingCode) return '发送中...'
    return this.showCodeInput ? '下一步' : '获取验证码'
  }
  get resendHintText(): string {
    return this.countdownSeconds < 1 ? '重新获取' : `重新获取（${this.countdownSeconds}秒）`
  }

  /** Answers the text as it stands in the field from now on. */
  updateMobileLoginInput(text: string): string {
    this.mobile = digitsOf(text).slice(0, mobileLength)
    if (this.#codeSentMobile !== '' && this.#codeSentMobile !== this.mobile) this.#leaveCodeStage()
    return this.mobile
  }

  /** The fourth digit signs in by itself. */
  updateMobileLoginCodeInput(text: string): string {
    this.code = digitsOf(text).slice(0, codeLength)
    if (!this.showCodeInput) return this.code
    if (this.hasCompleteSmsCode) this.#submitSoon(this.code)
    else this.#lastAutoSubmittedCode = ''
    return this.code
  }

  async handleMobileLoginPrimaryAction(): Promise<UserResp | undefined> {
    logger.info(`手机号登录主按钮点击: showCodeInput=${this.showCodeInput}, ${this.#flags}`)
    if (this.showCodeInput) return this.loginMobileWithSms()
    await this.sendMobileLoginCode()
    return undefined
  }

  async sendMobileLoginCode(): Promise<void> {
    if (this.isBusy) {
      logger.info(`手机号登录发送验证码已忽略: ${this.#flags}`)
      return
    }
    if (!this.#checkMobile()) {
      logger.warning(`手机号登录发送验证码校验未通过: mobile=${this.#maskedMobile}`)
      return
    }
    const mobile = this.mobile.trim()
    const about = `traceId=mobile_send_code_${nextMicros(this.clock)}, mobile=${this.#maskedMobile}`
    await this.#sending.runWith({ log: `手机号登录发送验证码异常: ${about}` }, async () => {
      logger.info(`手机号登录发送验证码开始: ${about}`)
      const request = { mobile, scene: 'LOGIN' } as const
      const { isSuccess, isAnswered, code, msg } = await this.#loginApi.sendCode(request)
      if (!this.isAlive) return
      const hadNoAnswer = this.#unansweredMobile === mobile
      this.#unansweredMobile = isAnswered ? '' : mobile
      if (isSuccess) {
        logger.info(`手机号登录发送验证码成功: ${about}, countdown=${resendIntervalSeconds}`)
        if (this.mobile.trim() === mobile) this.#enterCodeStage(mobile)
        AppToast.show('验证码已发送')
      } else {
        logger.warning(`手机号登录发送验证码失败: ${about}, code=${code}, msg=${msg ?? ''}`)
        AppToast.show(BaseLogic.resolveErrorMessage(msg, sendFailed))
        // The first request has arrived, or else a second one wouldn't be too many: there is a code to type in.
        if (code === 429 && hadNoAnswer && this.mobile.trim() === mobile) this.#enterCodeStage(mobile)
      }
    })
  }

  async loginMobileWithSms(): Promise<UserResp | undefined> {
    if (this.isBusy) {
      logger.info(`手机号验证码登录已忽略: ${this.#flags}`)
      return undefined
    }
    if (!this.#checkMobile() || !this.#checkCode()) {
      logger.warning(`手机号验证码登录校验未通过: mobile=${this.#maskedMobile}`)
      return undefined
    }
    const traceId = `mobile_login_${nextMicros(this.clock)}`
    const about = `traceId=${traceId}, mobile=${this.#maskedMobile}`
    return this.#signingIn.runWith({ log: `手机号验证码登录异常: ${about}` }, async () => {
      logger.info(`手机号验证码登录开始: ${about}`)
      const request = { mobile: this.mobile, code: this.code.trim() }
      const { data: user, code, msg } = await this.#loginApi.signIn(ApiPaths.auth.loginMobile, request)
      // Who has left the page meanwhile didn't wait to be signed in.
      if (!this.isAlive) return undefined
      if (!user) {
        logger.warning(`手机号验证码登录服务端返回失败: ${about}, code=${code}, msg=${msg ?? ''}`)
        AppToast.show(BaseLogic.resolveErrorMessage(msg, loginFailed))
        return undefined
      }
      const signedIn = `traceId=${traceId}, userId=${user.userId}, token=${DisplayFormatters.tokenForLog(user.token)}`
      logger.info(`手机号验证码登录服务端返回成功: ${signedIn}`)
      await this.#userManager.saveUser(user)
      await this.onLoginSuccess?.(user)
      logger.info(`手机号验证码登录成功: ${signedIn}`)
      return user
    })
  }

  get #maskedMobile(): string {
    return DisplayFormatters.maskMobile(this.mobile)
  }

  get #flags(): string {
    return `sendingCode=${this.sendingCode}, submitting=${this.submitting}`
  }

  #enterCodeStage(mobile: string): void {
    this.#codeSentMobile = mobile
    this.#lastAutoSubmittedCode = ''
    this.code = ''
    this.showCodeInput = true
    this.#countdown.start(resendIntervalSeconds)
  }

  #leaveCodeStage(): void {
    this.#codeSentMobile = ''
    this.#lastAutoSubmittedCode = ''
    this.showCodeInput = false
    this.code = ''
    this.#countdown.cancel()
  }

  /** Once for each complete code, and not for one that is edited in the same moment. */
  #submitSoon(code: string): void {
    if (this.isBusy || code === this.#lastAutoSubmittedCode) return
    this.#lastAutoSubmittedCode = code
    queueMicrotask(() => {
      const isStillMeant = this.showCodeInput && this.code === code && this.#lastAutoSubmittedCode === code
      if (this.isAlive && isStillMeant && !this.isBusy) void this.loginMobileWithSms()
    })
  }

  #checkMobile(): boolean {
    if (this.mobile.trim() === '') AppToast.show('请输入手机号')
    else if (!this.isMobileReady) AppToast.show('手机号格式不正确')
    return this.isMobileReady
  }

  #checkCode(): boolean {
    if (this.code.trim() === '') AppToast.show('请输入验证码')
    else if (!this.hasCompleteSmsCode) AppToast.show('请输入4位验证码')
    return this.hasCompleteSmsCode
  }
}
