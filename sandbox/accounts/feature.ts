import { ApiError, type Call, RawReply } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { type Account, Accounts } from './accounts'
import { portrait } from './portrait'
import { SmsCodes } from './sms_codes'

const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const codes = sandbox.service(SmsCodes)
  api.findSession = (token) => accounts.findSession(token)

  /** The reply to every way in. */
  const admit = (call: Call, account: Account, loginType: string): object => {
    if (account.banInfo?.banLogin) throw new ApiError(403, '账号已被封禁，如有疑问请联系客服')
    const deviceId = text(call.body.deviceId)
    if (deviceId === '') throw new ApiError(400, '缺少设备标识')
    accounts.update(account.userId, { loginType })
    return accounts.profile(account.userId, accounts.signIn(account, deviceId))
  }

  api.guest('POST', '/api/v1/auth/send-sms', ({ body }) => {
    codes.send(text(body.mobile), text(body.scene))
  })
  api.guest('POST', '/api/v1/auth/login/mobile', (call) => {
    const mobile = text(call.body.mobile)
    codes.check(mobile, 'LOGIN', text(call.body.code))
    return admit(call, accounts.findBy('mobile', mobile) ?? accounts.create({ mobile }), 'MOBILE')
  })

  api.user('GET', '/api/v1/users/get-info', ({ userId, session }) => accounts.profile(userId, session))
  api.user('POST', '/api/v1/users/im-token/refresh', ({ userId, session }) => {
    accounts.refreshImToken(session.token)
    return accounts.profile(userId, session)
  })

  api.guest('GET', '/media/portraits/:name.svg', ({ params }) => {
    const [, sex, seed] = /^([fm])(\d+)$/.exec(params.name ?? '') ?? []
    const headers = { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' }
    return new RawReply(portrait(sex === 'f', Number(seed ?? 0)), headers)
  })
}
