/*
 * Turns the credentials of a platform or one-click login into one sign-in request, and its answer
 * into a user or an error. The two exported functions choose the path and the body's fields; both
 * end in `submit`, which sends, logs and judges the answer. The general failure texts live here
 * too, shared with the page's logic.
 */
import { ApiPaths } from '../../config/api_paths'
import { logger } from '../../lib_base/log/x_log'
import { ApiFailure } from '../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import type { LoginReq } from '../../model/auth/login_reqs'
import type { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import type { YidunAuthResult } from '../../model/auth/yidun_auth_result'
import type { LoginType } from '../../model/user/user_enums'
import type { UserResp } from '../../model/user/user_resp'
import type { LoginApiService } from '../../service/auth/login_api_service'

export const loginFailed = '登录失败，请稍后重试'
export const oneClickFailed = '本机号码一键登录失败，请稍后重试'

/**
 * Spread into `api.signIn`, so the order of path and body matters.
 */
type Request = readonly [path: string, request: LoginReq]

/** Signs in with what another platform gave. A refusal is an `ApiFailure` with a text for the user. */
export function authPageLoginWithThirdParty(
  api: LoginApiService,
  type: LoginType,
  result: ThirdPartyLoginResult,
  about: string,
): Promise<UserResp> {
  const { code, accessToken, openId, identityToken, userIdentifier } = result
  // The four WeChat types share this path and body.
  const wechat: Request = [ApiPaths.auth.loginWechat, { code }]
  // Partial on purpose: a type without a row gives undefined, which `submit` refuses. Apple's body
  // has snake_case keys, unlike the others.
  const requests: Partial<Record<LoginType, Request>> = {
    wechat,
    wechatMp: wechat,
    wechatMpMobile: wechat,
    wechatWeb: wechat,
    qq: [ApiPaths.auth.loginQq, { accessToken, openId }],
    douyin: [ApiPaths.auth.loginDouyin, { code }],
    apple: [ApiPaths.auth.loginApple, { identity_token: identityToken, user_identifier: userIdentifier }],
  }
  return submit(api, requests[type], '认证页第三方登录', about, loginFailed)
}

/** Signs in with the tokens of the phone's own number. A refusal is an `ApiFailure` with a text for the user. */
export function authPageLoginWithOneClick(
  api: LoginApiService,
  { yidunToken, accessToken }: YidunAuthResult,
  about: string,
): Promise<UserResp> {
  // The access token changes its name on the way into the body.
  const request: Request = [ApiPaths.auth.loginOneClick, { yidunToken, yidunAccessToken: accessToken }]
  return submit(api, request, '认证页一键登录', about, oneClickFailed)
}

async function submit(
  api: LoginApiService,
  request: Request | undefined,
  name: string,
  about: string,
  fallback: string,
): Promise<UserResp> {
  // Thrown before anything is sent; the -1 is set here and is no code of the back end.
  if (!request) throw new ApiFailure(-1, '不支持的第三方登录类型')
  logger.info(`${name}提交服务端: ${about}, path=${request[0]}`)
  const { data: user, code, msg } = await api.signIn(...request)
  // A user in the answer is what counts as success; the code is only logged and passed on.
  if (user) {
    logger.info(`${name}服务端返回成功: ${about}, userId=${user.userId}`)
    return user
  }
  logger.warning(`${name}服务端返回失败: ${about}, code=${code}, msg=${msg ?? ''}`)
  // The back end's own text comes first. Code 5 without a text gives the fallback, such as
  // '登录失败，请稍后重试' for a third-party login.
  throw new ApiFailure(code, resolveErrorMessage(msg, fallback))
}
