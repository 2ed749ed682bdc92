import { AppApiConfig, webAuthCookieName } from '../../config/app_api_config'
import { reactive } from '../../lib_base/controller/reactive'
import { withTimeLimit } from '../../lib_base/controller/time_limit'
import { errorDetails } from '../../lib_base/log/error_details'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { WebViewAuthCookieService } from '../../lib_base/service/web_view_auth_cookie_service'
import { tryAgain } from '../../lib_base/widgets/basic/try_again'
import { shouldEnterYouthMode } from '../../model/user/entry_target'
import { UserResp } from '../../model/user/user_resp'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { restartApp } from '../../platform/host/app_host'
import {
  loadCurrentUserProfileFromServer,
  refreshCurrentUserImTokenFromServer,
} from '../../service/user/current_user_api_service'
import { UserSession } from './user_session'
import { UserStore } from './user_store'
import { YouthModeStore } from './youth_mode_store'

/**
 * What other features do when the session begins, changes or ends. Each puts its own function in. One that fails
 * is logged and keeps nothing else from happening.
 */
export interface SessionHooks {
  /** After every save. Nobody waits for it. */
  connectIm?: () => unknown
  /** When another user takes over, and at logout. */
  clearImProfiles?: () => unknown
  leaveIm?: () => unknown
  /** Runs at once; settles when the other one in the call knows, for which it needs the IM session. */
  endCall?: () => unknown
  /** Runs at once, while the back end still knows who leaves. */
  leaveRoom?: () => unknown
  leaveRoomAudio?: () => unknown
}

export interface UserManagerOptions {
  readonly store?: UserStore
  readonly youthMode?: YouthModeStore
  readonly api?: ApiClient
  readonly clock?: Clock
}

/** Nothing at a logout may keep the user waiting longer than this. */
const stepLimitMs = 5_000

const hasText = (text: string): boolean => text.trim() !== ''

/** The one place that knows who is signed in. */
export class UserManager {
  /** The current user, never empty. Assigning it tells every view and stores nothing; `saveUser` stores too. */
  @reactive accessor user: UserResp = UserResp.anonymous
  readonly hooks: SessionHooks = {}
  /** Settles when the stored user is back. Wait for it at the start before asking who is signed in. */
  restored: Promise<void> = Promise.resolve()
  readonly youthMode: YouthModeStore
  readonly #store: UserStore
  readonly #api: ApiClient
  readonly #clock: Clock
  #session = new UserSession(this)

  constructor({
    store = new UserStore(),
    youthMode = new YouthModeStore(),
    api = ApiClient.instance,
    clock = systemClock,
  }: UserManagerOptions = {}) {
    this.#store = store
    this.youthMode = youthMode
    this.#api = api
    this.#clock = clock
  }

  /** The registry calls it when it takes the manager in. */
  open(): void {
    this.restored = this.reloadFromCache()
    this.#store.onChangeElsewhere(() => void this.#followOtherWindow())
  }

  get token(): string {
    return this.user.token
  }
  get userId(): string {
    return this.user.userId
  }
  get imToken(): string {
    return this.user.imToken
  }
  get isLogin(): boolean {
    return this.user.isLogin
  }

  /** Nothing but the youth-mode page is open to the user until the mode is switched off. */
  get isInYouthMode(): boolean {
    return shouldEnterYouthMode(this.user)
  }

  /** The present sign-in: another one after a logout, and when another user has taken over. */
  get session(): UserSession {
    return this.#session
  }

  /** Makes the stored user the current one. Who signs in meanwhile stays. */
  async reloadFromCache(): Promise<void> {
    const before = this.user
    const stored = await this.#store.read()
    if (this.user === before) this.user = stored
  }

  /** Who signs out, or is locked in youth mode, is so in every window. What else has changed there shows here, too. */
  async #followOtherWindow(): Promise<void> {
    const before = this.user
    const stored = await this.#store.read()
    const isSameSession = stored.token === this.token
    if (isSameSession && shouldEnterYouthMode(stored) === this.isInYouthMode) {
      if (this.user === before) this.user = stored
      return
    }
    await restartApp()
    // Without a connection the app can't restart yet.
    tryAgain(restartApp)
  }

  /** Makes the user the current one at once; done when it is stored. */
  async saveUser(next: UserResp): Promise<void> {
    const previousId = this.userId.trim()
    const nextId = next.userId.trim()
    if (previousId !== nextId) this.#session = new UserSession(this)
    if (previousId !== '' && nextId !== '' && previousId !== nextId) {
      void this.leaveOthers()
      void attempt('user save ignored IM profile cache failure', () => this.hooks.clearImProfiles?.())
    }
    const { realNameStatus } = next
    logger.info(
      `user save started: previousUserId=${previousId}, nextUserId=${nextId}, hasToken=${hasText(next.token)}, loginType=${next.loginType}, realNameStatus=${realNameStatus}`,
    )
    this.user = next
    await this.#store.write(next, () => this.userId.trim() === nextId)
    this.connectIm()
    logger.info(
      `user save finished: userId=${next.userId}, hasToken=${hasText(next.token)}, isLogin=${next.isLogin}, realNameStatus=${realNameStatus}`,
    )
  }

  /** Ends the call and leaves the voice room. Done when the other one in the call knows. */
  leaveOthers(): Promise<void> {
    const farewell = attempt('user ignored call failure', () => this.hooks.endCall?.())
    void attempt('user ignored live room failure', () => this.hooks.leaveRoom?.())
    return farewell
  }

  /** Nobody waits for it. */
  connectIm(): void {
    void attempt('user save ignored IM connect failure', () => this.hooks.connectIm?.())
  }

  /** Signs out on this phone. Which page comes next is the caller's. */
  async clearLogin(): Promise<void> {
    logger.info(`user clear login started: userId=${this.userId}, hasToken=${hasText(this.token)}`)
    const { userId } = this
    const farewell = this.leaveOthers()
    this.#session = new UserSession(this)
    this.user = UserResp.anonymous
    const { leaveIm, leaveRoomAudio, clearImProfiles } = this.hooks
    const steps = {
      'stored user': () => this.#store.erase(),
      // The mode may be switched on another phone before the user is back on this one.
      'youth mode': () => this.youthMode.persistPasswordHash('', userId),
      'web cookie': clearWebCookie,
      call: () => farewell,
      'IM session': leaveIm,
      'live room RTC release': leaveRoomAudio,
      'IM profile cache': clearImProfiles,
    }
    for (const [name, run] of Object.entries(steps)) {
      await attempt(`user clear login ignored ${name} failure`, () =>
        withTimeLimit(Promise.resolve(run?.()), stepLimitMs, this.#clock),
      )
    }
    logger.info('user clear login finished')
  }

  /** False when nothing was refreshed; never fails. */
  async refreshCurrentUserFromServer(): Promise<boolean> {
    if (!this.isLogin) return false
    const { session } = this
    const userId = this.userId.trim()
    try {
      const answer = await this.#loadProfile(session)
      if (!(await session.merge(answer, 'account'))) {
        logger.warning(`user refresh ignored: user switched, current=${userId} next=${answer.userId}`)
        return false
      }
      logger.info(
        `user refresh success: userId=${userId} hasImToken=${hasText(this.imToken)} realNameStatus=${answer.realNameStatus}`,
      )
      return true
    } catch (error) {
      logger.warning(`user refresh failed: userId=${userId} ${errorDetails(error)}`)
      return false
    }
  }

  /** What changed while the answer was on its way, such as a number that was bound, may be missing there: then it asks again. */
  async #loadProfile(session: UserSession): Promise<UserResp> {
    for (;;) {
      const before = this.user
      const answer = await loadCurrentUserProfileFromServer(this.#api)
      if (this.user === before || !session.isCurrent) return answer
    }
  }

  /** True when a new IM token is stored; never fails. */
  async refreshCurrentUserImToken(): Promise<boolean> {
    if (!this.isLogin) return false
    const { session } = this
    const userId = this.userId.trim()
    const before = this.imToken.trim()
    try {
      const answer = await refreshCurrentUserImTokenFromServer(this.#api)
      const imToken = answer.imToken.trim()
      if (imToken === '') {
        logger.warning(`user im token refresh ignored: empty imToken, userId=${userId}`)
        return false
      }
      if (!(await session.merge(answer, 'account'))) {
        logger.warning(
          `user im token refresh ignored: user switched, current=${userId} next=${answer.userId}`,
        )
        return false
      }
      logger.info(`user im token refresh success: userId=${userId} tokenChanged=${imToken !== before}`)
      return true
    } catch (error) {
      logger.warning(`user im token refresh failed: userId=${userId} ${errorDetails(error)}`)
      return false
    }
  }

  /** A number that came as an answer belongs to the session of its request. */
  async updateCurrentUserMobile(mobile: string, session = this.session): Promise<void> {
    if (hasText(mobile)) await session.change({ mobile: mobile.trim() })
  }
}

/** A failure is logged and goes no further. */
async function attempt(onFailure: string, run: () => unknown): Promise<void> {
  try {
    await run()
  } catch (error) {
    logger.warning(`${onFailure}: ${errorDetails(error)}`)
  }
}

/** Web pages inside the app no longer know the user. */
const clearWebCookie = (): Promise<void> =>
  new WebViewAuthCookieService().clear(
    AppApiConfig.resolveWebAuthCookieDomainsForUrl(AppApiConfig.apiOrigin),
    webAuthCookieName,
  )
