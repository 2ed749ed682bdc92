import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { leavesNothing } from '../../lib_base/testing/leaves_nothing'
import { toasts } from '../../lib_base/testing/toasts'
import { UserManager } from '../../manager/user/user_manager'
import { UserStore } from '../../manager/user/user_store'
import { HttpError } from '../../platform/http/http_engine'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { MobileLoginLogic } from './mobile_login_logic'

vi.mock('../../model/auth/base_req', () => ({
  BaseReq: { buildLoginReq: async () => ({ toJson: () => ({ deviceId: 'd' }) }) },
}))

const mobile = '13900001234'
const login = 'POST /api/v1/auth/login/mobile'
let http = new FakeHttp()
let clock = new FakeClock()

function start(): MobileLoginLogic {
  const store = new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() })
  const logic = new MobileLoginLogic({
    api: new ApiClient(http, clock),
    clock,
    userManager: new UserManager({ store }),
  })
  logic.open()
  return logic
}

async function startWithCodeSent(): Promise<MobileLoginLogic> {
  const logic = start()
  logic.updateMobileLoginInput(mobile)
  await logic.handleMobileLoginPrimaryAction()
  return logic
}

const signIns = () => http.requests.filter(({ url }) => url.endsWith('/login/mobile'))

beforeEach(() => {
  clock = new FakeClock()
  http = new FakeHttp()
    .on('POST /api/v1/auth/send-sms', () => null)
    .on(login, ({ body }) => ({ userId: 'a', token: 't', mobile: body.mobile }))
})

test('a number keeps its first eleven digits, and a code is sent only to a real one', async () => {
  const logic = start()
  expect(logic.updateMobileLoginInput(' 139-0000 12345x6')).toBe('13900001234')
  for (const [text, message] of [
    ['', '请输入手机号'],
    ['23900001234', '手机号格式不正确'],
    ['1390000123', '手机号格式不正确'],
  ] as const) {
    logic.updateMobileLoginInput(text)
    expect(logic.canSendCode).toBe(false)
    await logic.handleMobileLoginPrimaryAction()
    expect(toasts.at(-1)).toBe(message)
  }
  expect(http.requests).toHaveLength(0)
})

test('after a code is sent, the next can be asked for in a minute', async () => {
  const logic = await startWithCodeSent()
  expect([logic.showCodeInput, logic.resendHintText, logic.canResendCode]).toEqual([
    true,
    '重新获取（60秒）',
    false,
  ])
  await clock.pass(59_000)
  expect(logic.resendHintText).toBe('重新获取（1秒）')
  await clock.pass(1_000)
  expect([logic.resendHintText, logic.canResendCode, clock.pendingCount]).toEqual(['重新获取', true, 0])
  logic.updateMobileLoginCodeInput('12')
  await logic.sendMobileLoginCode()
  expect([logic.code, logic.countdownSeconds]).toEqual(['', 60])
})

test('a code whose request got no answer can be typed in once another one is too many', async () => {
  const tooMany = new ApiResult(429, undefined, '验证码发送过于频繁，请稍后再试')
  const banned = new ApiResult(403, undefined, '该手机号已被限制登录')
  const lost = Promise.reject(new HttpError('receiveTimeout'))
  const logic = start()
  logic.updateMobileLoginInput(mobile)
  const stages: boolean[] = []
  for (const answer of [tooMany, lost, banned, lost, tooMany]) {
    http.on('POST /api/v1/auth/send-sms', () => answer)
    await logic.handleMobileLoginPrimaryAction()
    stages.push(logic.showCodeInput)
  }
  expect(stages).toEqual([false, false, false, false, true])
  expect(toasts.at(-1)).toBe(tooMany.msg)
})

test('the code stage belongs to the number that the code was sent to', async () => {
  const logic = await startWithCodeSent()
  logic.updateMobileLoginInput('13900001235')
  expect([logic.showCodeInput, logic.countdownSeconds, clock.pendingCount]).toEqual([false, 0, 0])

  const sending = logic.sendMobileLoginCode()
  logic.updateMobileLoginInput(mobile)
  await sending
  expect(logic.showCodeInput).toBe(false)
})

test('the fourth digit signs in, once for each complete code', async () => {
  http.on(login, () => new ApiResult(400, undefined, '验证码错误'))
  const logic = await startWithCodeSent()
  logic.updateMobileLoginCodeInput('1234')
  logic.updateMobileLoginCodeInput('1234')
  await settle()
  expect(signIns()).toHaveLength(1)
  expect([logic.code, logic.submitting]).toEqual(['1234', false])
  expect(toasts.at(-1)).toBe('验证码错误')

  logic.updateMobileLoginCodeInput('123')
  logic.updateMobileLoginCodeInput('1234')
  await settle()
  expect(signIns()).toHaveLength(2)

  // A code that is edited again in the same moment doesn't sign in yet.
  logic.updateMobileLoginCodeInput('5678')
  logic.updateMobileLoginCodeInput('567')
  await settle()
  expect(signIns()).toHaveLength(2)
})

test('a sign-in saves the user and hands over', async () => {
  const logic = await startWithCodeSent()
  logic.onLoginSuccess = vi.fn()
  logic.updateMobileLoginCodeInput('1234')
  await settle()
  expect(logic.onLoginSuccess).toHaveBeenCalledWith(expect.objectContaining({ userId: 'a' }))
  expect(JSON.parse(String(signIns()[0]?.body))).toEqual({ deviceId: 'd', mobile, code: '1234' })
})

test('who leaves while the sign-in runs stays signed out; without a page to hand over to, the user is saved', async () => {
  let answer = (_: unknown) => {}
  http.on(login, () => new Promise((done) => (answer = done)))
  const userManager = new UserManager({
    store: new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() }),
  })
  for (const leaves of [true, false]) {
    const logic = new MobileLoginLogic({
      api: new ApiClient(http, clock),
      clock,
      userManager,
      initialMobile: mobile,
    })
    logic.code = '1234'
    const done = logic.loginMobileWithSms()
    await settle()
    if (leaves) logic.close()
    answer({ userId: 'a', token: 't' })
    await done
    expect(userManager.isLogin).toBe(!leaves)
  }
})

test('a refusal never passes without a word', async () => {
  const logic = await startWithCodeSent()
  for (const reply of [new ApiResult(5, undefined, ''), new ApiResult(0), { userId: 'a' }]) {
    http.on(login, () => reply)
    logic.code = '1234'
    await logic.loginMobileWithSms()
    expect(toasts.at(-1)).toBe('登录失败，请稍后重试')
  }
  // The session hook takes the code 1001 for an expired sign-in, and says nothing while nobody is signed in.
  const api = new ApiClient(http, clock)
  api.unauthorizedHandler = async () => 'consume'
  const other = new MobileLoginLogic({ api, clock, userManager: new UserManager(), initialMobile: mobile })
  http.on('POST /api/v1/auth/send-sms', () => new ApiResult(1001))
  await other.sendMobileLoginCode()
  expect(toasts.at(-1)).toBe('发送验证码失败，请稍后重试')
})

test('closing leaves nothing behind', () =>
  leavesNothing(async (fake) => {
    clock = fake
    const logic = await startWithCodeSent()
    logic.close()
  }))
