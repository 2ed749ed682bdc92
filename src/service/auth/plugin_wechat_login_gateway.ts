/*
 * Signs the user in with WeChat through the steps that PlatformLogin leaves open. Registration,
 * the installation check and the launch can each end the attempt early with a result, while
 * undefined lets it go on. After a successful launch the outcome comes as an 'auth' event, matched
 * to the request by its state.
 */
import { logger } from '../../lib_base/log/x_log'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import type { Clock } from '../../platform/clock/clock'
import { KitError, KitMissingError } from '../../platform/kit/kit'
import type { WechatResponse, WechatSdk } from '../../platform/third_party_login/login_sdks'
import { PlatformLogin } from './platform_login'

export class PluginWechatLoginGateway extends PlatformLogin {
  constructor(
    private readonly sdk: WechatSdk,
    clock?: Clock,
  ) {
    super('wechat', '微信登录', clock)
    this.listen(sdk.events, (response) => {
      // Other event types, such as 'pay', are dropped even when they carry the right state.
      if (response.type === 'auth') this.answer(response.state, () => readResponse(response))
    })
  }

  protected explain(error: unknown, traceId: string): ThirdPartyLoginResult {
    // Tested before the KitError check, so a missing kit gives the same result as a missing app.
    if (error instanceof KitMissingError) return this.#notInstalled(traceId)
    // Only kit errors become a result; anything else is rethrown to the caller.
    if (!(error instanceof KitError)) throw error
    logger.error(`微信登录平台异常: traceId=${traceId}`, { error })
    // Code and message are searched together, so the marker is found in either: code '1' and
    // message 'Unassigned WxApi' give the initialisation text.
    const isUnassigned = `${error.code} ${error.message}`.includes('Unassigned WxApi')
    return new ThirdPartyLoginResult(
      'failed',
      isUnassigned ? '微信登录能力初始化失败，请稍后重试' : '微信登录失败，请稍后重试',
    )
  }

  protected async prepare(appId: string, traceId: string): Promise<ThirdPartyLoginResult | undefined> {
    // A refused registration ends the attempt here, before the installation check.
    if (!(await this.sdk.registerApp(appId))) {
      logger.warning(`微信登录 SDK 注册失败: traceId=${traceId} appId=${appId}`)
      return new ThirdPartyLoginResult('failed', '微信 SDK 注册失败')
    }
    logger.info(`微信登录 SDK 注册完成: traceId=${traceId}`)
    const isInstalled = await this.sdk.isInstalled()
    logger.info(`微信安装检测完成: traceId=${traceId} isInstalled=${isInstalled}`)
    return isInstalled ? undefined : this.#notInstalled(traceId)
  }

  #notInstalled(traceId: string): ThirdPartyLoginResult {
    logger.warning(`微信登录不可用: traceId=${traceId} 当前设备未安装微信`)
    return new ThirdPartyLoginResult('unavailable', '当前设备未安装微信')
  }

  protected async start(
    state: string,
    appId: string,
    traceId: string,
  ): Promise<ThirdPartyLoginResult | undefined> {
    const started = await this.sdk.sendAuth({ scope: 'snsapi_userinfo', state })
    logger.info(`微信登录拉起请求返回: traceId=${traceId} started=${started}`)
    // Undefined means that the launch worked and the answer is still to come as an event.
    if (started) return undefined
    logger.warning(
      `微信登录拉起失败: traceId=${traceId} appId=${appId} universalLink= 已注册且已检测安装微信，WXApi sendReq 返回 false`,
    )
    // After a refused launch the attempt ends at once instead of waiting for an event.
    return new ThirdPartyLoginResult('failed', '拉起微信登录失败')
  }
}

function readResponse({ errCode, errStr = '', code = '' }: WechatResponse): ThirdPartyLoginResult {
  logger.info(`微信登录回调: errCode=${errCode} errStr=${errStr} hasCode=${code.trim() !== ''}`)
  // An errCode of 0 with a blank code is no success. With no errStr either, it ends in the default
  // failure text.
  if (errCode === 0 && code.trim() !== '') {
    return new ThirdPartyLoginResult('success', '', { code: code.trim() })
  }
  if (errCode === -4) return new ThirdPartyLoginResult('cancelled', '已取消微信登录')
  return new ThirdPartyLoginResult('failed', errStr.trim() || '微信登录失败，请重试')
}
