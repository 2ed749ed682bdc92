/*
 * Signs the user in with QQ, or with TIM where QQ is absent, through the steps that PlatformLogin
 * leaves open. The preparation grants the permission, registers the app id and looks for an
 * installed app; a result returned there ends the attempt before any authorisation is requested.
 * Login events then carry the answer, matched by state, and success needs both an access token and
 * an open id.
 */
import { logger } from '../../lib_base/log/x_log'
import { DisplayFormatters } from '../../lib_base/util/display_formatters'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import type { Clock } from '../../platform/clock/clock'
import { KitMissingError } from '../../platform/kit/kit'
import type { QqResponse, QqSdk } from '../../platform/third_party_login/login_sdks'
import { PlatformLogin } from './platform_login'

export class PluginQqLoginGateway extends PlatformLogin {
  constructor(
    private readonly sdk: QqSdk,
    clock?: Clock,
  ) {
    super('qq', ' QQ 登录', clock)
    this.listen(sdk.events, (response) => {
      // Events of other types are dropped even if their state matches.
      if (response.type === 'login') this.answer(response.state, () => readResponse(response))
    })
  }

  protected explain(error: unknown, traceId: string): ThirdPartyLoginResult {
    if (error instanceof KitMissingError) return this.#notInstalled(traceId)
    logger.error(`QQ 登录异常: traceId=${traceId}`, { error })
    // Other errors are rethrown, so unlike Douyin this platform has no failure text of its own for
    // them.
    throw error
  }

  protected async prepare(appId: string, traceId: string): Promise<ThirdPartyLoginResult | undefined> {
    await this.sdk.setIsPermissionGranted(true)
    await this.sdk.registerApp(appId)
    const isQqInstalled = await this.sdk.isQqInstalled()
    // TIM is asked about only when QQ is absent. With QQ present this is false without a check,
    // which the log marks as skipped.
    const isTimInstalled = !isQqInstalled && (await this.sdk.isTimInstalled())
    logger.info(
      `QQ/TIM 安装检测完成: traceId=${traceId} isQQInstalled=${isQqInstalled} isTIMInstalled=${isTimInstalled}${isQqInstalled ? ' skipped' : ''}`,
    )
    return isQqInstalled || isTimInstalled ? undefined : this.#notInstalled(traceId)
  }

  #notInstalled(traceId: string): ThirdPartyLoginResult {
    logger.warning(`QQ 登录不可用: traceId=${traceId} 当前设备未安装 QQ 或 TIM`)
    return new ThirdPartyLoginResult('unavailable', '当前设备未安装 QQ 或 TIM')
  }

  protected async start(state: string): Promise<undefined> {
    await this.sdk.login({ scope: 'get_simple_userinfo', state })
  }
}

function readResponse({ ret, accessToken = '', openid = '', msg = '' }: QqResponse): ThirdPartyLoginResult {
  // Both credentials go through the log formatter first; the raw values are used only for the
  // result.
  const [token, id] = [accessToken, openid].map((secret) => DisplayFormatters.tokenForLog(secret))
  logger.info(`QQ 登录回调: ret=${ret} accessToken=${token} openid=${id} msg=${msg}`)
  // A ret of 0 isn't enough: with token 'a' and an empty openid the code falls through to the
  // failure below.
  if (ret === 0 && accessToken.trim() !== '' && openid.trim() !== '') {
    const credentials = { accessToken: accessToken.trim(), openId: openid.trim() }
    return new ThirdPartyLoginResult('success', '', credentials)
  }
  if (ret === -2) return new ThirdPartyLoginResult('cancelled', '已取消 QQ 登录')
  return new ThirdPartyLoginResult('failed', msg.trim() || 'QQ 登录失败，请重试')
}
