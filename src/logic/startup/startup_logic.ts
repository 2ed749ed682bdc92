import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { AppConfigManager } from '../../config/app_config_manager'
import { AppPublicConfig } from '../../config/app_public_config'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { withTimeLimit } from '../../lib_base/controller/time_limit'
import { stopwatch } from '../../lib_base/log/log_line'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import type { Parser } from '../../lib_base/net/api_result'
import type { HttpMethod } from '../../lib_base/net/http_method'
import { appNavigator } from '../../lib_base/routers/navigator'
import { openOnlyPage, type PageName, preparePage } from '../../lib_base/routers/open_page'
import { Device } from '../../lib_base/service/device'
import { asMap } from '../../lib_base/util/record_reader'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppServiceRegistry } from '../../manager/app_service_registry'
import { AppBootstrap } from '../../manager/init/app_bootstrap'
import { entryPages } from '../../manager/user/open_first_page'
import { SessionUnauthorizedRecoveryCoordinator } from '../../manager/user/session_unauthorized_recovery_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import {
  AppVersionCheckUpdateRequest,
  AppVersionCheckUpdateResult,
} from '../../model/system/app_version_check_update'
import { resolveAuthenticatedEntryTarget } from '../../model/user/entry_target'
import { nextMicros } from '../../platform/clock/clock'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import { homeFirstRequests } from '../../service/home/home_first_requests'

/*
 * The start, in its order:
 *
 *   1. main.tsx           restores the signed-in user (AppBootstrap), then draws the start-up page
 *   2. startup_flow.ts    asks a newcomer for consent to the privacy policy
 *   3. AppBootstrap       runs what had to wait for the consent, such as the device's id
 *   4. here               asks the back end for its public configuration, then for a newer version of the app;
 *                         meanwhile the first page's code loads, and the home's first answers are on their way
 *   5. startup_flow.ts    shows the newer version; a forced one ends the start here
 *   6. AppServiceRegistry creates the services that the home needs; the others come before any other page opens
 *   7. here               connects messaging and opens the first page: sign-in, youth mode, profile set-up or home
 */

const consentKey = 'veltrano_privacy_accepted_v1'
/** A back end that is asked but doesn't answer keeps the user from the app no longer than this. */
const patienceMs = 10_000
const askAgainMs = 5_000

/** Shows the newer version. False when the start may not go on without it. */
export type UpdateHandler = (result: AppVersionCheckUpdateResult) => Promise<boolean>

export interface StartupLogicOptions {
  readonly initialize?: () => Promise<void>
  readonly preferences?: Preferences
}

/** Leads from the user's consent to the first page. */
export class StartupLogic extends BaseLogic {
  @reactive accessor navigating = false
  @reactive accessor initializing = false
  readonly #initialize: () => Promise<void>
  readonly #preferences: Preferences
  readonly #initialization = new SingleFlight<void>()
  #hasJustAccepted = false

  constructor(options: StartupLogicOptions = {}) {
    super({ viewState: 'idle' })
    this.#initialize = options.initialize ?? (() => AppBootstrap.instance.initializeAfterPrivacyConsent())
    this.#preferences = options.preferences ?? browserPreferences
  }

  /** The user has accepted the privacy policy, now or at an earlier start. */
  get hasConsent(): boolean {
    return this.#preferences.get(consentKey) === 'true'
  }

  /** Keeps the consent, unless that is skipped, and runs what had to wait for it. */
  acceptPrivacyAndInitialize({ skipPersist }: { readonly skipPersist: boolean }): Promise<void> {
    if (this.initializing) logger.info('privacy initialization ignored: already running')
    // Also a retry stores a consent whose own write failed.
    else this.#hasJustAccepted ||= !skipPersist
    return this.#initialization.run(async () => {
      this.initializing = true
      try {
        if (this.#hasJustAccepted && !this.hasConsent) this.#preferences.set(consentKey, 'true')
        await this.#initialize()
        logger.info(`privacy initialization finished: accepted=${this.hasConsent}`)
      } catch (error) {
        logger.error('privacy initialization failed', { error })
        throw error
      } finally {
        this.initializing = false
      }
    })
  }

  /** Opens the first page, unless the app must be updated before. */
  async continueToMainFlow(onUpdate: UpdateHandler): Promise<void> {
    if (this.navigating) {
      logger.info('startup continue ignored: already navigating')
      return
    }
    const traceId = `startup_${nextMicros()}`
    const elapsedMs = stopwatch(this.clock)
    this.navigating = true
    try {
      logger.info(
        `startup continue started: traceId=${traceId}, cachedLogin=${registry.tryFind(UserManager)?.isLogin ?? false}, currentRoute=${appNavigator.topPage?.name ?? ''}`,
      )
      // A browser sends few requests at a time: what the first page waits for longest goes first.
      const mayGoOn = this.#mayGoOn(onUpdate, traceId)
      this.#prepare(this.#firstRoute())
      if (!(await mayGoOn)) return
      await AppServiceRegistry.ensureRegistered({ onlyForHome: true })
      const targetRoute = this.#resolveTarget(traceId)
      const isLedThere =
        SessionUnauthorizedRecoveryCoordinator.instance.isRunning ||
        appNavigator.topPage?.name === targetRoute
      if (!isLedThere) void openOnlyPage(targetRoute)
      // Youth mode may be on without this phone knowing it, when the app was closed before the answer came.
      void registry.tryFind(UserManager)?.refreshCurrentUserFromServer()
      logger.info(
        `startup navigation finished: traceId=${traceId}, targetRoute=${targetRoute}, elapsedMs=${elapsedMs()}`,
      )
    } finally {
      this.navigating = false
    }
  }

  /** Loads the public configuration, then asks for a newer version. Fails when either does. */
  async checkForAppUpdateIfNeeded(): Promise<AppVersionCheckUpdateResult> {
    await this.#loadConfig()
    const elapsedMs = stopwatch(this.clock)
    const appId = Device.getPackageName
    if (appId === '') throw new Error('缺少 appId，无法检查版本更新')
    const result = await this.#request(
      (data) => AppVersionCheckUpdateResult.fromJson(data),
      'post',
      ApiPaths.app.checkUpdate,
      '检查版本更新失败',
      new AppVersionCheckUpdateRequest({ appId, platform: 'ANDROID', versionCode: Device.getVersionCode }),
    )
    logger.info(
      `startup version check finished: elapsedMs=${elapsedMs()}, hasUpdate=${result.hasUpdate}, forceUpdate=${result.forceUpdate}`,
    )
    return result
  }

  async #loadConfig(): Promise<void> {
    const elapsedMs = stopwatch(this.clock)
    const config = await this.#request(
      (data) => AppPublicConfig.fromJson(asMap(data)),
      'get',
      AppApiConfig.appConfigPath,
      '拉取公开配置失败',
    )
    await AppConfigManager.instance.applyRemoteConfig(config)
    logger.info(
      `startup public config applied: elapsedMs=${elapsedMs()}, hasRongCloudAppKey=${config.hasRongCloudConfig}, hasYidunBusinessId=${config.yidunBusinessId !== ''}`,
    )
  }

  /**
   * Until the app has a configuration, chat, voice rooms and most ways to sign in are closed. A very first start that
   * couldn't load it goes on asking.
   */
  #askAgainForConfig(): void {
    this.after(askAgainMs, async () => {
      try {
        await this.#loadConfig()
        await AppServiceRegistry.ensureRegistered()
        const users = registry.tryFind(UserManager)
        if (users?.isLogin) users.connectIm()
      } catch {
        this.#askAgainForConfig()
      }
    })
  }

  async #mayGoOn(onUpdate: UpdateHandler, traceId: string): Promise<boolean> {
    let result: AppVersionCheckUpdateResult | undefined
    try {
      result = await withTimeLimit(this.checkForAppUpdateIfNeeded(), patienceMs, this.clock)
      if (!result.hasUpdate || (await onUpdate(result))) return true
      logger.info(`startup navigation blocked by force update: traceId=${traceId}`)
      return false
    } catch (error) {
      // A bad line that loses the dialog's code doesn't let a refused version in.
      if (result?.forceUpdate) throw error
      logger.error(`startup prerequisite request failed: traceId=${traceId}`, { error })
      if (!AppConfigManager.instance.cachedConfig) this.#askAgainForConfig()
      return true
    }
  }

  #firstRoute() {
    const manager = registry.tryFind(UserManager)
    return manager?.isLogin ? entryPages[resolveAuthenticatedEntryTarget(manager.user)].route : '/auth'
  }

  /** The first page's code and answers come while the back end is asked whether the app may start. */
  #prepare(route: PageName): void {
    preparePage(route)
    if (route !== entryPages.home.route) return
    for (const request of homeFirstRequests) ApiClient.instance.askAhead(request)
  }

  #resolveTarget(traceId: string) {
    const manager = registry.tryFind(UserManager)
    const isLoggedIn = manager?.isLogin ?? false
    if (isLoggedIn) manager?.connectIm()
    const target = this.#firstRoute()
    logger.info(
      `startup target resolved: traceId=${traceId}, isLoggedIn=${isLoggedIn}, userId=${manager?.userId ?? ''}, targetRoute=${target}`,
    )
    return target
  }

  async #request<T extends object>(
    parser: Parser<T>,
    method: HttpMethod,
    path: string,
    failure: string,
    body?: unknown,
  ): Promise<T> {
    let value: T | undefined
    let message = ''
    await this.requestRest(
      parser,
      method,
      (data) => {
        value = data
      },
      path,
      {
        body,
        onError: (_, text) => {
          message = BaseLogic.resolveErrorMessage(text, '')
        },
      },
    )
    if (value) return value
    throw new Error(message ? `${failure}：${message}` : failure)
  }
}
