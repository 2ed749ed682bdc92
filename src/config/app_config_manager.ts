import { reactive } from '../lib_base/controller/reactive'
import { logger } from '../lib_base/log/x_log'
import { parseJson } from '../lib_base/util/json'
import { isMap } from '../lib_base/util/record_reader'
import { browserPreferences, type Preferences } from '../platform/preferences/preferences'
import { AppApiConfig } from './app_api_config'
import { AppPublicConfig } from './app_public_config'

const storageKey = 'veltrano_app_public_config_v1'

/** The public configuration: the last run's until the start-up has fetched this run's. */
export class AppConfigManager {
  static #instance: AppConfigManager | undefined
  static get instance(): AppConfigManager {
    AppConfigManager.#instance ??= new AppConfigManager()
    return AppConfigManager.#instance
  }

  @reactive private accessor config: AppPublicConfig | undefined
  readonly #preferences: Preferences

  constructor(preferences: Preferences = browserPreferences) {
    this.#preferences = preferences
    this.config = this.#load()
  }

  /** Universal links that the back end left empty are filled in. Absent before the very first fetch. */
  get cachedConfig(): AppPublicConfig | undefined {
    const config = this.config
    const qqPath = config?.qqAppId ? AppApiConfig.resolveUrl(`/qq_conn/${config.qqAppId}`) : ''
    return config?.copyWith({
      wechatUniversalLink: config.wechatUniversalLink || AppApiConfig.resolveUrl('/ul/wechat/'),
      douyinUniversalLink: config.douyinUniversalLink || AppApiConfig.resolveUrl('/ul/douyin/'),
      qqUniversalLink: config.qqUniversalLink || qqPath,
    })
  }

  /** Keeps a fetched configuration, for now and for the next start. */
  async applyRemoteConfig(config: AppPublicConfig): Promise<void> {
    this.config = config
    try {
      this.#preferences.set(storageKey, JSON.stringify(config.toJson()))
    } catch (error) {
      logger.error('应用公开配置缓存写入失败', { error })
    }
  }

  #load(): AppPublicConfig | undefined {
    try {
      const text = this.#preferences.get(storageKey) ?? ''
      const json = text.trim() === '' ? undefined : parseJson(text)
      return isMap(json) ? AppPublicConfig.fromJson(json) : undefined
    } catch (error) {
      logger.error('应用公开配置缓存解析失败', { error })
      return undefined
    }
  }
}
