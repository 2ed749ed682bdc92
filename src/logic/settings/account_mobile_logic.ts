/*
 * Runs the sheet that binds a mobile number or changes it: a code is sent to the number, and the
 * number is then submitted with that code. Sending and submitting exclude each other and share one
 * check of the number. A countdown holds back the next code, but not the submission. A new number
 * is written to the session that was current when submitting began, even if the sheet has closed
 * since.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { Countdown } from '../../lib_base/controller/countdown'
import { reactive } from '../../lib_base/controller/reactive'
import { TextController } from '../../lib_base/controller/text_controller'
import { UserAction } from '../../lib_base/controller/user_action'
import { digitsOf } from '../../lib_base/util/characters'
import { DisplayFormatters } from '../../lib_base/util/display_formatters'
import { PhoneRule } from '../../lib_base/validation/phone_rule'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { UserManager } from '../../manager/user/user_manager'
import type { UserSession } from '../../manager/user/user_session'
import { type Clock, systemClock } from '../../platform/clock/clock'
import type { AccountSecurityGateway } from '../../service/settings/account_security_gateway'

export type AccountSecurityMobileSheetMode = 'bind' | 'change'

export interface AccountMobileOptions {
  readonly mode: AccountSecurityMobileSheetMode
  readonly users: UserManager
  readonly gateway: Pick<AccountSecurityGateway, 'sendBindCode' | 'bindMobile' | 'changeMobile'>
  readonly clock?: Clock
}

const resendSeconds = 60
/**
 * Only a lower bound for enabling the button; whether the code is right is for the server to say.
 */
const shortestCode = 4

/** Binds a mobile number to the account, or another one. Lives as long as its sheet. */
export class AccountMobileLogic extends BaseLogic {
  readonly mode: AccountSecurityMobileSheetMode
  readonly mobileController: TextController
  readonly codeController = new TextController()
  @reactive accessor isSubmitting = false
  /** The number that is bound has given way to a field. */
  @reactive accessor isEditing = false
  readonly sending = new UserAction(this, {
    fallback: '发送验证码失败，请稍后重试',
    afterClose: 'keepQuiet',
  })
  /**
   * Taken once when the sheet opens, as digits only, so that it can be compared with the number
   * that is wanted.
   */
  readonly #currentMobile: string
  readonly #countdown: Countdown
  readonly #users: UserManager
  readonly #gateway: AccountMobileOptions['gateway']

  constructor({ mode, users, gateway, clock = systemClock }: AccountMobileOptions) {
    super({ viewState: 'idle', clock })
    this.mode = mode
    this.#users = users
    this.#gateway = gateway
    this.#currentMobile = digitsOf(users.user.mobile)
    // When changing, the field starts with the bound number; when binding, it starts empty.
    this.mobileController = new TextController(mode === 'change' ? this.#currentMobile : '')
    this.#countdown = this.own(new Countdown(this.clock))
  }

  get title(): string {
    return this.mode === 'change' ? '更换手机号' : '绑定手机'
  }
  /**
   * An account without a number goes straight to the field, even in change mode.
   */
  get showsCurrentMobile(): boolean {
    return this.mode === 'change' && this.#currentMobile !== '' && !this.isEditing
  }
  get maskedCurrentMobile(): string {
    return DisplayFormatters.maskMobile(this.#currentMobile)
  }
  get isWaitingForNextCode(): boolean {
    return this.#countdown.secondsLeft > 0
  }
  get canSendCode(): boolean {
    return this.#isReady && !this.isWaitingForNextCode
  }
  get sendCodeLabel(): string {
    if (this.isWaitingForNextCode) return `${this.#countdown.secondsLeft}s后重新获取`
    return this.sending.isRunning ? '发送中...' : '获取验证码'
  }
  get canSubmit(): boolean {
    return this.#isReady && digitsOf(this.codeController.text).length >= shortestCode
  }

  async sendCode(): Promise<void> {
    // Checked here too, since a call can come while the button is out of date, for instance during
    // the countdown.
    if (!this.canSendCode) return
    await this.sending.run(async () => {
      await this.#gateway.sendBindCode(this.#mobile)
      // A closed sheet has no use for a countdown or a toast, although the code was sent.
      if (!this.isAlive) return
      // Starts only after the code has been sent, so a failed attempt can be repeated at once and
      // not after 60 seconds.
      this.#countdown.start(resendSeconds)
      AppToast.show('验证码已发送')
    })
  }

  /** True when the account has the number. It has it also when the sheet was closed meanwhile. */
  async submit(): Promise<boolean> {
    if (!this.canSubmit) return false
    // Held from before the request, so that the answer goes to the account that asked, even if
    // another one signs in while waiting.
    const { session } = this.#users
    this.isSubmitting = true
    try {
      // False without an error means that the session didn't take the change; then nothing is
      // announced.
      if (!(await this.#bind(session))) return false
      AppToast.show(this.mode === 'change' ? '手机号更换成功' : '手机号绑定成功')
      return true
    } catch (error) {
      // Asks for the session and not for the sheet: a failure is told after closing too, but not
      // to someone who has signed in since.
      if (session.isCurrent) this.toastError(error, '提交失败，请稍后重试')
      return false
    } finally {
      this.isSubmitting = false
    }
  }

  /**
   * Changes the number on the server first and then in the session. After an error it checks
   * whether the change got through all the same, and only otherwise passes the error on.
   */
  async #bind(session: UserSession): Promise<boolean> {
    // Number and code are read before the first wait, because the fields can change while the
    // request is running.
    const wanted = this.#mobile
    const code = digitsOf(this.codeController.text)
    try {
      const mobile = await (this.mode === 'change'
        ? this.#gateway.changeMobile(wanted, code)
        : this.#gateway.bindMobile(wanted, code))
      return await session.change({ mobile })
    } catch (error) {
      // Finding the wanted number on the account proves success only if it wasn't there before. If
      // the bound number is submitted again, it would match even though the request had failed, so
      // the error stands.
      const isNew = wanted !== this.#currentMobile
      if (isNew && (await session.hasArrived(error, ({ mobile }) => digitsOf(mobile) === wanted))) return true
      throw error
    }
  }

  get #mobile(): string {
    // While the bound number is shown, it is the one that gets the code and is submitted; the text
    // of the field counts only once the field is in sight.
    return this.showsCurrentMobile ? this.#currentMobile : digitsOf(this.mobileController.text)
  }
  /**
   * Shared by both buttons: no code can be sent during a submission, nothing can be submitted
   * while a code is being sent, and the number has to pass the phone rule.
   */
  get #isReady(): boolean {
    return !this.sending.isRunning && !this.isSubmitting && new PhoneRule(this.#mobile).validate()
  }
}
