/*
 * Drives the login page's logic through its public handlers, with HTTP, clock, gateways, network
 * and the consent question replaced by fakes. `start` wires them together, opens the page and
 * returns what a test needs to set answers and to look at calls. The checks then read toasts,
 * routes, busy flags and the signed-in user. Covered are consent, the outcomes of third-party and
 * one-click login, leaving the page halfway, and a one-click token that gets lost and comes back.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AppPublicConfig } from '../../config/app_public_config'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { UserManager } from '../../manager/user/user_manager'
import { UserStore } from '../../manager/user/user_store'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import { yidunAuthResult } from '../../model/auth/yidun_auth_result'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { AuthPageLogic } from './auth_page_logic'

// With this in place a request body holds just `deviceId` and the fields of the login itself, so
// the first test can compare it whole.
vi.mock('../../model/auth/base_req', () => ({
  BaseReq: { buildLoginReq: async () => ({ toJson: () => ({ deviceId: 'd' }) }) },
}))

function start({ businessId = 'b', consents = true } = {}) {
  const http = new FakeHttp()
  const clock = new FakeClock()
  // Succeeds by default, with both a code and an access token, so the same answer serves WeChat
  // and QQ.
  const thirdParty = {
    loginByType: vi.fn(
      async () => new ThirdPartyLoginResult('success', '', { code: 'c', accessToken: 't', openId: 'o' }),
    ),
    dispose: vi.fn(),
  }
  // By default a token is there and the operator's page ends as cancelled, which shows no toast.
  // Tests override single answers.
  const oneClick = {
    initIfNeeded: vi.fn(async () => {}),
    checkVerifyEnable: async () => true,
    preFetchToken: vi.fn(async () => 'token'),
    requestAccessToken: vi.fn(async () => yidunAuthResult('cancelled', '')),
    closeAuthView: vi.fn(),
    dispose: async () => {},
  }
  // Does nothing until the page subscribes; then `onChange` puts the page's listener here, and a
  // test calls it to play the return of the network.
  const network = { comeBack: () => {} }
  const confirmAgreement = vi.fn(async () => consents)
  const userManager = new UserManager({
    store: new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() }),
  })
  const logic = new AuthPageLogic({
    api: new ApiClient(http, clock),
    clock,
    config: { cachedConfig: AppPublicConfig.fromJson({ yidunBusinessId: businessId }) },
    confirmAgreement,
    userManager,
    thirdParty,
    oneClick,
    network: {
      isOnline: true,
      onChange(listener) {
        network.comeBack = listener
        return () => {}
      },
    },
  })
  // The first token fetch isn't awaited here, so a test that needs the one-click button settles
  // first.
  logic.open()
  return { logic, http, thirdParty, oneClick, network, confirmAgreement, userManager }
}

beforeEach(() => {
  // Leaves the login page alone on the stack, which is what `names()` is compared with when an
  // attempt goes nowhere.
  void appNavigator.replaceAll('/auth')
})

const names = () => appNavigator.routes.map((route) => route.name)
const complete = { userId: 'a', token: 't', gender: 1, birthDate: '2000-01-01', avatar: 'x', nickname: 'n' }

test('the first way in asks for consent, and goes on with it; the next doesn’t ask again', async () => {
  const { logic, http, confirmAgreement, userManager } = start()
  http.on('POST /api/v1/auth/login/qq', () => complete)
  await logic.handleQqTap()
  // The gateway also gave the code 'c', but QQ signs in with the access token and the open id, so
  // the code must not be in the body.
  expect(JSON.parse(String(http.requests[0]?.body))).toEqual({ deviceId: 'd', accessToken: 't', openId: 'o' })
  expect([logic.agreementAccepted, userManager.userId, names()]).toEqual([true, 'a', ['/auth/profile-setup']])
  expect(toasts).toContain('登录成功，请继续完善资料')
  // No answer is set up for this login. Only the number of consent questions matters from here on.
  await logic.handleWechatTap()
  expect(confirmAgreement).toHaveBeenCalledOnce()
})

test('without consent nothing happens', async () => {
  const { logic, thirdParty } = start({ consents: false })
  await logic.handleWechatTap()
  await logic.openMobileLoginPage()
  expect([thirdParty.loginByType.mock.calls, names(), logic.agreementAccepted]).toEqual([
    [],
    ['/auth'],
    false,
  ])
})

// The second column is the toast, with none for a login the user cancelled. The last row has no
// message of its own, so the logic's own text steps in.
test.each([
  [new ThirdPartyLoginResult('cancelled', '已取消微信登录'), undefined],
  [new ThirdPartyLoginResult('unavailable', '当前设备未安装微信'), '当前设备未安装微信'],
  [new ThirdPartyLoginResult('failed'), '第三方登录未完成'],
])('%j leaves the page as it was', async (result, message) => {
  const { logic, thirdParty } = start()
  thirdParty.loginByType.mockResolvedValue(result)
  await logic.handleWechatTap()
  expect(toasts).toEqual(message ? [message] : [])
  expect([logic.isBusy, names()]).toEqual([false, ['/auth']])
})

test('the back end’s refusal is shown in its own words, or in ours when it has none', async () => {
  const { logic, http, thirdParty, userManager } = start()
  http.on('POST /api/v1/auth/login/wechat', () => new ApiResult(403, undefined, '账号已被封禁'))
  await logic.handleWechatTap()
  http.on('POST /api/v1/auth/login/wechat', () => new ApiResult(5))
  await logic.handleWechatTap()
  // A browser's own error text says nothing to people.
  thirdParty.loginByType.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await logic.handleWechatTap()
  // The first answer has a text and keeps it. The second has only the code 5, and the third is no
  // answer of the back end at all, so both get the general text.
  expect(toasts).toEqual(['账号已被封禁', '登录失败，请稍后重试', '登录失败，请稍后重试'])
  expect(userManager.isLogin).toBe(false)
})

test('who leaves the page while another app has them, or the back end, stays signed out', async () => {
  // With `true` the page closes while the other platform is still at work, so no request is sent.
  // With `false` it closes while the request is on its way: one request, whose user is then
  // dropped.
  for (const leavesEarly of [true, false]) {
    const { logic, http, thirdParty, userManager } = start()
    let answer = (_: unknown) => {}
    // Stays pending and puts its resolver into `answer`, so the test decides when the reply comes.
    const later = () => new Promise((done) => (answer = done))
    if (leavesEarly) thirdParty.loginByType.mockImplementation(later as never)
    http.on('POST /api/v1/auth/login/wechat', later)
    const done = logic.handleWechatTap()
    // Lets the tap get as far as the pending promise before the page closes.
    await settle()
    logic.close()
    answer(leavesEarly ? new ThirdPartyLoginResult('success', '', { code: 'c' }) : complete)
    await done
    expect([userManager.isLogin, http.requests.length]).toEqual([false, leavesEarly ? 0 : 1])
  }
})

test('the one-click button is there with a token, and a failed attempt fetches another', async () => {
  const { logic, oneClick, confirmAgreement } = start()
  await settle()
  expect([logic.mayShowOneClickEntry, logic.isOneClickAvailable]).toEqual([true, true])
  await logic.handleOneClickTap()
  // The default answer is a cancelled attempt: no toast, and the token isn't fetched again.
  expect(toasts).toEqual([])
  oneClick.requestAccessToken.mockResolvedValue(yidunAuthResult('failed', ''))
  // An empty token counts as none, so after the failed attempt the button is gone.
  oneClick.preFetchToken.mockResolvedValue('')
  await logic.handleOneClickTap()
  expect(toasts).toContain('本机号码一键登录失败，请稍后重试')
  expect([logic.isOneClickAvailable, logic.isSubmittingOneClick]).toEqual([false, false])
  expect(confirmAgreement).not.toHaveBeenCalled()

  // An id of blanks is trimmed away: the entry isn't offered and the gateway isn't even
  // initialised.
  const other = start({ businessId: ' ' })
  expect([other.logic.mayShowOneClickEntry, other.oneClick.initIfNeeded.mock.calls]).toEqual([false, []])
})

test('a choice on the operator’s page leads to that platform without asking for consent', async () => {
  const { logic, oneClick, thirdParty, confirmAgreement } = start()
  thirdParty.loginByType.mockResolvedValue(new ThirdPartyLoginResult('cancelled'))
  oneClick.requestAccessToken.mockResolvedValue(
    yidunAuthResult('thirdPartyRequested', '', { loginType: 'douyin' }),
  )
  await logic.handleOneClickTap()
  expect(thirdParty.loginByType).toHaveBeenCalledWith('douyin')
  // The operator's page is closed once by the logic, and consent isn't asked for on the way to the
  // other platform.
  expect([oneClick.closeAuthView.mock.calls.length, confirmAgreement.mock.calls.length]).toEqual([1, 0])
})

test('the one-click button comes back with the network', async () => {
  const { logic, oneClick, network } = start()
  await settle()
  // The page subscribes to the network in `onReady`; this brings it there before `comeBack` is
  // called.
  logic.shown()
  const refused = yidunAuthResult('failed', '网络异常，请检查网络后重试')
  oneClick.requestAccessToken.mockResolvedValueOnce(refused)
  // Rejects once only: the fetch after the refused attempt fails, and the one after the network's
  // return gets 'token' again.
  oneClick.preFetchToken.mockRejectedValueOnce(new Error('offline'))
  await logic.handleOneClickTap()
  expect(logic.isOneClickAvailable).toBe(false)
  network.comeBack()
  await settle()
  expect(logic.isOneClickAvailable).toBe(true)
})
