/*
 * Routes a login type to the gateway of its platform and supplies the app id from the cached
 * public configuration. WeChat and Douyin are unavailable without an id, while QQ falls back to a
 * built-in one. One gateway per platform lives as long as this object, so overlapping sign-ins of
 * a platform meet in the same place, and dispose releases the three together.
 */
import { AppConfigManager } from '../../config/app_config_manager'
import { logger } from '../../lib_base/log/x_log'
import { outsideKit } from '../../lib_base/routers/outside_kit'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import type { LoginType } from '../../model/user/user_enums'
import type { DouyinSdk, QqSdk, WechatSdk } from '../../platform/third_party_login/login_sdks'
import { PluginDouyinLoginGateway } from './plugin_douyin_login_gateway'
import { PluginQqLoginGateway } from './plugin_qq_login_gateway'
import { PluginWechatLoginGateway } from './plugin_wechat_login_gateway'

/** Has the user authorise with another platform. Expected outcomes are results, with a text for the user. */
export abstract class ThirdPartyLoginGateway {
  /**
   * Known dead ends resolve to a result, yet the promise can still reject: the QQ and WeChat
   * gateways rethrow errors they have no result for.
   */
  abstract loginByType(type: LoginType): Promise<ThirdPartyLoginResult>
  abstract dispose(): void
}

/** The app's own public id at QQ, for a start without a public configuration. */
export const fallbackQqAppId = '1102030405'

interface Sdks {
  readonly wechat: WechatSdk
  readonly qq: QqSdk
  readonly douyin: DouyinSdk
}

/**
 * A function rather than a constant, so the kits are looked up only when a gateway is built
 * without its own.
 */
const sdksOfThisDevice = (): Sdks => ({
  wechat: outsideKit('wechat'),
  qq: outsideKit('qq'),
  douyin: outsideKit('douyin'),
})

export class DefaultThirdPartyLoginGateway extends ThirdPartyLoginGateway {
  /**
   * The holder is kept, not the configuration itself, so each sign-in sees what is cached at that
   * moment, even if it was loaded after construction.
   */
  readonly #config: Pick<AppConfigManager, 'cachedConfig'>
  readonly #wechat: PluginWechatLoginGateway
  readonly #qq: PluginQqLoginGateway
  readonly #douyin: PluginDouyinLoginGateway

  constructor(
    config: Pick<AppConfigManager, 'cachedConfig'> = AppConfigManager.instance,
    sdks = sdksOfThisDevice(),
  ) {
    super()
    this.#config = config
    this.#wechat = new PluginWechatLoginGateway(sdks.wechat)
    this.#qq = new PluginQqLoginGateway(sdks.qq)
    this.#douyin = new PluginDouyinLoginGateway(sdks.douyin)
  }

  async loginByType(type: LoginType): Promise<ThirdPartyLoginResult> {
    switch (type) {
      // The four WeChat types share one gateway and app id, so a 'wechatWeb' call can join a
      // running 'wechat' sign-in.
      case 'wechat':
      case 'wechatMp':
      case 'wechatMpMobile':
      case 'wechatWeb':
        return this.#loginByWechat()
      case 'qq':
        return this.#loginByQq()
      case 'douyin':
        return this.#loginByDouyin()
      case 'apple':
        return new ThirdPartyLoginResult('unavailable', 'Apple 登录仅支持 iOS 平台')
    }
    // Reached by types without a case above, such as 'oneclick'.
    logger.warning(`第三方登录类型未支持: loginType=${type}`)
    return new ThirdPartyLoginResult('unavailable', '当前登录类型不支持第三方授权')
  }

  dispose(): void {
    for (const gateway of [this.#wechat, this.#qq, this.#douyin]) gateway.dispose()
  }

  async #loginByWechat(): Promise<ThirdPartyLoginResult> {
    // A missing configuration and a missing id both become an empty string, and neither reaches
    // the kit.
    const appId = this.#config.cachedConfig?.wechatAppId ?? ''
    return appId === '' ? this.#notConfigured('wechat', '微信') : this.#wechat.login(appId)
  }

  async #loginByDouyin(): Promise<ThirdPartyLoginResult> {
    const appId = this.#config.cachedConfig?.douyinAppId ?? ''
    return appId === '' ? this.#notConfigured('douyin', '抖音') : this.#douyin.login(appId)
  }

  async #loginByQq(): Promise<ThirdPartyLoginResult> {
    const config = this.#config.cachedConfig
    // The truthiness test also sends an empty id to the fallback.
    if (config?.qqAppId) return this.#qq.login(config.qqAppId)
    logger.warning(
      `QQ 登录使用内置公开配置: hasConfig=${config !== undefined} appId=${fallbackQqAppId} hasUniversalLink=true`,
    )
    return this.#qq.login(fallbackQqAppId)
  }

  #notConfigured(type: string, name: string): ThirdPartyLoginResult {
    // Tells in the log which of the two causes applied: no configuration at all, or one without
    // this platform's id.
    const hasConfig = this.#config.cachedConfig !== undefined
    logger.warning(`第三方登录不可用: type=${type} hasConfig=${hasConfig} hasAppId=false`)
    return new ThirdPartyLoginResult('unavailable', `${name}登录前置配置未加载，请稍后重试`)
  }
}
