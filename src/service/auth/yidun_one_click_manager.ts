/*
 * Runs the operator's one-click sign-in: initialise the kit, pre-fetch a token, show the page and
 * reduce its outcome to one YidunAuthResult. The outcome can come from the kit's answer, from an
 * event of the page or from the grace timer, and the first to arrive ends the session. The current
 * session, the pre-fetched token and the timer are shared state that is cleared together, so
 * nothing of one attempt leaks into the next.
 */
import { logger } from '../../lib_base/log/x_log'
import { ApiFailure } from '../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { outsideKit } from '../../lib_base/routers/outside_kit'
import { isMap, type JsonMap, readText } from '../../lib_base/util/record_reader'
import { type YidunAuthResult, yidunAuthResult } from '../../model/auth/yidun_auth_result'
import type { LoginType } from '../../model/user/user_enums'
import { type Clock, systemClock } from '../../platform/clock/clock'
import type { QuickLoginSdk } from '../../platform/one_click/quick_login_sdk'
import {
  isQuickpassSuccess,
  loggableAnswer,
  oneClickTokens,
  prefetchedToken,
  quickpassMessage,
  quickpassTruth,
} from './quickpass_answer'
import { YidunOneClickGateway } from './yidun_one_click_gateway'
import { loadYidunUiConfig } from './yidun_ui_config'

/** The page tells that it is gone before its answer arrives; this long the answer may take. */
const graceMs = 900

/**
 * Icon and label of a platform report different actions but mean the same choice.
 */
const platformOfAction: Readonly<Record<string, LoginType>> = {
  wechatLoginAction: 'wechat',
  wechatLabelAction: 'wechat',
  douyinLoginAction: 'douyin',
  douyinLabelAction: 'douyin',
  qqLoginAction: 'qq',
  qqLabelAction: 'qq',
  appleLoginAction: 'apple',
  appleLabelAction: 'apple',
}

/**
 * One showing of the page. Callers that overlap await the same result, and fill settles it from
 * outside the promise.
 */
interface AuthSession {
  readonly id: number
  readonly result: Promise<YidunAuthResult>
  readonly fill: (result: YidunAuthResult) => void
}

export interface YidunOneClickOptions {
  readonly sdk?: QuickLoginSdk
  readonly clock?: Clock
  readonly loadUiConfig?: () => Promise<JsonMap>
}

export class YidunOneClickManager extends YidunOneClickGateway {
  readonly #sdk: QuickLoginSdk
  readonly #clock: Clock
  readonly #loadUiConfig: () => Promise<JsonMap>
  /**
   * Set only after a successful init, so a failed one is tried again by the next call.
   */
  #businessId = ''
  /**
   * The pre-fetched token, used when the page's answer brings none.
   */
  #token = ''
  #session: AuthSession | undefined
  /**
   * Only grows, so log lines of different sessions can be told apart.
   */
  #lastSessionId = 0
  #stopListening: (() => void) | undefined
  #cancelGrace: (() => void) | undefined

  constructor({
    sdk = outsideKit('quickLogin'),
    clock = systemClock,
    loadUiConfig = loadYidunUiConfig,
  }: YidunOneClickOptions = {}) {
    super()
    this.#sdk = sdk
    this.#clock = clock
    this.#loadUiConfig = loadUiConfig
  }

  async initIfNeeded(businessId: string): Promise<void> {
    const id = businessId.trim()
    if (id === '') {
      logger.warning('易盾初始化已拦截: businessId 为空')
      throw new ApiFailure(-1, '易盾 businessId 不能为空')
    }
    // Compared after trimming: following 'a', a call with ' a ' returns here, while 'b'
    // initialises again.
    if (id === this.#businessId) {
      logger.info(`易盾初始化复用已有实例: businessId=${id}`)
      return
    }
    logger.info(`易盾初始化开始: businessId=${id}`)
    const answer = await this.#sdk.init({ businessId: id, timeout: 4, debug: false })
    if (!isQuickpassSuccess(answer)) {
      logger.warning(`易盾初始化失败: businessId=${id} result=${loggableAnswer(answer)}`)
      throw new ApiFailure(-1, quickpassMessage(answer, '易盾初始化失败'))
    }
    this.#businessId = id
    // Repeated initialisation with another id adds no second listener.
    this.#listen()
    await this.#applyUiConfig()
    logger.info(`易盾初始化成功: businessId=${id}`)
  }

  async checkVerifyEnable(): Promise<boolean> {
    const answer = await this.#sdk.verifyEnable()
    const supported = quickpassTruth(answer?.success)
    logger.info(`易盾一键登录能力检测: result=${loggableAnswer(answer)} supported=${supported}`)
    return supported
  }

  async preFetchToken(): Promise<string> {
    // Cleared before the request, so a failed or rejected pre-fetch can't leave an older token
    // behind.
    this.#token = ''
    logger.info('易盾预取号开始')
    const answer = await this.#sdk.preFetchNumber()
    if (!isQuickpassSuccess(answer)) {
      logger.warning(`易盾预取号失败: result=${loggableAnswer(answer)}`)
      return ''
    }
    this.#token = prefetchedToken(answer)
    logger.info(`易盾预取号完成: hasToken=${this.#token !== ''} result=${loggableAnswer(answer)}`)
    return this.#token
  }

  async requestAccessToken(): Promise<YidunAuthResult> {
    // Refreshes the look before a new page, but not before initialisation or while a page is open.
    // This await lets another caller start a session in the meantime, which is why the session is
    // tested again below.
    if (!this.#session && this.#businessId !== '') await this.#applyUiConfig()
    // There is never more than one page, however many ask for it.
    if (this.#session) {
      logger.info(`易盾授权请求复用进行中会话: sessionId=${this.#session.id}`)
      return this.#session.result
    }
    // Needed here too, because dispose removes the listener and the page can be requested without
    // initIfNeeded.
    this.#listen()
    this.#stopGrace()
    const session = newSession(++this.#lastSessionId)
    // Stored before #authorise runs, since that method compares its own session with this field.
    this.#session = session
    logger.info(`易盾授权开始: sessionId=${session.id} animated=true`)
    // Not awaited: the result may come from an event long before the kit answers. #authorise
    // catches the kit's errors itself.
    void this.#authorise(session)
    return session.result
  }

  closeAuthView(): void {
    logger.info('易盾授权页关闭请求')
    // Callers don't wait for the closing, and a rejection is only logged, so it can't spoil a
    // result already decided.
    this.#sdk.closeAuthView().catch((error) => {
      logger.warning(`易盾授权页关闭已忽略: 测试环境缺少插件 message=${error.message}`)
    })
  }

  async dispose(): Promise<void> {
    logger.info('易盾授权网关释放开始')
    // Events are cut off first, so none can act on the session while it is being released.
    this.#stopListening?.()
    this.#stopListening = undefined
    logger.info(`易盾授权待处理会话取消: sessionId=${this.#session?.id ?? -1} message=授权流程已释放`)
    // Whoever still waits gets a cancellation rather than a promise that never settles. The
    // business id stays, so a later initIfNeeded with the same id returns at once.
    this.#endSession()?.fill(yidunAuthResult('cancelled', '授权流程已释放'))
    logger.info('易盾授权网关释放完成')
  }

  async #authorise(session: AuthSession): Promise<void> {
    try {
      const answer = await this.#sdk.onePassLogin({ animated: true })
      // An event, the timer or a release may have ended this session during the wait. Its late
      // answer must not complete the one that followed.
      if (this.#session !== session) return
      if (isQuickpassSuccess(answer)) {
        logger.info(`易盾授权成功回调: sessionId=${session.id} result=${loggableAnswer(answer)}`)
        // The answer is read before #complete runs, because completing clears the pre-fetched
        // token.
        this.#complete(this.#readSuccess(answer))
      } else {
        logger.warning(`易盾授权失败回调: sessionId=${session.id} result=${loggableAnswer(answer)}`)
        this.#complete(yidunAuthResult('failed', quickpassMessage(answer, '授权登录失败')))
      }
    } catch (error) {
      // The same test as above, for a kit that fails after its session has ended.
      if (this.#session !== session) return
      logger.error(`易盾授权异常: sessionId=${session.id}`, { error })
      this.#complete(yidunAuthResult('failed', resolveErrorMessage(error, '授权登录失败')))
    }
  }

  #readSuccess(answer: JsonMap): YidunAuthResult {
    const { accessToken, yidunToken = '' } = oneClickTokens(answer)
    // The answer's own token goes first: with 'prefetched' stored, an answer holding 'own' gives
    // 'own', and one without a token gives 'prefetched'.
    const token = yidunToken || this.#token.trim()
    if (token === '') {
      logger.warning(`易盾授权结果缺少 yidunToken: result=${loggableAnswer(answer)}`)
      return yidunAuthResult('failed', '授权成功但未返回易盾 token')
    }
    if (accessToken === '') {
      logger.warning(`易盾授权结果缺少 accessToken: result=${loggableAnswer(answer)}`)
      return yidunAuthResult('failed', '授权成功但未返回运营商授权码')
    }
    return yidunAuthResult('success', '', { yidunToken: token, accessToken })
  }

  /**
   * An arrow function in a field, so it keeps its this when handed to the event stream.
   */
  readonly #onEvent = (event: unknown): void => {
    // Without a session there is nothing to complete, so events before or after a page are
    // ignored.
    if (!isMap(event) || !this.#session) return
    const action = readText(event.action)
    const platform = platformOfAction[action]
    if (readText(event.type) === 'login' && quickpassTruth(event.cancel)) {
      this.#complete(yidunAuthResult('cancelled', '用户取消授权'))
    } else if (action === 'switchMobileAction') {
      this.#complete(yidunAuthResult('switchMobileRequested', '用户选择换号登录'))
    } else if (platform) {
      this.#complete(yidunAuthResult('thirdPartyRequested', '用户选择第三方登录', { loginType: platform }))
    } else if (action === 'closeAction' || action === 'backAction') {
      this.#complete(yidunAuthResult('cancelled', '授权页已关闭'))
    } else if (action === 'authViewDidDisappear' || action === 'authViewDealloc') {
      this.#startGrace(action, this.#session)
    }
  }

  #startGrace(action: string, session: AuthSession): void {
    // A second event restarts the wait: disappearing at 0 ms and dealloc at 300 ms give a timeout
    // at 1200 ms.
    this.#stopGrace()
    const about = `action=${action} sessionId=${session.id}`
    logger.info(`易盾授权页进入关闭生命周期，等待最终结果: ${about}`)
    this.#cancelGrace = this.#clock.after(graceMs, () => {
      // Forgotten first, so that #complete doesn't cancel and log a timer that has already fired.
      this.#cancelGrace = undefined
      logger.warning(`易盾授权页关闭后未收到最终结果，按取消收口: ${about}`)
      this.#complete(yidunAuthResult('cancelled', '授权页已关闭'))
    })
  }

  #stopGrace(): void {
    if (!this.#cancelGrace) return
    this.#cancelGrace()
    this.#cancelGrace = undefined
    logger.info('易盾授权页关闭兜底定时器已取消')
  }

  #complete(result: YidunAuthResult): void {
    logger.info(
      `易盾授权完成: sessionId=${this.#session?.id ?? -1} status=${result.status} message=${result.message}`,
    )
    // The session is cleared before the page closes, so events caused by the closing find none and
    // start no new timer. The log above comes earlier because it still needs the id.
    const session = this.#endSession()
    this.closeAuthView()
    // The caller is answered last, when the manager is ready for another attempt. A missing
    // session is tolerated.
    session?.fill(result)
  }

  /** The token was for this session alone. */
  #endSession(): AuthSession | undefined {
    // Without this the timer of a finished session could fire later and cancel the next one.
    this.#stopGrace()
    const session = this.#session
    this.#session = undefined
    this.#token = ''
    return session
  }

  #listen(): void {
    // Subscribes only when no subscription is held, so an event isn't handled twice.
    this.#stopListening ??= this.#sdk.events.listen(this.#onEvent)
  }

  async #applyUiConfig(): Promise<void> {
    // The configuration is loaded anew on each call, and a failure to load or apply it rejects to
    // the caller.
    await this.#sdk.setUiConfig({ uiConfig: await this.#loadUiConfig() })
  }
}

function newSession(id: number): AuthSession {
  // A placeholder until the promise supplies its resolver. The executor runs synchronously, so the
  // real one is in place before the session is returned.
  let fill: AuthSession['fill'] = () => {}
  const result = new Promise<YidunAuthResult>((settle) => {
    fill = settle
  })
  return { id, result, fill }
}
