/*
 * Starts the app in two stages. The first restores the stored preferences, connects the API client
 * to the user's session and waits until that session is restored. The second runs a list of steps
 * one after the other, each under its own time limit, and keeps going when one fails. Failures of
 * steps that block the start are gathered and thrown together at the end; others are only logged.
 */
import { AppApiConfig } from '../../config/app_api_config'
import { registry } from '../../lib_base/controller/registry'
import { withTimeLimit } from '../../lib_base/controller/time_limit'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { Device } from '../../lib_base/service/device'
import { DeviceIdService } from '../../lib_base/service/device_id_service'
import { DeviceProfileService } from '../../lib_base/service/device_profile_service'
import { Once } from '../../lib_base/util/once'
import { BaseReq } from '../../model/auth/base_req'
import { type Clock, nextMicros, systemClock } from '../../platform/clock/clock'
import { restorePreferences } from '../../platform/preferences/preferences'
import { openSecureStore } from '../../platform/secure_store/browser_secure_store'
import { AppServiceRegistry } from '../app_service_registry'
import { StartupDiagnosticsLogService } from '../error/startup_diagnostics_log_service'
import { RealNameAuthRequiredCoordinator } from '../user/real_name_auth_required_coordinator'
import { SessionUnauthorizedRecoveryCoordinator } from '../user/session_unauthorized_recovery_coordinator'
import { UserManager } from '../user/user_manager'

export interface AppPrivacyInitStep {
  readonly name: string
  /**
   * May return a promise or finish at once; its result is not used.
   */
  readonly action: () => unknown
  /** Whether the start-up fails when this step does. */
  readonly blocksStartup: boolean
  readonly timeoutMs: number
}

const profiles = DeviceProfileService.instance

/** What may only run once the user has accepted the privacy policy. */
const privacySteps: readonly AppPrivacyInitStep[] = [
  { name: 'device_info', action: () => Device.initDeviceInfo(), blocksStartup: false, timeoutMs: 3000 },
  {
    name: 'android_privacy_oaid',
    // Both calls share the one limit of 3000 ms, and the warm-up doesn't begin until the consent
    // has been synced.
    action: async () => {
      await profiles.syncPrivacyConsentAccepted()
      await profiles.warmUpOaidAfterPrivacyConsent()
    },
    blocksStartup: false,
    timeoutMs: 3000,
  },
  {
    name: 'ios_att_attribution',
    action: () => profiles.warmUpIosAttributionAfterPrivacyConsent(),
    blocksStartup: false,
    timeoutMs: 6000,
  },
  {
    name: 'device_identity',
    action: () => DeviceIdService.instance.warmUp(),
    blocksStartup: false,
    timeoutMs: 3000,
  },
  {
    name: 'startup_diagnostics_log',
    action: () => StartupDiagnosticsLogService.instance.printStartupDeviceInfo(),
    blocksStartup: false,
    timeoutMs: 2000,
  },
]

/**
 * Carries every blocking failure of one run. A step "identity" that failed with Error("full")
 * gives the message "identity: Error: full", and more failures would follow after "; ".
 */
export class AppPrivacyInitStepFailure extends Error {
  override readonly name = 'AppPrivacyInitStepFailure'
  constructor(readonly items: readonly { readonly name: string; readonly error: unknown }[]) {
    super(items.map(({ name, error }) => `${name}: ${error}`).join('; '))
  }
  override toString(): string {
    return `${this.name}(${this.message})`
  }
}

/** The two stages of the app's start: before the first screen, and after the user's consent. */
export class AppBootstrap {
  static readonly instance = new AppBootstrap()
  readonly #steps: readonly AppPrivacyInitStep[]
  readonly #clock: Clock
  readonly #privacyInit = new Once()

  constructor(steps: readonly AppPrivacyInitStep[] = privacySteps, clock: Clock = systemClock) {
    this.#steps = [...steps]
    this.#clock = clock
  }

  async initializeBeforeRunApp(): Promise<void> {
    const traceId = `app_init_${nextMicros()}`
    logger.info(`app init started: traceId=${traceId}, logDir=${logger.logDir}`)
    // Meanwhile, so that a phone whose databases don't answer keeps its user waiting only once.
    void openSecureStore()
    // Awaited before the user manager is looked up and the API client is set up, unlike the secure
    // store, which opens alongside.
    await restorePreferences()
    // Whoever needs a service that comes late waits for it, and hears then of a failure.
    AppServiceRegistry.ensureRegistered({ onlyForHome: true }).catch(() => {})
    const user = registry.find(UserManager)
    const client = ApiClient.instance
    client.configureBaseUrl(AppApiConfig.apiOrigin)
    client.configureAppHeaderProvider(BaseReq.buildCommonHeaders)
    // A function rather than the token itself, so that a token that changes later is picked up
    // when the provider is called.
    client.configureAuthTokenProvider(() => user.token)
    client.unauthorizedHandler = SessionUnauthorizedRecoveryCoordinator.instance.handle
    client.realNameAuthRequiredHandler = RealNameAuthRequiredCoordinator.instance.handle
    // Until this settles, `isLogin` and `token` may not yet reflect the stored session, and both
    // are read below.
    await user.restored
    // With nobody signed in, the remaining services are asked for right away, without holding up
    // this stage.
    if (!user.isLogin) AppServiceRegistry.ensureRegistered().catch(() => {})
    logger.info(
      `app init finished: traceId=${traceId}, apiOrigin=${AppApiConfig.apiOrigin}, cachedLogin=${user.isLogin}, tokenReady=${user.token !== ''}`,
    )
  }

  /** Runs its steps once a run of the app. Who calls meanwhile waits for the same run. */
  initializeAfterPrivacyConsent(): Promise<void> {
    // A run that failed doesn't count as done: the next call goes through the whole list again,
    // including steps that succeeded before. Steps must therefore bear being repeated.
    return this.#privacyInit.run(() => this.#runSteps())
  }

  async #runSteps(): Promise<void> {
    const traceId = `privacy_init_${nextMicros(this.#clock)}`
    const stepCount = this.#steps.length
    logger.info(`隐私同意后初始化开始: traceId=${traceId}, stepCount=${stepCount}`)
    const failures: { name: string; error: unknown }[] = []
    for (const step of this.#steps) {
      const { name, action, blocksStartup, timeoutMs } = step
      const about = `traceId=${traceId}, step=${name}`
      logger.info(
        `隐私同意后初始化步骤开始: ${about}, blocksStartup=${blocksStartup}, timeoutMs=${timeoutMs}`,
      )
      try {
        // The async wrapper turns an error thrown at once into a rejection, so it takes the same
        // path as a late one. The limit ends the waiting, not the action, which gets no signal to
        // stop and may still be working while the next step runs. As steps run in turn, their
        // limits add up: the default list can take about 3 + 3 + 6 + 3 + 2 = 17 seconds.
        await withTimeLimit((async () => action())(), timeoutMs, this.#clock)
        logger.info(`隐私同意后初始化步骤完成: ${about}`)
      } catch (error) {
        const kind = blocksStartup ? '失败' : '非阻塞失败'
        logger.error(`隐私同意后初始化步骤${kind}: ${about}, blocksStartup=${blocksStartup}`, { error })
        if (blocksStartup) failures.push({ name, error })
      }
    }
    // Thrown only after the loop, so a blocking failure doesn't keep later steps from running.
    // None of the default steps blocks, so with them this list stays empty.
    if (failures.length > 0) throw new AppPrivacyInitStepFailure(failures)
    logger.info(`隐私同意后初始化完成: traceId=${traceId}, stepCount=${stepCount}`)
  }
}
