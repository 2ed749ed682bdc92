/*
 * Sends a code to a mobile number and binds the number with it. The input is reduced to digits as
 * it is typed, and the getters derive from it, from the user's record and from the countdown
 * whether a step is open. Sending starts the countdown; binding updates the signed-in user, stops
 * the countdown and reloads the onboarding. Each of the two requests has its own action, so their
 * running states are separate.
 */
import { Countdown } from '../../../lib_base/controller/countdown'
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import { digitsOf } from '../../../lib_base/util/characters'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { type Clock, nextMicros } from '../../../platform/clock/clock'
import { tellingAction } from './action_failure'
import type { OnboardingContext } from './onboarding_context'

/**
 * Input is cut to this length, and neither sending nor binding is open at any other.
 */
const MOBILE_LENGTH = 11
const CODE_LENGTH = 4
const RESEND_SECONDS = 60

/** Binds a mobile number to the account. What was typed, and the wait for another code, outlast the sheet. */
export class OnboardingMobile extends Lifetime {
  @reactive accessor bindMobileInput = ''
  @reactive accessor bindCodeInput = ''
  readonly #sendingCode = new UserAction(this, { fallback: '发送验证码失败', ...tellingAction })
  readonly #binding = new UserAction(this, { fallback: '绑定手机号失败', ...tellingAction })
  readonly #countdown: Countdown
  readonly #onboarding: OnboardingContext

  constructor(onboarding: OnboardingContext, clock: Clock) {
    super(clock)
    this.#onboarding = onboarding
    this.#countdown = this.own(new Countdown(clock))
  }

  /** '' while the account has none. */
  get boundMobile(): string {
    return this.#onboarding.userManager.user.mobile.trim()
  }
  get mobileBound(): boolean {
    return this.boundMobile !== ''
  }
  /**
   * A number that the account already has wins over what is typed, for sending as well as binding.
   */
  get bindTargetMobile(): string {
    return this.boundMobile || this.bindMobileInput
  }
  get bindCodeCountdownSeconds(): number {
    return this.#countdown.secondsLeft
  }
  get isBindingMobile(): boolean {
    return this.#binding.isRunning
  }
  get canSendBindCode(): boolean {
    return !this.#sendingCode.isRunning && this.#hasWholeMobile && this.bindCodeCountdownSeconds === 0
  }
  get canConfirmBind(): boolean {
    return !this.isBindingMobile && this.#hasWholeMobile && this.bindCodeInput.length === CODE_LENGTH
  }
  get #hasWholeMobile(): boolean {
    return this.bindTargetMobile.length === MOBILE_LENGTH
  }

  /**
   * Digits are picked before the cut: '139 0000-0000 1' gives '13900000000', while cutting first
   * would leave nine digits.
   */
  updateBindMobileInput(text: string): void {
    this.bindMobileInput = digitsOf(text).slice(0, MOBILE_LENGTH)
  }

  updateBindCodeInput(text: string): void {
    this.bindCodeInput = digitsOf(text).slice(0, CODE_LENGTH)
  }

  sendBindCode = async (): Promise<void> => {
    if (!this.canSendBindCode) {
      logger.info('陪玩入驻发送绑定验证码已忽略: canSendBindCode=false')
      return
    }
    const traceId = `companion_bind_code_${nextMicros()}`
    logger.info(`陪玩入驻发送绑定验证码开始: traceId=${traceId}`)
    const log = `陪玩入驻发送绑定验证码失败: traceId=${traceId}`
    await this.#sendingCode.runWith({ log }, async () => {
      await this.#onboarding.service.sendBindCode(this.bindTargetMobile)
      // The object may have ended during the request, and then neither countdown nor toast should
      // follow.
      if (!this.isAlive) return
      this.bindCodeInput = ''
      // Started after the request has succeeded, so a failed one can be repeated at once.
      this.#countdown.start(RESEND_SECONDS)
      AppToast.show('验证码已发送')
      logger.info(`陪玩入驻发送绑定验证码成功: traceId=${traceId}`)
    })
  }

  /** True when the account has the number. */
  bindMobileWithSms = async (): Promise<boolean> => {
    if (!this.canConfirmBind) {
      logger.warning('陪玩入驻绑定手机号已拦截: 输入不完整')
      AppToast.show('请先填写完整手机号和验证码')
      return false
    }
    const traceId = `companion_bind_mobile_${nextMicros()}`
    logger.info(`陪玩入驻绑定手机号开始: traceId=${traceId}`)
    const log = `陪玩入驻绑定手机号失败: traceId=${traceId}`
    const isBound = await this.#binding.runWith({ log }, async () => {
      // Throws unless the number is bound, so what follows runs on success alone.
      await this.#bind()
      if (!this.isAlive) return false
      this.bindCodeInput = ''
      this.#countdown.cancel()
      AppToast.show('手机号绑定成功')
      // Awaited before true is returned, and doesn't throw, so a failed reload can't undo the
      // success.
      await this.#onboarding.reloadOnboardingStateAndContextSilently()
      logger.info(`陪玩入驻绑定手机号成功: traceId=${traceId}`)
      return this.isAlive
    })
    // The action gives undefined when it failed.
    return isBound ?? false
  }

  async #bind(): Promise<void> {
    const { userManager, service } = this.#onboarding
    const { session } = userManager
    // Read before the request, because afterwards it can no longer tell a new binding from an old
    // one.
    const wasBound = this.mobileBound
    try {
      const mobile = await service.bindMobileWithSms(this.bindTargetMobile, this.bindCodeInput)
      await userManager.updateCurrentUserMobile(mobile, session)
    } catch (error) {
      // An error may hide a binding that went through, so the session is asked whether the number
      // has arrived. If one was bound before, its presence would prove nothing and the error
      // stands.
      if (wasBound || !(await session.hasArrived(error, () => this.mobileBound))) throw error
    }
  }
}
