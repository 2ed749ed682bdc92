/*
 * Runs the sign-in attempts of the login page, from a tap to the first page afterwards.
 * Third-party logins and the way to the mobile login go through the consent question; the
 * one-click login skips it. A gateway fetches credentials, `#enter` trades them for a user, and
 * `#explain` turns an error into a log line and a toast. The base's busy state marks a third-party
 * attempt and `isSubmittingOneClick` a one-click one, which may hand over to the former. `isAlive`
 * is checked before and after the request, so a page left meanwhile signs nobody in.
 */
import { AppConfigManager } from '../../config/app_config_manager'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { ApiFailure } from '../../lib_base/net/api_result'
import { isHandledByHook } from '../../lib_base/net/exception_handle'
import { openPage, preparePage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { openFirstPageAfterLogin } from '../../manager/user/open_first_page'
import { UserManager } from '../../manager/user/user_manager'
import type { LoginType } from '../../model/user/user_enums'
import type { UserResp } from '../../model/user/user_resp'
import { nextMicros } from '../../platform/clock/clock'
import { browserNetwork, type Network } from '../../platform/network/network'
import { LoginApiService } from '../../service/auth/login_api_service'
import {
  DefaultThirdPartyLoginGateway,
  ThirdPartyLoginGateway,
} from '../../service/auth/third_party_login_gateway'
import { YidunOneClickGateway } from '../../service/auth/yidun_one_click_gateway'
import { YidunOneClickManager } from '../../service/auth/yidun_one_click_manager'
import {
  authPageLoginWithOneClick,
  authPageLoginWithThirdParty,
  loginFailed,
  oneClickFailed,
} from './auth_page_requests'
import { failureToast } from './failure_toast'
import { OneClickToken } from './one_click_token'

export interface AuthPageOptions extends BaseLogicOptions {
  /** Asks for consent to the agreements. */
  readonly confirmAgreement: () => Promise<boolean>
  readonly config?: Pick<AppConfigManager, 'cachedConfig'>
  readonly userManager?: UserManager
  readonly thirdParty?: ThirdPartyLoginGateway
  readonly oneClick?: YidunOneClickGateway
  readonly network?: Network
}

/** The login page: consent first, then one of five ways in, then the first page of the user. */
export class AuthPageLogic extends BaseLogic {
  @reactive accessor agreementAccepted = false
  @reactive accessor isSubmittingOneClick = false
  readonly #confirmAgreement: () => Promise<boolean>
  readonly #config: Pick<AppConfigManager, 'cachedConfig'>
  readonly #userManager: UserManager
  readonly #thirdParty: ThirdPartyLoginGateway
  readonly #oneClick: YidunOneClickGateway
  readonly #token: OneClickToken
  readonly #network: Network
  /**
   * Field initialisers run once `super()` has returned, so what the base constructor set is there
   * to use.
   */
  readonly #loginApi = new LoginApiService(this.api)
  /**
   * Set by `#enter`, read and cleared by `#closeLoading`. It only feeds the closing log line of an
   * attempt.
   */
  #isShowingLoading = false

  constructor(options: AuthPageOptions) {
    // The spread comes last, so a `viewState` among the options wins over 'idle'.
    super({ viewState: 'idle', ...options })
    this.#confirmAgreement = options.confirmAgreement
    this.#config = options.config ?? AppConfigManager.instance
    this.#userManager = options.userManager ?? registry.tryFind(UserManager) ?? new UserManager()
    // What is passed in wins over what is registered, and a new gateway is the last resort. Only
    // one made here goes to `own` for disposal; the others belong to someone else.
    this.#thirdParty = options.thirdParty ?? registry.tryFind(ThirdPartyLoginGateway) ?? this.#ownThirdParty()
    this.#oneClick = options.oneClick ?? registry.tryFind(YidunOneClickGateway) ?? this.#ownOneClick()
    // The id is passed as a function because the configuration may not be there yet; it is read
    // anew when needed.
    this.#token = new OneClickToken(this.#oneClick, () => this.#businessId, this.clock)
    this.#network = options.network ?? browserNetwork
  }

  /**
   * The promise is dropped, so the page opens without waiting for a token.
   */
  protected override onInit(): void {
    // Runs again when the public configuration arrives later.
    this.effect(() => void this.#token.prepare())
  }

  protected override onReady(): void {
    preparePage('/auth/mobile-login')
    this.own(this.#network.onChange(() => this.#comeBack()))
  }

  /** When the one-click button was lost with the network, it comes back with it. */
  #comeBack(): void {
    // Nothing to do while a token is there or on its way. A running attempt is left alone too,
    // since it fetches a new token itself when it fails.
    const isNeeded = !this.isOneClickAvailable && !this.isPreparingOneClick && !this.isSubmittingOneClick
    if (isNeeded && this.#network.isOnline) void this.#token.prepare()
  }

  get isOneClickAvailable(): boolean {
    return this.#token.isThere
  }
  get isPreparingOneClick(): boolean {
    return this.#token.isOnItsWay
  }
  /**
   * Depends on the configuration alone, so it can be true while there is no token yet;
   * `isOneClickAvailable` tells about that.
   */
  get mayShowOneClickEntry(): boolean {
    return this.#businessId !== ''
  }
  get isOneClickEntryDisabled(): boolean {
    return this.isBusy || this.isSubmittingOneClick
  }

  toggleAgreementAccepted(): void {
    this.agreementAccepted = !this.agreementAccepted
    logger.info(`auth agreement toggled: accepted=${this.agreementAccepted}`)
  }

  /**
   * The consent question can stay open for long, so `isAlive` is read after it: a page already
   * left must not open another.
   */
  async openMobileLoginPage(): Promise<void> {
    const accepted = await this.#ensureAgreementAccepted()
    if (accepted && this.isAlive) {
      logger.info('auth open mobile login page')
      void openPage('/auth/mobile-login')
    } else {
      logger.info(`auth open mobile login cancelled: accepted=${accepted}`)
    }
  }

  /**
   * Arrow functions keep `this`, so these can be passed as tap handlers as they are.
   */
  handleWechatTap = () => this.handleThirdPartyTap('wechat')
  handleDouyinTap = () => this.handleThirdPartyTap('douyin')
  handleQqTap = () => this.handleThirdPartyTap('qq')
  handleAppleTap = () => this.handleThirdPartyTap('apple')

  async handleThirdPartyTap(type: LoginType): Promise<void> {
    const accepted = await this.#ensureAgreementAccepted()
    if (accepted) await this.#loginByThirdParty(type)
    else logger.info(`auth third party tap cancelled: loginType=${type}, accepted=${accepted}`)
  }

  /** Asks for no consent: the operator's own page carries the agreements. */
  async handleOneClickTap(): Promise<void> {
    // Read before the attempt changes anything, so the log tells the state at the moment of the
    // tap.
    const flags = `isPreparing=${this.isPreparingOneClick}, isAvailable=${this.isOneClickAvailable}`
    if (this.isOneClickEntryDisabled) {
      logger.info(`认证页一键登录已忽略: disabled=true, ${flags}`)
      return
    }
    const traceId = `auth_oneclick_${nextMicros(this.clock)}`
    let delegated = false
    // Set before the first `await`, so a second tap already finds the entry disabled.
    this.isSubmittingOneClick = true
    logger.info(`认证页一键登录开始: traceId=${traceId}, ${flags}`)
    try {
      const result = await this.#oneClick.requestAccessToken()
      const { status, loginType, message } = result
      logger.info(
        `认证页一键登录网关返回: traceId=${traceId}, status=${status}, isSuccess=${status === 'success'}, isCancelled=${status === 'cancelled'}, isSwitchMobileRequested=${status === 'switchMobileRequested'}, isThirdPartyRequested=${status === 'thirdPartyRequested'}, loginType=${loginType ?? '-'}, message=${message}`,
      )
      // Both are the user's own choice and no failure: no toast, and the token isn't fetched
      // again.
      if (status === 'cancelled' || status === 'switchMobileRequested') {
        logger.info(`认证页一键登录已取消或切换手机号登录: traceId=${traceId}`)
      } else if (status === 'thirdPartyRequested') {
        delegated = loginType !== undefined
        await this.#handOver(loginType, traceId)
      } else if (status === 'failed') {
        logger.warning(`认证页一键登录未成功: traceId=${traceId}, status=${status}, message=${message}`)
        this.#showLoginFeedback(message, oneClickFailed)
        // The button stands on a token, so a failed attempt fetches another. When that brings
        // none, the button goes until the network returns or the configuration changes.
        await this.#token.reprepare()
      } else {
        const user = await this.#enter(() =>
          authPageLoginWithOneClick(this.#loginApi, result, `traceId=${traceId}`),
        )
        // No user means the page was left meanwhile. That is no failure, so nothing is shown or
        // fetched.
        if (user) logger.info(`认证页一键登录成功: traceId=${traceId}, userId=${user.userId}`)
      }
    } catch (error) {
      // A login handed over to another platform explains its own errors, so those don't arrive
      // here.
      this.#explain(error, '认证页一键登录', `traceId=${traceId}`, oneClickFailed)
      await this.#token.reprepare()
    } finally {
      // After a handover the third-party login has closed the dialog and cleared the flag itself,
      // so this gives false then.
      const hasShownLoading = this.#closeLoading()
      this.isSubmittingOneClick = false
      logger.info(
        `认证页一键登录结束: traceId=${traceId}, delegatedToThirdParty=${delegated}, hasShownSubmissionLoading=${hasShownLoading}, isSubmitting=${this.isSubmittingOneClick}`,
      )
    }
  }

  /**
   * Trimmed, so an id of blanks counts as none, just as a configuration that isn't cached yet
   * does.
   */
  get #businessId(): string {
    return this.#config.cachedConfig?.yidunBusinessId.trim() ?? ''
  }

  #ownThirdParty(): ThirdPartyLoginGateway {
    const gateway = new DefaultThirdPartyLoginGateway()
    this.own(() => gateway.dispose())
    return gateway
  }

  #ownOneClick(): YidunOneClickGateway {
    const gateway = new YidunOneClickManager()
    this.own(() => void gateway.dispose())
    return gateway
  }

  /**
   * Remembers a yes but not a no: after a refusal the next tap asks again, and after a yes the
   * question doesn't return while this logic lives.
   */
  async #ensureAgreementAccepted(): Promise<boolean> {
    if (this.agreementAccepted) {
      logger.info('auth agreement already accepted')
      return true
    }
    const confirmed = await this.#confirmAgreement()
    if (confirmed) this.agreementAccepted = true
    logger.info(`auth agreement confirm result: confirmed=${confirmed}`)
    return confirmed
  }

  /** The user chose another platform on the operator's page. */
  async #handOver(type: LoginType | undefined, traceId: string): Promise<void> {
    if (!type) {
      logger.warning(`认证页一键登录要求切换第三方登录但 loginType 为空: traceId=${traceId}`)
      this.#showLoginFeedback('第三方登录暂不可用，请稍后重试')
      return
    }
    this.#oneClick.closeAuthView()
    // Freed before the other login starts, so from here the busy state alone marks the page as
    // submitting. The caller's `finally` clears the flag once more, which changes nothing.
    this.isSubmittingOneClick = false
    logger.info(`认证页一键登录转交第三方登录: traceId=${traceId}, loginType=${type}`)
    await this.#loginByThirdParty(type)
  }

  async #loginByThirdParty(type: LoginType): Promise<void> {
    // There is no `await` between this check and `setBusy`, so of two quick taps only one gets
    // through.
    if (this.isBusy) {
      logger.info(`认证页第三方登录已忽略: loginType=${type}, reason=standard submitting`)
      return
    }
    const about = `traceId=auth_third_party_${type}_${nextMicros(this.clock)}, loginType=${type}`
    this.setBusy()
    logger.info(`认证页第三方登录开始: ${about}`)
    try {
      const result = await this.#thirdParty.loginByType(type)
      const { status, message } = result
      // The log tells which credentials came, not what they are.
      const has = `hasCode=${result.code !== ''}, hasAccessToken=${result.accessToken !== ''}, hasOpenId=${result.openId !== ''}`
      logger.info(`认证页第三方登录 SDK 返回: ${about}, status=${status}, message=${message}, ${has}`)
      if (status === 'cancelled') {
        logger.info(`认证页第三方登录已取消: ${about}`)
      } else if (status !== 'success') {
        logger.warning(`认证页第三方登录未完成: ${about}, status=${status}, message=${message}`)
        // `||` rather than `??`, as an empty message needs the general text too.
        this.#showLoginFeedback(message || '第三方登录未完成')
      } else {
        const user = await this.#enter(() => authPageLoginWithThirdParty(this.#loginApi, type, result, about))
        if (user) logger.info(`认证页第三方登录成功: ${about}, userId=${user.userId}`)
      }
    } catch (error) {
      this.#explain(error, '认证页第三方登录', about, loginFailed)
    } finally {
      const hasShownLoading = this.#closeLoading()
      // Stands in `finally`, so the page is free again after a cancelled, refused or broken
      // attempt alike.
      this.setIdle()
      logger.info(`认证页第三方登录结束: ${about}, hasShownSubmissionLoading=${hasShownLoading}`)
    }
  }

  /** Signs in with what the gateway gave. Who has left the page meanwhile didn't wait to be signed in. */
  async #enter(submit: () => Promise<UserResp>): Promise<UserResp | undefined> {
    // Left while the gateway was at work: the credentials are dropped and no request is sent.
    if (!this.isAlive) return undefined
    this.showPbDialog('登录中...')
    this.#isShowingLoading = true
    const user = await submit()
    // Left while the request was on its way: the back end has answered, but the user isn't saved
    // and no page opens.
    if (!this.isAlive) return undefined
    // Saved before the next page opens, so that page starts with the user in place.
    await this.#userManager.saveUser(user)
    const target = openFirstPageAfterLogin(user)
    logger.info(`auth login success route resolved: userId=${user.userId}, target=${target}`)
    return user
  }

  /** Tells whether it was shown. */
  #closeLoading(): boolean {
    const wasShown = this.#isShowingLoading
    this.#isShowingLoading = false
    this.closePbDialog()
    return wasShown
  }

  /**
   * Logs even when the page is gone, but shows a toast only while it is there. Refusals and errors
   * the network hook has dealt with are warnings; the rest are logged as errors with their cause.
   */
  #explain(error: unknown, name: string, about: string, fallback: string): void {
    if (error instanceof ApiFailure || isHandledByHook(error)) {
      logger.warning(`${name}业务失败: ${about}, message=${(error as Error).message}`)
    } else {
      logger.error(`${name}异常: ${about}`, { error })
    }
    if (!this.isAlive) return
    // An `ApiFailure` carries a text meant for the user. Another error may not, such as 'Failed to
    // fetch', so it goes through `failureToast` with the fallback.
    if (error instanceof ApiFailure) this.#showLoginFeedback(error.message, fallback)
    else failureToast(error, fallback)
  }

  #showLoginFeedback(message: string, fallback = loginFailed): void {
    AppToast.show(BaseLogic.resolveErrorMessage(message, fallback))
  }
}
