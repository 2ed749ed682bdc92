/*
 * Drives the gateway through fake kits that record requests and emit events by hand. A typical
 * test starts a sign-in, lets the preparation settle, emits an answer with the state of the latest
 * request and checks the result. Other tests cover the ways an attempt ends before any request,
 * the sharing of overlapping sign-ins, and kits that are missing or fail.
 */
import { expect, test } from 'vitest'
import { AppPublicConfig } from '../../config/app_public_config'
import { settle } from '../../lib_base/testing/fake_clock'
import { EventStream } from '../../lib_base/util/event_stream'
import type { LoginType } from '../../model/user/user_enums'
import { KitError, KitMissingError } from '../../platform/kit/kit'
import type {
  AuthorisationRequest,
  DouyinResponse,
  QqResponse,
  WechatResponse,
} from '../../platform/third_party_login/login_sdks'
import { DefaultThirdPartyLoginGateway, fallbackQqAppId } from './third_party_login_gateway'

const configured = AppPublicConfig.fromJson({ wechatAppId: 'wx', qqAppId: 'qq', douyinAppId: 'dy' })

/** The three kits, with what the app asked of them. */
function fakeKits(changes: { wechat?: object; qq?: object; douyin?: object } = {}) {
  // Shared by the three kits, so a test can count the authorisation requests whichever platform
  // made them.
  const requests: AuthorisationRequest[] = []
  const registered: string[] = []
  const ask = async (request: AuthorisationRequest) => void requests.push(request)
  // push returns the new length, which is at least 1 here, so registration reports true as
  // WeChat's kit must.
  const registerApp = async (appId: string) => registered.push(appId) > 0
  return {
    requests,
    registered,
    // A getter, because the state exists only after a request was made; reading it late gives that
    // of the latest one.
    get state() {
      return requests.at(-1)?.state
    },
    wechat: {
      events: new EventStream<WechatResponse>(),
      registerApp,
      isInstalled: async () => true,
      // Records the request and reports a successful launch by the same length trick as
      // registerApp.
      sendAuth: async (request: AuthorisationRequest) => requests.push(request) > 0,
      ...changes.wechat,
    },
    qq: {
      events: new EventStream<QqResponse>(),
      setIsPermissionGranted: async () => {},
      registerApp: async (appId: string) => void registered.push(appId),
      // By default the device has TIM but no QQ, so the ordinary QQ tests also run through the TIM
      // check.
      isQqInstalled: async () => false,
      isTimInstalled: async () => true,
      login: ask,
      ...changes.qq,
    },
    douyin: {
      events: new EventStream<DouyinResponse>(),
      registerApp: async (appId: string) => void registered.push(appId),
      authorize: ask,
      ...changes.douyin,
    },
  }
}

/**
 * An explicit undefined for config still selects the default, so the tests that need no
 * configuration build their gateway themselves.
 */
function start(changes?: Parameters<typeof fakeKits>[0], config: AppPublicConfig | undefined = configured) {
  const kits = fakeKits(changes)
  return { kits, gateway: new DefaultThirdPartyLoginGateway({ cachedConfig: config }, kits) }
}

/**
 * The cases cover trimming (' c ' gives 'c'), cancelling by -4, an errCode of 0 with a blank code,
 * and a trimmed errStr used as the message.
 */
const wechatAnswers = [
  [
    { errCode: 0, code: ' c ' },
    { status: 'success', code: 'c', message: '' },
  ],
  [{ errCode: -4 }, { status: 'cancelled', message: '已取消微信登录' }],
  [
    { errCode: 0, code: ' ' },
    { status: 'failed', message: '微信登录失败，请重试' },
  ],
  [
    { errCode: -2, errStr: ' 网络差 ' },
    { status: 'failed', message: '网络差' },
  ],
] as const
test.each(wechatAnswers)('WeChat answering %j gives %j', async (response, expected) => {
  const { kits, gateway } = start()
  const result = gateway.loginByType('wechat')
  // Lets the awaited preparation steps finish. Before that no request exists and kits.state would
  // be undefined.
  await settle()
  kits.wechat.events.emit({ type: 'auth', state: kits.state, ...response })
  expect(await result).toMatchObject(expected)
})

/**
 * The second case shows that ret 0 with an empty openid fails, with the default text because there
 * is no msg.
 */
const qqAnswers = [
  [
    { ret: 0, accessToken: 'a', openid: 'o' },
    { status: 'success', accessToken: 'a', openId: 'o' },
  ],
  [
    { ret: 0, accessToken: 'a', openid: '' },
    { status: 'failed', message: 'QQ 登录失败，请重试' },
  ],
  [{ ret: -2 }, { status: 'cancelled', message: '已取消 QQ 登录' }],
] as const
test.each(qqAnswers)('QQ answering %j gives %j', async (response, expected) => {
  const { kits, gateway } = start()
  const result = gateway.loginByType('qq')
  await settle()
  kits.qq.events.emit({ type: 'login', state: kits.state, ...response })
  expect(await result).toMatchObject(expected)
})

// Emits two decoys before the real answer; if either were accepted, the code would not be 'mine'.
test('only the answer to this very request counts', async () => {
  const { kits, gateway } = start()
  const result = gateway.loginByType('wechat')
  await settle()
  // Right state, wrong type.
  kits.wechat.events.emit({ type: 'pay', errCode: 0, state: kits.state })
  // Right type, but a state that this request never sent.
  kits.wechat.events.emit({ type: 'auth', errCode: 0, code: 'stolen', state: 'state' })
  kits.wechat.events.emit({ type: 'auth', errCode: 0, code: 'mine', state: kits.state })
  expect((await result).code).toBe('mine')
  const next = gateway.loginByType('wechat')
  await settle()
  // A second sign-in must send a new state, or a late answer to the first could settle it.
  expect(kits.requests[1]?.state).not.toBe(kits.requests[0]?.state)
  // Ends the second attempt, so that none is left waiting.
  kits.wechat.events.emit({ type: 'auth', errCode: -4, state: kits.state })
  await next
})

test('sign-ins that overlap share one authorisation, also when they meet during the preparation', async () => {
  const { kits, gateway } = start()
  // Both calls start before anything settles, so they meet during the preparation. The two types
  // share one WeChat gateway.
  const results = [gateway.loginByType('wechat'), gateway.loginByType('wechatWeb')]
  await settle()
  // The third call joins later, while the authorisation already waits for its answer.
  results.push(gateway.loginByType('wechat'))
  await settle()
  expect(kits.requests).toHaveLength(1)
  kits.wechat.events.emit({ type: 'auth', errCode: 0, code: 'c', state: kits.state })
  // One event settles the three callers with the same code.
  expect((await Promise.all(results)).map((result) => result.code)).toEqual(['c', 'c', 'c'])
})

// Each row names a reason, the login type, the configuration, changes to the kits and the expected
// text. These attempts end without an event, so the test can await the result directly.
test.each([
  ['without a configuration', 'wechat', undefined, {}, '微信登录前置配置未加载，请稍后重试'],
  ['without an app id', 'douyin', AppPublicConfig.fromJson({}), {}, '抖音登录前置配置未加载，请稍后重试'],
  [
    'without the app',
    'wechat',
    configured,
    { wechat: { isInstalled: async () => false } },
    '当前设备未安装微信',
  ],
  [
    'without QQ and TIM',
    'qq',
    configured,
    { qq: { isTimInstalled: async () => false } },
    '当前设备未安装 QQ 或 TIM',
  ],
  ['by one click', 'oneclick', configured, {}, '当前登录类型不支持第三方授权'],
  ['by Apple', 'apple', configured, {}, 'Apple 登录仅支持 iOS 平台'],
] as const)('%s the way in is unavailable', async (_, type, config, changes, message) => {
  const kits = fakeKits(changes)
  // Built directly rather than through start, whose default would replace the undefined
  // configuration of the first row.
  const gateway = new DefaultThirdPartyLoginGateway({ cachedConfig: config }, kits)
  expect(await gateway.loginByType(type)).toMatchObject({ status: 'unavailable', message })
  // No authorisation may be requested once the way in is known to be closed.
  expect(kits.requests).toHaveLength(0)
})

test('QQ works without any configuration, by the app’s own id', async () => {
  const kits = fakeKits()
  const gateway = new DefaultThirdPartyLoginGateway({ cachedConfig: undefined }, kits)
  const result = gateway.loginByType('qq')
  await settle()
  // The fallback id is the one registered, which shows that the missing configuration didn't stop
  // the attempt.
  expect(kits.registered).toEqual([fallbackQqAppId])
  kits.qq.events.emit({ type: 'login', state: kits.state, ret: -2 })
  await result
})

test('without the kits each platform says so in its own words', async () => {
  // Rejects like a kit that isn't there. It also stands in for setIsPermissionGranted, since that
  // is the first call QQ makes.
  const registerApp = () => Promise.reject(new KitMissingError())
  const setIsPermissionGranted = registerApp
  const missing = { wechat: { registerApp }, qq: { setIsPermissionGranted }, douyin: { registerApp } }
  const { gateway } = start(missing)
  const messageOf = async (type: LoginType) => (await gateway.loginByType(type)).message
  expect(await messageOf('wechat')).toBe('当前设备未安装微信')
  expect(await messageOf('qq')).toBe('当前设备未安装 QQ 或 TIM')
  // Douyin has no installation check and so no text about a missing app.
  expect(await messageOf('douyin')).toBe('抖音登录失败，请重试')
})

// The TypeError's English text must not reach the user: the message has to end without a colon and
// reason.
test('a kit whose code was lost says nothing in the browser’s words', async () => {
  const registerApp = async () => {
    throw new TypeError('Failed to fetch dynamically imported module')
  }
  const { gateway } = start({ douyin: { registerApp } })
  expect((await gateway.loginByType('douyin')).message).toBe('抖音登录失败，请重试')
})

// The error comes from sendAuth, so registration and the installation check have already passed.
test('a kit that fails is a result for WeChat, and the next sign-in starts afresh', async () => {
  const fail = async () => {
    throw new KitError('1', 'Unassigned WxApi')
  }
  const { gateway } = start({ wechat: { sendAuth: fail } })
  // The second round proves that the failed attempt was cleared away; a leftover one could leave
  // the new caller waiting or with a stale result.
  for (let attempt = 0; attempt < 2; attempt++) {
    expect(await gateway.loginByType('wechat')).toMatchObject({
      status: 'failed',
      message: '微信登录能力初始化失败，请稍后重试',
    })
  }
})
