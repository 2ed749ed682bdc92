import { readText } from '../../src/lib_base/util/record_reader'
import { ApiError, type Call } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { type Account, Accounts } from './accounts'
import { openAuthorisations } from './authorisation_page'
import { Operator } from './operator'
import { linkKeys, OutsideLogins, type OutsidePlatform } from './outside_logins'
import { SmsCodes } from './sms_codes'

const platforms = Object.keys(linkKeys) as OutsidePlatform[]
export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const codes = sandbox.service(SmsCodes)
  const logins = sandbox.service(OutsideLogins)
  const operator = sandbox.service(Operator)
  api.findSession = (token) => accounts.findSession(token)

  /** The reply to every kind of sign-in. */
  const admit = (call: Call, account: Account, loginType: string): object => {
    if (account.banInfo?.banLogin) throw new ApiError(403, '账号已被封禁，如有疑问请联系客服')
    const deviceId = readText(call.body.deviceId)
    if (deviceId === '') throw new ApiError(400, '缺少设备标识')
    accounts.update(account.userId, { loginType })
    return accounts.profile(account.userId, accounts.signIn(account, deviceId))
  }

  api.guest('POST', '/api/v1/auth/send-sms', ({ body }) => {
    if (body.scene !== 'LOGIN') throw new ApiError(400, '验证码场景不正确')
    codes.send(readText(body.mobile), 'LOGIN')
  })
  api.guest('POST', '/api/v1/auth/login/mobile', (call) => {
    const mobile = readText(call.body.mobile)
    codes.check(mobile, 'LOGIN', readText(call.body.code))
    return admit(call, accounts.findBy('mobile', mobile) ?? accounts.create({ mobile }), 'MOBILE')
  })

  api.guest('POST', '/api/outside/operator/number', ({ request }) =>
    operator.recognise(request.headers.host ?? ''),
  )
  api.guest('POST', '/api/outside/operator/authorise', ({ body }) => {
    const accessToken = operator.authorise(readText(body.token))
    if (!accessToken) throw new ApiError(400, '取号已失效，请重试')
    return { accessToken }
  })
  api.guest('POST', '/api/v1/auth/login/oneclick', (call) => {
    const mobile = operator.redeem(readText(call.body.yidunToken), readText(call.body.yidunAccessToken))
    if (!mobile) throw new ApiError(400, '本机号码认证已失效，请重试')
    return admit(call, accounts.findBy('mobile', mobile) ?? accounts.create({ mobile }), 'ONECLICK')
  })

  /** Who the user is on another platform, as the grant in the request proves. */
  const personOf = (platform: OutsidePlatform, body: Call['body']) => {
    const person = logins.redeem(platform, readText(platform === 'qq' ? body.accessToken : body.code))
    const isTheirs = platform !== 'qq' || person?.id === readText(body.openId)
    if (!person || !isTheirs) throw new ApiError(400, '授权已失效，请重新登录')
    return person
  }
  for (const platform of platforms) {
    api.guest('POST', `/api/v1/auth/login/${platform}`, (call) => {
      const { id, nickname, avatar } = personOf(platform, call.body)
      const key = linkKeys[platform]
      const account = accounts.findBy(key, id) ?? accounts.create({ nickname, avatar, [key]: id })
      return admit(call, account, platform.toUpperCase())
    })
  }
  api.user('POST', '/api/v1/users/bind-third-party', ({ userId, body }) => {
    const platform = platforms.find((name) => name.toUpperCase() === readText(body.type))
    if (!platform) throw new ApiError(400, '暂不支持绑定该账号')
    const { id } = personOf(platform, body)
    const owner = accounts.findBy(linkKeys[platform], id)
    if (owner && owner.userId !== userId) throw new ApiError(409, '该账号已绑定其他用户')
    accounts.update(userId, { [linkKeys[platform]]: id })
    return id
  })

  openAuthorisations(sandbox, logins)

  api.user('GET', '/api/v1/users/get-info', ({ userId, session }) => accounts.profile(userId, session))
  api.user('POST', '/api/v1/users/im-token/refresh', ({ userId, session }) => {
    accounts.refreshImToken(session.token)
    return accounts.profile(userId, session)
  })

  /** A number that nobody else has. */
  const freeMobile = (userId: string, body: Call['body']): string => {
    const mobile = readText(body.mobile)
    const owner = accounts.findBy('mobile', mobile)
    if (owner && owner.userId !== userId) throw new ApiError(409, '该手机号已绑定其他账号')
    return mobile
  }
  api.user('POST', '/api/v1/auth/send-bind-code', ({ userId, body }) => {
    codes.send(freeMobile(userId, body), 'BIND', userId)
  })
  for (const path of ['bind-mobile', 'change-mobile']) {
    api.user('POST', `/api/v1/users/${path}`, ({ userId, body }) => {
      const mobile = freeMobile(userId, body)
      if (path === 'change-mobile' && accounts.find(userId)?.mobile === mobile)
        throw new ApiError(400, '新手机号不能与当前手机号相同')
      codes.check(mobile, 'BIND', readText(body.code), userId)
      accounts.update(userId, { mobile })
      return mobile
    })
  }
}
