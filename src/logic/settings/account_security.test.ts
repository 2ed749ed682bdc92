import { beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { SessionUnauthorizedRecoveryCoordinator } from '../../manager/user/session_unauthorized_recovery_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import { UserStore } from '../../manager/user/user_store'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import { LogoffCheckResp } from '../../model/settings/logoff_check_resp'
import { UserResp } from '../../model/user/user_resp'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { AccountSecurityGateway } from '../../service/settings/account_security_gateway'
import { AccountLogoffLogic } from './account_logoff_logic'
import { AccountMobileLogic } from './account_mobile_logic'
import { AccountSecurityPageLogic } from './account_security_page_logic'

vi.mock('../../model/auth/base_req', async (original) => ({
  ...(await original<object>()),
  BaseReq: { buildLoginReq: async () => ({ toJson: () => ({ deviceId: 'd' }) }) },
}))

const root = 'POST /api/v1'
const ann = { userId: 'ann', token: 't', mobile: '138-0013-8000', diamonds: 5 }

function start() {
  const clock = new FakeClock()
  const http = new FakeHttp().on('GET /api/v1/users/get-info', () => ann)
  const api = new ApiClient(http, clock)
  const store = new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() })
  const users = new UserManager({ store, api, clock })
  users.user = UserResp.fromJson(ann)
  const gateway = new AccountSecurityGateway(api)
  const loginByType = vi.fn(async () => new ThirdPartyLoginResult('success', '', { code: ' c ' }))
  const logic = new AccountSecurityPageLogic({ users, gateway, authorisation: { loginByType } })
  return { logic, http, users, gateway, loginByType, clock }
}

beforeEach(() => {
  void appNavigator.replaceAll('/settings/account-security')
})

test('opening the page signs nobody out, though the answer has no tokens, and undoes neither a binding nor a logout', async () => {
  const { logic, http, users } = start()
  const answer = http.late('GET /api/v1/users/get-info', () => ({ userId: 'ann', mobile: '13900000000' }))
  logic.open()
  answer()
  await vi.waitFor(() => expect(logic.mobileStatusLabel).toBe('139****0000'))
  expect(users.token).toBe('t')

  const stale = http.late('GET /api/v1/users/get-info', () => ann)
  const seen = users.refreshCurrentUserFromServer()
  await users.session.change({ qqOpenId: 'open' })
  http.on('GET /api/v1/users/get-info', () => ({ ...ann, qqOpenId: 'open' }))
  stale()
  await seen
  expect(logic.thirdPartyStatusLabel('qq')).toBe('已绑定')

  const late = http.late('GET /api/v1/users/get-info', () => ann)
  const refreshed = users.refreshCurrentUserFromServer()
  await users.clearLogin()
  late()
  await refreshed
  expect([users.isLogin, logic.mobileStatusLabel]).toEqual([false, '未绑定'])
})

test('a platform is bound once, one at a time, and changes nothing else of the user', async () => {
  const { logic, http, users, loginByType } = start()
  const answer = http.late(`${root}/users/bind-third-party`, ({ body }) => {
    expect(body).toEqual({ deviceId: 'd', type: 'WECHAT', code: 'c' })
    return 'union'
  })
  const bound = logic.bindThirdParty('wechat')
  await logic.bindThirdParty('qq')
  expect(['wechat', 'qq'].map((type) => logic.thirdPartyStatusLabel(type as 'qq'))).toEqual([
    '绑定中',
    '未绑定',
  ])
  await users.session.change({ diamonds: 900 })
  answer()
  await bound
  await logic.bindThirdParty('wechat')
  expect(users.user).toMatchObject({ wechatUnionId: 'union', diamonds: 900 })
  expect(loginByType).toHaveBeenCalledOnce()
  expect(toasts).toEqual(['微信绑定成功', '当前账号已绑定微信'])
})

test('a binding that fails says why, and one of a user who has left says nothing', async () => {
  const { logic, http, users, loginByType } = start()
  loginByType.mockResolvedValueOnce(new ThirdPartyLoginResult('cancelled'))
  await logic.bindThirdParty('qq')
  loginByType.mockResolvedValueOnce(new ThirdPartyLoginResult('failed'))
  await logic.bindThirdParty('qq')
  for (const answer of ['', new ApiResult(409, null, '该账号已绑定其他用户')]) {
    http.on(`${root}/users/bind-third-party`, () => answer)
    await logic.bindThirdParty('qq')
  }
  expect(toasts).toEqual(['QQ授权未完成', '绑定账号失败，请稍后重试', '该账号已绑定其他用户'])
  const answer = http.late(`${root}/users/bind-third-party`, () => 'open')
  const bound = logic.bindThirdParty('qq')
  await settle()
  await users.saveUser(UserResp.fromJson({ userId: 'bo', token: 'b' }))
  answer()
  await bound
  expect([users.user.qqOpenId, logic.thirdPartyStatusLabel('qq')]).toEqual(['', '未绑定'])
  expect(toasts).toHaveLength(3)
})

test('a number is changed by its code; the account has it also when the sheet was closed meanwhile', async () => {
  const { http, users, gateway, clock } = start()
  const sheet = new AccountMobileLogic({ mode: 'change', users, gateway, clock })
  expect([sheet.showsCurrentMobile, sheet.maskedCurrentMobile]).toEqual([true, '138****8000'])
  http.on(`${root}/auth/send-bind-code`, ({ body }) => {
    expect(body).toEqual({ mobile: '13800138000' })
  })
  await sheet.sendCode()
  expect([sheet.sendCodeLabel, sheet.canSendCode]).toEqual(['60s后重新获取', false])
  await clock.pass(60_000)
  expect([sheet.sendCodeLabel, sheet.canSendCode]).toEqual(['获取验证码', true])

  sheet.isEditing = true
  sheet.mobileController.text = '1390000000'
  sheet.codeController.text = '12345'
  expect([sheet.canSendCode, sheet.canSubmit]).toEqual([false, false])
  sheet.mobileController.text = '13900000000'
  expect(await sheet.submit()).toBe(false)
  sheet.codeController.text = '1234'
  const answer = http.late(`${root}/users/change-mobile`, ({ body }) => body.mobile)
  const done = sheet.submit()
  expect([sheet.canSubmit, sheet.canSendCode]).toEqual([false, false])
  sheet.close()
  answer()
  expect([await done, users.user.mobile]).toEqual([true, '13900000000'])
  expect(toasts).toEqual(['验证码已发送', '验证码格式不正确', '手机号更换成功'])
})

test('what arrived is done although the answer was lost; a wrong code for the number that is bound stays wrong', async () => {
  const { logic, http, users, gateway, clock } = start()
  const submit = (mobile: string) => {
    const sheet = new AccountMobileLogic({ mode: 'change', users, gateway, clock })
    sheet.isEditing = true
    sheet.mobileController.text = mobile
    sheet.codeController.text = '1234'
    return sheet.submit()
  }
  http.on(`${root}/users/change-mobile`, () => new ApiResult(400, null, '验证码错误'))
  expect([await submit('13800138000'), await submit('13900000000')]).toEqual([false, false])
  http.on(`${root}/users/change-mobile`, () => new ApiResult(502, null, ''))
  http.on(`${root}/users/bind-third-party`, () => new ApiResult(502, null, ''))
  http.on('GET /api/v1/users/get-info', () => ({ ...ann, mobile: '13900000000', wechatUnionId: 'union' }))
  expect([await submit('13900000000'), users.user.mobile]).toEqual([true, '13900000000'])
  users.user = users.user.copyWith({ wechatUnionId: '' })
  await logic.bindThirdParty('wechat')
  expect(toasts).toEqual(['验证码错误', '验证码错误', '手机号更换成功', '微信绑定成功'])
})

test.each([
  [{ accessible: ' TRUE ', tips: [' 余额 ', '', 7, null] }, true, ['余额', '7']],
  [{ accessible: 1, tips: '余额' }, true, []],
  [{ accessible: 2 }, false, []],
  [{ accessible: 'yes' }, false, []],
])('the check %j', (json, accessible, tips) => {
  expect(LogoffCheckResp.fromJson(json)).toEqual({ accessible, tips })
})

test('who applied for the end of the account is told so and signed out; a refusal leaves them where they are', async () => {
  const { http, users, gateway } = start()
  const check = LogoffCheckResp.fromJson({ accessible: true })
  const logic = new AccountLogoffLogic(check, users, gateway)
  http.on(`${root}/user/logoff/apply`, () => new ApiResult(409, null, '您有进行中的订单'))
  await logic.apply()
  expect([users.isLogin, logic.canContinue]).toEqual([true, true])
  http.on(`${root}/user/logoff/apply`, () => new ApiResult(502, null, ''))
  await logic.apply()
  const asked = vi.fn(() => true)
  http.on(`${root}/user/logoff/apply`, asked)
  await Promise.all([logic.apply(), logic.apply()])
  expect(asked).toHaveBeenCalledOnce()
  expect([users.isLogin, appNavigator.topPage?.name]).toEqual([false, '/auth'])
  expect(toasts).toEqual(['您有进行中的订单', expect.stringContaining('没有收到提交结果'), '注销申请已提交'])
})

test('a session that ends while its user closes the account is told as expired only if that fails', async () => {
  const { http, users, gateway } = start()
  await registry.put(UserManager, users).restored
  const logic = new AccountLogoffLogic(LogoffCheckResp.fromJson({ accessible: true }), users, gateway)
  const routesAfter = async (answer: unknown) => {
    http.on(`${root}/user/logoff/apply`, async () => {
      await settle()
      void SessionUnauthorizedRecoveryCoordinator.instance.handleKickedOffline()
      return answer
    })
    users.user = UserResp.fromJson(ann)
    await logic.apply()
    await settle()
    return appNavigator.routes.map(({ kind, name }) => name || kind)
  }
  expect([await routesAfter(true), toasts]).toEqual([['/auth'], ['注销申请已提交']])
  expect(await routesAfter(new ApiResult(409, null, '您有进行中的订单'))).toEqual(['/auth', 'dialog'])
  appNavigator.routes.at(-1)?.close()
  registry.delete(UserManager)
})
