/*
 * Carries a permission request from the first status check to the final answer. `request` picks
 * the source that fits the scenario's config, `#ask` reads the current state and asks the system
 * only if that can still help, and `#leadToSettings` takes over where asking is no use. Errors
 * from the source end in `request`, which turns them into a result and a toast. What touches the
 * outside world comes in through the parts, so tests can replace it. No state is kept between
 * requests.
 */
import { withTimeLimit } from '../../lib_base/controller/time_limit'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { type Clock, systemClock } from '../../platform/clock/clock'
import {
  type AppPermissionPlatformAdapter,
  PermissionUnavailableError,
} from '../../platform/permissions/app_permission_platform_adapter'
import { browserPermissionAdapter } from '../../platform/permissions/browser_permission_adapter'
import {
  type AppPermissionPromptPresenter,
  OverlayAppPermissionPromptPresenter,
} from './app_permission_prompt'
import {
  type AppPermissionScenarioConfig,
  type AppPermissionSettingsSpec,
  appPermissionScenarios,
} from './app_permission_scenarios'
import {
  type AppPermissionRequestResult,
  type AppPermissionScenario,
  AppPermissionService,
} from './app_permission_service'
import { type PermissionSource, photoLibrarySource, systemPermissions } from './permission_sources'

/**
 * The longest wait, in milliseconds, for the adapter to say whether the settings opened. After
 * that `openSettings` answers false, so the user gets the hint instead of waiting on.
 */
const settingsLimitMs = 2000

export interface AppPermissionParts {
  readonly adapter: AppPermissionPlatformAdapter
  readonly prompts: AppPermissionPromptPresenter
  /** True when the user wants to go to the settings. */
  readonly offerSettings: (settings: AppPermissionSettingsSpec) => Promise<boolean>
  /**
   * With 'other', permissions from a scenario's list count as given without a question. For photos
   * the value only ends up in the log.
   */
  readonly platform: () => 'android' | 'ios' | 'other'
  readonly toast: (message: string) => void
  readonly clock: Pick<Clock, 'after'>
}

export class PermissionHandlerAppPermissionService extends AppPermissionService {
  readonly #parts: AppPermissionParts

  constructor(parts: Partial<AppPermissionParts> = {}) {
    super()
    // The given parts are spread last and so win over the defaults; a caller names only what it
    // wants to replace.
    this.#parts = {
      adapter: browserPermissionAdapter,
      prompts: new OverlayAppPermissionPromptPresenter(),
      offerSettings: showSettingsDialog,
      platform: () => 'android',
      toast: AppToast.show,
      clock: systemClock,
      ...parts,
    }
  }

  async request(scenario: AppPermissionScenario): Promise<AppPermissionRequestResult> {
    const config = appPermissionScenarios[scenario]
    const source = this.#sourceOf(config)
    const name = `scenario=AppPermissionScenario.${scenario}`
    try {
      logger.info(`${source.lines.started}: ${name} ${source.wants}`)
      // The `await` matters: without it a rejection would leave the method past the `catch`, and
      // the promise to never fail would be broken.
      return await this.#ask(config, source, name)
    } catch (error) {
      const isUnavailable = error instanceof PermissionUnavailableError
      // Comes before the log and the toast, so a missing device leaves neither an error line nor a
      // message when the scenario goes on without it.
      if (isUnavailable && config.goesOnWithoutDevice) return 'granted'
      logger.error(`${source.lines.failed}: ${name}`, { error })
      this.#parts.toast(isUnavailable ? error.message : '权限申请失败，请稍后重试')
      return 'denied'
    }
  }

  /**
   * A false from the adapter, an error and a wait that is too long all come out as false.
   */
  async openSettings(): Promise<boolean> {
    const { adapter, clock } = this.#parts
    try {
      const isOpen = await withTimeLimit(adapter.openSettings(), settingsLimitMs, clock)
      if (isOpen) logger.info('系统设置页已打开')
      else logger.warning('系统设置页打开失败: 权限组件返回 false')
      return isOpen
    } catch (error) {
      logger.error('系统设置页打开失败', { error })
      return false
    }
  }

  async #ask(
    config: AppPermissionScenarioConfig,
    { current, ask, lines }: PermissionSource,
    name: string,
  ): Promise<AppPermissionRequestResult> {
    // Read first, since a permission that is already given must not bring up the prompt.
    const before = await current()
    if (before.result === 'granted') {
      logger.info(`${lines.grantedBefore}: ${name} ${before.log}`)
      return 'granted'
    }
    if (before.result === 'permanentlyDenied') {
      logger.warning(`${lines.blockedBefore}: ${name} ${before.log}`)
      // Asking again would be no use, so the prompt is skipped. The result stays
      // 'permanentlyDenied' even if the user changes the setting; the caller has to request again
      // to learn of it.
      await this.#leadToSettings(config.settings)
      return 'permanentlyDenied'
    }

    const { prompts, toast } = this.#parts
    prompts.show(config.prompt)
    // `finally` takes the prompt away when asking fails too. The error then goes on to `request`,
    // and the toast appears with the prompt already hidden.
    const { result, log } = await ask().finally(() => prompts.hide())
    if (result === 'granted') {
      logger.info(`${lines.granted}: ${name} ${log}`)
      return 'granted'
    }
    const isBlocked = result === 'permanentlyDenied'
    logger.warning(`${isBlocked ? lines.blocked : lines.refused}: ${name} ${log}`)
    // Either the dialog or the toast, never both. A refusal that is for good leads to the settings
    // whatever the scenario says; a plain one does so only with `offersSettingsOnRefusal`.
    if (isBlocked || config.offersSettingsOnRefusal) await this.#leadToSettings(config.settings)
    else toast(config.refusal)
    return result
  }

  async #leadToSettings(settings: AppPermissionSettingsSpec): Promise<void> {
    const isConfirmed = await this.#parts.offerSettings(settings)
    logger.info(`权限设置引导弹窗关闭: title=${settings.title} confirmed=${isConfirmed}`)
    // The settings are opened only after a yes. Turning the dialog down ends quietly, as does a
    // successful opening; the toast is left for settings that didn't open.
    if (!isConfirmed || (await this.openSettings())) return
    this.#parts.toast('无法打开系统设置，请手动前往设置开启权限')
  }

  #sourceOf({ photoLibrary: kinds, permissions, acceptsProvisional }: AppPermissionScenarioConfig) {
    const { adapter, platform } = this.#parts
    // Checked before the list, which is empty for photo scenarios and would count as granted.
    if (kinds) return photoLibrarySource(adapter, kinds, platform())
    // Outside Android and iOS there is nothing to ask for.
    return systemPermissions(adapter, platform() === 'other' ? [] : permissions, acceptsProvisional)
  }
}

/**
 * Resolves to true only for an explicit confirmation; whatever else the dialog gives back counts
 * as a no.
 */
const showSettingsDialog = async ({ title, message }: AppPermissionSettingsSpec): Promise<boolean> =>
  (await XDialog.showAlert({ title, message, confirmText: '去设置', cancelText: '取消' })) === true
