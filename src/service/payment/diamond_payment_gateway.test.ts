/*
 * Drives both payment gateways with fake kits and compares the status and message that each
 * outcome gives. For WeChat the answer comes as an event apart from the call, so the tests start a
 * payment, let it settle until it waits, and then emit. For Alipay the answer is what the call
 * itself returns.
 */
import { expect, test, vi } from 'vitest'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { EventStream } from '../../lib_base/util/event_stream'
import { DiamondRechargePrepareResp } from '../../model/wallet/diamond_order'
import { KitError, KitMissingError } from '../../platform/kit/kit'
import type { WechatResponse } from '../../platform/third_party_login/login_sdks'
import { AlipayDiamondPaymentGateway } from './alipay_diamond_payment_gateway'
import { WechatDiamondPaymentGateway } from './wechat_diamond_payment_gateway'

/**
 * Goes through the real parsing, which trims the values: ' app ' reaches the kit as 'app', and a
 * blank `sign` counts as missing.
 */
const orderOf = (payPayload: object) => DiamondRechargePrepareResp.fromJson({ orderId: 'o', payPayload })
const payload = {
  appId: ' app ',
  partnerId: 'm',
  prepayId: 'o',
  packageValue: 'p',
  nonceStr: 'n',
  sign: 's',
  timestamp: 170,
}

const missing = () => Promise.reject(new KitMissingError())

/**
 * By default each step of the kit succeeds; `changes` replaces single steps. The fake clock lets
 * the time limit pass without real waiting.
 */
function wechat(changes: object = {}) {
  const events = new EventStream<WechatResponse>()
  const pay = vi.fn(async () => true)
  const sdk = { events, registerApp: async () => true, isInstalled: async () => true, pay, ...changes }
  const clock = new FakeClock()
  return { gateway: new WechatDiamondPaymentGateway(sdk, clock), events, pay, clock }
}

// The success emitted before any payment must not count for the later one, nor may the 'auth'
// event end it. Both calls get the one answer, and the kit is asked to pay once.
test.each([
  [{ errCode: 0 }, 'success', ''],
  [{ errCode: -2 }, 'cancelled', '已取消微信支付'],
  [{ errCode: -1, errStr: ' 忙 ' }, 'unknown', '忙'],
  [{ errCode: -1 }, 'unknown', '支付结果待确认'],
] as const)('WeChat’s answer %o ends the one payment that runs', async (answer, status, message) => {
  const { gateway, events, pay } = wechat()
  events.emit({ type: 'pay', errCode: 0 })
  const both = Promise.all([gateway.pay(orderOf(payload)), gateway.pay(orderOf(payload))])
  // The gateway takes answers only after registration and the check for WeChat are through; an
  // event emitted sooner would be dropped.
  await settle()
  events.emit({ type: 'auth', errCode: 0 })
  events.emit({ type: 'pay', ...answer })
  expect(await both).toEqual([
    { status, message },
    { status, message },
  ])
  expect(pay.mock.calls).toEqual([[{ ...payload, appId: 'app' }]])
  gateway.dispose()
})

// Disposing ends the listening but not the wait, so the payment still ends after 60 seconds, as
// 'unknown'.
test('WeChat may be silent, missing or broken', async () => {
  const silent = wechat()
  const waiting = silent.gateway.pay(orderOf(payload))
  await settle()
  silent.gateway.dispose()
  await silent.clock.pass(60_000)
  expect(await waiting).toEqual({ status: 'unknown', message: '支付结果待确认' })

  const messageWith = async (changes: object, more: object = {}) => {
    const { gateway, clock } = wechat(changes)
    const { status, message } = await gateway.pay(orderOf({ ...payload, ...more }))
    gateway.dispose()
    // However a payment ends, its time limit must not stay behind on the clock.
    expect(clock.pendingCount).toBe(0)
    return `${status} ${message}`
  }
  const broken = async () => {
    throw new KitError('1', 'Unassigned WxApi')
  }
  expect(await messageWith({ isInstalled: async () => false })).toBe('unavailable 当前设备未安装微信')
  expect(await messageWith({ registerApp: missing })).toBe('unavailable 当前设备未安装微信')
  expect(await messageWith({ registerApp: async () => false })).toBe('failed 微信支付能力注册失败')
  expect(await messageWith({ pay: async () => false })).toBe('failed 拉起微信支付失败')
  expect(await messageWith({ pay: broken })).toBe('failed 微信支付能力初始化失败，请稍后重试')
  // A timestamp has to be a plain whole number, so '1e9' stops the payment before the kit is
  // called.
  expect(await messageWith({}, { timestamp: '1e9' })).toBe('failed 微信支付参数不完整')
  expect(await messageWith({}, { sign: ' ' })).toBe('failed 微信支付参数不完整')
})

// Five payments with the same app id register it once. The status may come as a number, as 9000
// does here, and the memo 'x' of a cancelled payment isn't shown.
test('Alipay’s answers are told apart, and its app id is registered once', async () => {
  const registerApp = vi.fn(async () => {})
  const answers = [
    { resultStatus: 9000 },
    { resultStatus: '6001', memo: 'x' },
    { resultStatus: '8000', memo: ' 处理中 ' },
    { resultStatus: '6004' },
    { resultStatus: '4000' },
  ]
  const gateway = new AlipayDiamondPaymentGateway({ registerApp, pay: async () => answers.shift()! })
  const orderString = 'a=1&app_id=20%2B1&sign=s'
  const results = []
  while (answers.length > 0)
    results.push(Object.values(await gateway.pay(orderOf({ orderString }))).join(' '))
  expect(results).toEqual([
    'success ',
    'cancelled 已取消支付宝支付',
    'unknown 处理中',
    'unknown 支付结果待确认',
    'failed 支付宝支付失败，请稍后重试',
  ])
  expect(registerApp.mock.calls).toEqual([['20+1']])
  expect(await gateway.pay(orderOf({}))).toMatchObject({ message: '支付宝支付参数不完整' })
  // The failed registration is passed over, and the payment itself then reports the missing kit.
  const without = new AlipayDiamondPaymentGateway({ registerApp: missing, pay: missing })
  expect(await without.pay(orderOf({ orderString }))).toEqual({
    status: 'failed',
    message: '支付宝支付能力未生效，请卸载后重新安装当前 App 再重试',
  })
})
