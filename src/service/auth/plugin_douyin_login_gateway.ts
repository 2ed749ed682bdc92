/*
 * Signs the user in with Douyin by filling in the steps that PlatformLogin leaves open: register
 * the app id, request the authorisation, and turn the kit's answer or an error into a
 * ThirdPartyLoginResult. Kit events are passed to answer with their state, which ties them to a
 * request.
 */
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import type { Clock } from '../../platform/clock/clock'
import { KitMissingError } from '../../platform/kit/kit'
import type { DouyinResponse, DouyinSdk } from '../../platform/third_party_login/login_sdks'
import { PlatformLogin } from './platform_login'

export class PluginDouyinLoginGateway extends PlatformLogin {
  constructor(
    private readonly sdk: DouyinSdk,
    clock?: Clock,
  ) {
    super('douyin', '抖音登录', clock)
    this.listen(sdk.events, (response) => this.answer(response.state, () => readResponse(response)))
  }

  protected explain(error: unknown, traceId: string): ThirdPartyLoginResult {
    // A missing kit is read as an answer without a code, so the user gets the plain failure text.
    if (error instanceof KitMissingError) return readResponse({})
    logger.error(`抖音登录异常: traceId=${traceId}`, { error })
    const reason = resolveErrorMessage(error, '')
    // An empty reason adds nothing, not even the colon; otherwise the text ends in '：' and the
    // reason.
    return new ThirdPartyLoginResult('failed', `抖音登录失败，请重试${reason && `：${reason}`}`)
  }

  protected async prepare(appId: string): Promise<undefined> {
    await this.sdk.registerApp(appId)
  }

  protected async start(state: string): Promise<undefined> {
    await this.sdk.authorize({ scope: 'trial.whitelist,user_info', state })
  }
}

/** There is no cancelled answer: the kit doesn't tell it from a failure. */
function readResponse({ code, authCode = '' }: DouyinResponse): ThirdPartyLoginResult {
  // The auth code alone decides, while code is just logged: ' c ' succeeds as 'c', and ' ' fails.
  const hasCode = authCode.trim() !== ''
  logger.info(`抖音登录回调: authCode=${hasCode} code=${code ?? '-'}`)
  if (hasCode) return new ThirdPartyLoginResult('success', '', { code: authCode.trim() })
  return new ThirdPartyLoginResult('failed', '抖音登录失败，请重试')
}
