import { asMap, isMap, type JsonMap, pick, readText } from '../lib_base/util/record_reader'
import { GiftRewardLimitConfig } from './gift_reward_limit_config'

/** How ordinary videos are drawn on Android. */
export type AppOrdinaryMp4RenderMode = 'textureView' | 'platformView'

const renderModeWire = { textureView: 'TEXTURE_VIEW', platformView: 'PLATFORM_VIEW' } as const

export class AppMediaPlaybackConfig {
  constructor(readonly androidOrdinaryMp4RenderMode: AppOrdinaryMp4RenderMode = 'textureView') {}

  static fromJson(json: unknown): AppMediaPlaybackConfig {
    const mode = isMap(json) ? json.androidOrdinaryMp4RenderMode : json
    return new AppMediaPlaybackConfig(AppMediaPlaybackConfig.resolveAndroidOrdinaryMp4RenderMode(mode))
  }

  static resolveAndroidOrdinaryMp4RenderMode(value: unknown): AppOrdinaryMp4RenderMode {
    const mode = readText(value)
      .replace(/[\s_-]/g, '')
      .toLowerCase()
    return mode === 'platformview' || mode === 'platform' ? 'platformView' : 'textureView'
  }

  toJson(): JsonMap {
    return { androidOrdinaryMp4RenderMode: renderModeWire[this.androidOrdinaryMp4RenderMode] }
  }
}

/** Each text's own key; some may come inside an object instead, under the key named here. */
const texts = {
  customerEmail: undefined,
  customerServiceUrl: undefined,
  customerServiceWorkTime: undefined,
  yidunBusinessId: undefined,
  rongCloudAppKey: ['rongCloudConfig', 'appKey'],
  rongCloudNaviServer: ['rongCloudConfig', 'naviServer'],
  rongCloudFileServer: ['rongCloudConfig', 'fileServer'],
  rongCloudMediaServer: ['rongCloudConfig', 'mediaServer'],
  agoraAppId: ['agoraConfig', 'appId'],
  wechatAppId: ['wechatConfig', 'appId'],
  wechatUniversalLink: ['wechatConfig', 'universalLink'],
  qqAppId: ['qqConfig', 'appId'],
  qqUniversalLink: ['qqConfig', 'universalLink'],
  douyinAppId: ['douyinConfig', 'appId'],
  douyinUniversalLink: ['douyinConfig', 'universalLink'],
} as const

type Texts = Readonly<Record<keyof typeof texts, string>>

export interface AppPublicConfigFields extends Partial<Texts> {
  readonly mediaPlaybackConfig?: AppMediaPlaybackConfig
  readonly giftRewardLimitConfig?: GiftRewardLimitConfig
}

export interface AppPublicConfig extends Texts {}

/**
 * What the back end publishes for the app: contacts, the keys of the outside services, limits. An empty text
 * means that the value isn't configured.
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the constructor sets every text of the table
export class AppPublicConfig {
  readonly mediaPlaybackConfig: AppMediaPlaybackConfig
  readonly giftRewardLimitConfig: GiftRewardLimitConfig

  constructor(fields: AppPublicConfigFields = {}) {
    for (const key of textKeys) Object.assign(this, { [key]: fields[key]?.trim() ?? '' })
    this.mediaPlaybackConfig = fields.mediaPlaybackConfig ?? new AppMediaPlaybackConfig()
    this.giftRewardLimitConfig = fields.giftRewardLimitConfig ?? new GiftRewardLimitConfig()
  }

  static fromJson(json: JsonMap): AppPublicConfig {
    const read = (key: keyof Texts) => {
      const [outer, inner] = texts[key] ?? []
      return readText(pick(json, key) ?? (outer && inner ? asMap(json[outer])[inner] : undefined))
    }
    return new AppPublicConfig({
      ...Object.fromEntries(textKeys.map((key) => [key, read(key)])),
      mediaPlaybackConfig: AppMediaPlaybackConfig.fromJson(json.mediaPlaybackConfig),
      giftRewardLimitConfig: GiftRewardLimitConfig.fromJson(json.giftRewardLimitConfig),
    })
  }

  toJson(): JsonMap {
    return {
      ...Object.fromEntries(textKeys.map((key) => [key, this[key]])),
      mediaPlaybackConfig: this.mediaPlaybackConfig.toJson(),
      giftRewardLimitConfig: this.giftRewardLimitConfig.toJson(),
    }
  }

  copyWith(fields: AppPublicConfigFields): AppPublicConfig {
    return new AppPublicConfig({ ...this, ...fields })
  }

  get hasAgoraConfig(): boolean {
    return this.agoraAppId !== ''
  }
  get hasRongCloudConfig(): boolean {
    return this.rongCloudAppKey !== ''
  }
}

const textKeys = Object.keys(texts) as (keyof Texts)[]
