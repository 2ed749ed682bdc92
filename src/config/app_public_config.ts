/*
 * Turns the back end's loosely shaped JSON into typed, read-only configuration and back again.
 * Reading accepts a text either flat or inside its service's object, guided by the `texts` table,
 * and passes the two nested parts to their own parsers. Writing always gives the flat form, which
 * reading looks at first, so a written configuration can be read again.
 */
import { record } from '../lib_base/util/record'
import { asMap, isMap, type JsonMap, pick, readText } from '../lib_base/util/record_reader'
import { GiftRewardLimitConfig } from './gift_reward_limit_config'

/**
 * The spelling that `toJson` writes. Reading takes it back: 'PLATFORM_VIEW' loses its underscore,
 * becomes 'platformview' and resolves to 'platformView'.
 */
const renderModeWire = { textureView: 'TEXTURE_VIEW', platformView: 'PLATFORM_VIEW' } as const

/** How ordinary videos are drawn on Android. */
export type AppOrdinaryMp4RenderMode = keyof typeof renderModeWire

export class AppMediaPlaybackConfig {
  constructor(readonly androidOrdinaryMp4RenderMode: AppOrdinaryMp4RenderMode) {}

  static fromJson(json: unknown): AppMediaPlaybackConfig {
    // The mode may come bare or inside an object; both end in the same resolver.
    const mode = isMap(json) ? json.androidOrdinaryMp4RenderMode : json
    return new AppMediaPlaybackConfig(AppMediaPlaybackConfig.resolveAndroidOrdinaryMp4RenderMode(mode))
  }

  /**
   * Case, spaces, underscores and hyphens don't matter. Whatever isn't one of the two platform
   * spellings, a missing value included, gives 'textureView'.
   */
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

/** Each text stands under its own name, or in the object and under the key named here. */
const texts = {
  customerEmail: [],
  customerServiceUrl: [],
  customerServiceWorkTime: [],
  yidunBusinessId: [],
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

interface AppPublicConfigFields extends Texts {
  readonly mediaPlaybackConfig: AppMediaPlaybackConfig
  readonly giftRewardLimitConfig: GiftRewardLimitConfig
}

/**
 * What the back end publishes for the app: contacts, the keys of the outside services, limits. An empty text
 * means that the value isn't configured.
 */
export class AppPublicConfig extends record<AppPublicConfigFields>() {
  static fromJson(json: JsonMap): AppPublicConfig {
    // Only a null or absent flat value lets the nested one through. A flat empty text stays, so
    // the back end can blank a value that the object still carries.
    const read = ([name, [outer = '', inner = '']]: [string, readonly string[]]) =>
      [name, readText(pick(json, name) ?? asMap(json[outer])[inner])] as const
    return new AppPublicConfig({
      ...(Object.fromEntries(Object.entries(texts).map(read)) as Texts),
      mediaPlaybackConfig: AppMediaPlaybackConfig.fromJson(json.mediaPlaybackConfig),
      giftRewardLimitConfig: GiftRewardLimitConfig.fromJson(json.giftRewardLimitConfig),
    })
  }

  /**
   * The spread copies the texts under their own names. The two nested parts are replaced by their
   * own JSON, which for the render mode means the wire spelling.
   */
  toJson(): object {
    return {
      ...this,
      mediaPlaybackConfig: this.mediaPlaybackConfig.toJson(),
      giftRewardLimitConfig: this.giftRewardLimitConfig.toJson(),
    }
  }

  get hasAgoraConfig(): boolean {
    return this.agoraAppId !== ''
  }
  /**
   * Only the key decides; the server addresses may be empty all the same.
   */
  get hasRongCloudConfig(): boolean {
    return this.rongCloudAppKey !== ''
  }
}
