import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { UserManager } from '../../manager/user/user_manager'
import { UserResp } from '../../model/user/user_resp'
import type { DiamondAppleIapPurchaseResult } from '../../model/wallet/diamond_apple_iap_models'
import type { DiamondPayType } from '../../model/wallet/diamond_order'
import { HttpError } from '../../platform/http/http_engine'
import { memoryPreferences, type Preferences } from '../../platform/preferences/preferences'
import type { DiamondPaymentResult } from '../../service/payment/diamond_payment_gateway'
import { DiamondAppleIapPaymentGateway } from '../../service/wallet/diamond_apple_iap_gateway'
import { DiamondWalletLogic } from './diamond_wallet_logic'

noteOpenedPages()

const wechat = { routeId: 'w', payType: 'WECHAT_APP' }
const alipay = { routeId: 'a', payType: 'ALIPAY_APP', isDefault: true }
const apple = { routeId: 'i', payType: 'APPLE_IAP' }
const tier = {
  productId: 'p1',
  diamondAmount: 60,
  payTypes: ['WECHAT_APP', 'ALIPAY_APP'],
  paymentRoutes: [wechat, alipay],
}
const page = {
  availableDiamonds: 5,
  rechargeProducts: [tier, { ...tier, productId: 'p2' }, { productId: 'bare' }],
  paymentMethods: [wechat, alipay],
  defaultPayType: 'WECHAT_APP',
}

const busy = new ApiResult(500, null, '忙')

let http: FakeHttp
let clock: FakeClock
let users: UserManager
let statuses: (JsonMap | ApiResult<unknown>)[]
let paid: DiamondPaymentResult
let prepared: JsonMap[]
let preferences: Preferences
const pay = vi.fn(async () => paid)

beforeEach(() => {
  vi.clearAllMocks()
  clock = new FakeClock()
  users = new UserManager({ clock })
  users.user = UserResp.fromJson({ userId: 'ann', token: 't', diamonds: 5 })
  statuses = []
  prepared = []
  preferences = memoryPreferences()
  paid = { status: 'success', message: '' }
  http = new FakeHttp()
    .on('GET /api/v1/wallet/diamond/info', () => page)
    .on('POST /api/v1/wallet/diamond/recharge/prepare', ({ body }) => {
      prepared.push(body)
      return { orderId: 'o', routeId: body.routeId, payPayload: { orderString: 'x' } }
    })
    .on('GET /api/v1/wallet/diamond/recharge/order/o', () => statuses.shift() ?? { orderStatus: 'WAIT_PAY' })
})

async function start(more: { info?: JsonMap; appleIapGateway?: DiamondAppleIapPaymentGateway } = {}) {
  if (more.info) http.on('GET /api/v1/wallet/diamond/info', () => more.info)
  const gateway = { pay, dispose: () => {} }
  const gateways = new Map<DiamondPayType, typeof gateway>([
    ['wechatApp', gateway],
    ['alipayApp', gateway],
  ])
  const { appleIapGateway } = more
  const api = new ApiClient(http)
  const logic = new DiamondWalletLogic({ users, clock, gateways, appleIapGateway, preferences, api })
  logic.open()
  await settle()
  return logic
}

/** The payment app's next answer. */
const answerAfter = (ms: number, answer = paid) =>
  pay.mockImplementationOnce(async () => {
    await new Promise<void>((done) => clock.after(ms, done))
    return answer
  })

const requestsOf = (path: string) => http.requests.filter(({ url }) => url.includes(path)).length

test.each([
  ['the page’s own pay type with its route', {}, ['p1', 'wechatApp', 'w']],
  [
    'the default route’s where the tier can’t be paid that way',
    { defaultPayType: 'APPLE_IAP' },
    ['p1', 'alipayApp', 'a'],
  ],
  [
    'the wanted tier and route',
    { defaultProductId: 'p2', defaultPayType: '', defaultRouteId: 'w' },
    ['p2', 'wechatApp', 'w'],
  ],
  ['no way for a tier that has none', { defaultProductId: 'bare' }, ['bare', undefined, undefined]],
])('a page opens with %s', async (_, changes, chosen) => {
  const logic = await start({ info: { ...page, ...changes } })
  expect([logic.selectedProductId, logic.selectedPayType, logic.selectedRoute?.routeId]).toEqual(chosen)
  expect(logic.canSubmit).toBe(chosen[1] !== undefined)
})

test('the back end is asked until the payment is there; then the balance is right everywhere', async () => {
  statuses = [{}, { orderStatus: 'WAIT_PAY' }, { orderStatus: 'PAID', availableDiamonds: 65 }]
  const logic = await start()
  http.on('GET /api/v1/wallet/diamond/info', () => new ApiResult(500, null, '忙'))
  const submitted = logic.submitRecharge()
  void logic.submitRecharge()
  await clock.pass(1_999)
  logic.selectProduct('p2')
  expect([logic.submitButtonText, logic.selectedProductId, users.user.diamonds]).toEqual([
    '确认中...',
    'p1',
    5,
  ])
  await clock.pass(1)
  await submitted
  expect([pay.mock.calls.length, requestsOf('/order/o')]).toEqual([1, 3])
  expect([logic.availableDiamonds, users.user.diamonds, logic.canSubmit]).toEqual([65, 65, true])
  expect(toasts).toEqual(['充值成功'])
})

test('a payment without a balance, or one that can’t be stored, is a success and no balance of 0', async () => {
  statuses = [{ orderStatus: 'PAID' }, { orderStatus: 'PAID', availableDiamonds: 90 }]
  const logic = await start()
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 65 }))
  await logic.submitRecharge()
  expect([users.user.diamonds, logic.availableDiamonds]).toEqual([65, 65])
  vi.spyOn(users, 'saveUser').mockRejectedValue(new Error('full'))
  await logic.submitRecharge()
  expect(toasts).toEqual(['充值成功', '充值成功'])
})

test('an order that may still be paid is gone on with; every other attempt is a new one', async () => {
  const logic = await start()
  const submit = async () => {
    void logic.submitRecharge()
    await clock.pass(8_000)
    return prepared.at(-1)?.clientRequestId
  }
  const first = await submit()
  expect([requestsOf('/order/o'), toasts.at(-1)]).toEqual([8, '支付结果确认中，请稍后在收支记录查看'])
  logic.selectPayType('alipayApp')
  logic.selectPayType('wechatApp')
  expect(await submit()).toBe(first)
  // The payment app may refuse it because it was paid the first time.
  paid = { status: 'cancelled', message: '已取消微信支付' }
  expect([await submit(), toasts.at(-1), await submit()]).toEqual([first, '已取消微信支付', first])

  logic.selectProduct('p2')
  const second = await submit()
  expect(second).not.toBe(first)
  expect(await submit()).not.toBe(second)
  pay.mockRejectedValueOnce(new Error('broken'))
  const third = await submit()
  expect(await submit()).not.toBe(third)
})

test('who tries again and again doesn’t keep an order alive that the payment app refuses', async () => {
  const logic = await start()
  for (const status of ['success', 'failed', 'failed'] as const) {
    paid = { status, message: '' }
    void logic.submitRecharge()
    await clock.pass(9 * 60_000)
  }
  expect(new Set(prepared.map(({ clientRequestId }) => clientRequestId)).size).toBe(2)
})

test('a payment that came late is found before anybody pays once more, and told once', async () => {
  const logic = await start()
  const submit = async (...answers: JsonMap[]) => {
    statuses = answers
    void logic.submitRecharge()
    await clock.pass(8_000)
    return [pay.mock.calls.length, toasts.at(-1)]
  }
  const came = { orderStatus: 'PAID', availableDiamonds: 65 }
  await submit()
  // The payment app doesn't take an order twice.
  paid = { status: 'cancelled', message: '已取消微信支付' }
  expect(await submit()).toEqual([2, '已取消微信支付'])
  expect(await submit(came)).toEqual([2, '上次的充值已到账，这次没有重复支付'])
  expect(users.user.diamonds).toBe(65)
  paid = { status: 'success', message: '' }
  await submit()
  expect(await submit({}, came)).toEqual([4, '充值成功'])
  expect(await submit(came)).toEqual([5, '充值成功'])
  // Whoever has seen the diamonds in the records wants more of them.
  await submit()
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 125 }))
  await logic.tapRecordEntry()
  const seen = { orderStatus: 'PAID', availableDiamonds: 125 }
  expect(await submit(seen, { ...seen, availableDiamonds: 185 })).toEqual([7, '充值成功'])
  // Not every answer tells the balance.
  await submit()
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 245 }))
  await logic.tapRecordEntry()
  expect(await submit({ orderStatus: 'PAID' }, came)).toEqual([9, '充值成功'])
})

test('who opens the wallet or the app anew while a payment is on its way goes on with its order', async () => {
  const submit = async (productId: string, logic: DiamondWalletLogic) => {
    logic.selectProduct(productId)
    void logic.submitRecharge()
    await clock.pass(8_000)
    logic.close()
    return prepared.at(-1)?.clientRequestId
  }
  const first = await submit('p2', await start())
  // The phone may end the app while its user is in the payment app.
  users = new UserManager({ clock })
  users.user = UserResp.fromJson({ userId: 'ann', token: 't', diamonds: 5 })
  expect(await submit('p2', await start())).toBe(first)
  expect(await submit('p1', await start())).not.toBe(first)
  const last = await submit('p2', await start())
  const ann = users.user
  users.user = UserResp.fromJson({ userId: 'bo', token: 'b' })
  expect(await submit('p2', await start())).toMatch(/^diamond_bo_/)
  users.user = ann
  // A payment app may never take it, and the back end never end it.
  await clock.pass(10 * 60_000)
  expect(await submit('p2', await start())).not.toBe(last)
})

test('who is signed out while in the payment app, and signs in again, goes on with the order at once', async () => {
  const again = UserResp.fromJson({ userId: 'ann', token: 't2', diamonds: 5 })
  pay.mockImplementationOnce(async () => {
    await users.clearLogin()
    return paid
  })
  statuses = [new ApiResult(401, null, '登录已失效')]
  await (await start()).submitRecharge()
  users.user = again
  pay.mockImplementationOnce(async () => {
    await users.clearLogin()
    users.user = again
    return paid
  })
  for (const _ of '12') {
    void (await start()).submitRecharge()
    await settle()
  }
  expect(prepared).toEqual([prepared[0], prepared[0], prepared[0]])
  await clock.pass(8_000)
})

test('neither a clock that was ahead nor a payment of last week keeps anybody from a new order', async () => {
  const submit = async (logic: DiamondWalletLogic, status: DiamondPaymentResult['status']) => {
    paid = { status, message: '' }
    void logic.submitRecharge()
    await clock.pass(8_000)
    return new Set(prepared.map(({ clientRequestId }) => clientRequestId)).size
  }
  const logic = await start()
  await submit(logic, 'unknown')
  clock.leap(-2 * 60 * 60_000)
  for (const _ of '12') expect(await submit(logic, 'cancelled')).toBe(1)
  clock.leap(10 * 60_000)
  expect(await submit(logic, 'unknown')).toBe(2)
  clock.leap(7 * 24 * 60 * 60_000)
  // The balance right after that payment. They have spent it since.
  statuses = [{ orderStatus: 'PAID', availableDiamonds: 65 }]
  expect(await submit(await start(), 'unknown')).toBe(3)
})

test.each([
  ['cancelled by the next payment', 'cancelled', 1_000],
  ['given up', 'unknown', 60_000],
] as const)(
  'who leaves the wallet while the payment app is silent pays once, and hears of it once, when that is %s',
  async (_, status, endsAfter) => {
    answerAfter(endsAfter, { status, message: '' })
    const left = await start()
    void left.submitRecharge()
    await clock.pass(0)
    left.close()
    const again = await start()
    // The payment app doesn't take an order twice.
    paid = { status: 'cancelled', message: '已取消微信支付' }
    void again.submitRecharge()
    await clock.pass(8_000)
    // The balance may not know yet.
    statuses = Array(2).fill({ orderStatus: 'PAID', availableDiamonds: 5 })
    void again.submitRecharge()
    await clock.pass(60_000)
    expect(prepared).toEqual([prepared[0], prepared[0]])
    expect(toasts).toEqual(['已取消微信支付', '上次的充值已到账，这次没有重复支付'])
  },
)

test('who has paid, tries another way without paying, and leaves, doesn’t pay once more in the next wallet', async () => {
  http.on('POST /api/v1/wallet/diamond/recharge/prepare', ({ body }) => {
    prepared.push(body)
    return { orderId: body.routeId, routeId: body.routeId }
  })
  const path = 'GET /api/v1/wallet/diamond/recharge/order'
  for (const order of 'wa') http.on(`${path}/${order}`, () => ({ orderStatus: 'WAIT_PAY' }))
  const left = await start()
  void left.submitRecharge()
  await clock.pass(8_000)
  left.selectPayType('alipayApp')
  pay.mockImplementationOnce(() => new Promise(() => {}))
  void left.submitRecharge()
  await clock.pass(2_000)
  left.close()
  const again = await start()
  void again.submitRecharge()
  await clock.pass(8_000)
  expect(prepared[2]).toEqual(prepared[0])
  http.on(`${path}/w`, () => ({ orderStatus: 'PAID', availableDiamonds: 65 }))
  void again.submitRecharge()
  await clock.pass(2_000)
  expect([prepared.length, toasts.at(-1)]).toEqual([3, '上次的充值已到账，这次没有重复支付'])
})

test('a phone that sleeps while the order is asked about makes no new one', async () => {
  const logic = await start()
  void logic.submitRecharge()
  await clock.pass(8_000)
  const arrive = http.late('GET /api/v1/wallet/diamond/recharge/order/o', () => ({ orderStatus: 'WAIT_PAY' }))
  void logic.submitRecharge()
  await clock.pass(0)
  clock.leap(10 * 60_000)
  arrive()
  await clock.pass(8_000)
  expect(prepared).toEqual([prepared[0], prepared[0]])
})

test('after ten minutes without a line a payment isn’t given up before the balance has told', async () => {
  statuses = [busy]
  const logic = await start()
  http.on('GET /api/v1/wallet/diamond/info', () => Promise.reject(new HttpError('connectionError')))
  await logic.submitRecharge()
  await clock.pass(10 * 60_000)
  void logic.submitRecharge()
  await clock.pass(10_000)
  statuses = [{ orderStatus: 'PAID', availableDiamonds: 65 }]
  void logic.submitRecharge()
  await clock.pass(2_000)
  expect([prepared.length, toasts.at(-1)]).toEqual([1, '上次的充值已到账，这次没有重复支付'])
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 65 }))
  await clock.pass(60_000)
})

test('who sees in the next wallet that the payment came, and buys no more, has the diamonds everywhere', async () => {
  answerAfter(60_000)
  const left = await start()
  void left.submitRecharge()
  await clock.pass(0)
  left.close()
  const again = await start({ info: { ...page, availableDiamonds: 65 } })
  statuses = Array(2).fill({ orderStatus: 'PAID', availableDiamonds: 65 })
  pay.mockResolvedValueOnce({ status: 'cancelled', message: '已取消微信支付' })
  void again.submitRecharge()
  await clock.pass(60_000)
  expect([prepared.length, users.user.diamonds, toasts]).toEqual([2, 65, ['已取消微信支付']])
})

test('who hears that the payment came while the next wallet still asks about it pays no more', async () => {
  answerAfter(60_000)
  const left = await start()
  void left.submitRecharge()
  await clock.pass(59_000)
  left.close()
  const path = 'GET /api/v1/wallet/diamond/recharge/order/o'
  const arrive = http.late(path, () => ({ orderStatus: 'WAIT_PAY' }))
  void (await start()).submitRecharge()
  await settle()
  http.on(path, () => ({ orderStatus: 'PAID', availableDiamonds: 65 }))
  await clock.pass(1_000)
  arrive()
  await clock.pass(8_000)
  expect([prepared.length, toasts]).toEqual([1, ['充值成功']])
})

test('nobody hears that an order was closed while they pay the next one', async () => {
  answerAfter(60_000, { status: 'unknown', message: '' })
  const left = await start()
  void left.submitRecharge()
  await clock.pass(0)
  left.close()
  const closed = { orderStatus: 'CLOSED' }
  statuses = [closed, { orderStatus: 'PAID', availableDiamonds: 65 }, closed]
  void (await start()).submitRecharge()
  await clock.pass(60_000)
  expect([prepared.length, toasts]).toEqual([2, ['充值成功']])
})

test('who sees their diamonds can buy more of them while the back end can’t tell of any order', async () => {
  statuses = Array(20).fill(busy)
  const logic = await start()
  for (const availableDiamonds of [65, 125]) {
    void logic.submitRecharge()
    await settle()
    http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds }))
    await clock.pass(20_000)
  }
  expect(prepared[1]).not.toEqual(prepared[0])
})

test('who has paid an order that was made anew for the same request gets another one next time', async () => {
  const logic = await start()
  void logic.submitRecharge()
  await clock.pass(8_000)
  statuses = Array(2).fill(new ApiResult(404, null, '充值订单不存在'))
  http
    .on('POST /api/v1/wallet/diamond/recharge/prepare', ({ body }) => {
      prepared.push(body)
      return { orderId: 'new', routeId: body.routeId }
    })
    .on('GET /api/v1/wallet/diamond/recharge/order/new', () => ({ orderStatus: 'PAID' }))
  for (const _ of '12') {
    void logic.submitRecharge()
    await clock.pass(2_000)
  }
  expect(prepared[1]).toEqual(prepared[0])
  expect(prepared[2]).not.toEqual(prepared[0])
})

test('neither a long time in the payment app nor diamonds that come back let anybody pay twice', async () => {
  const logic = await start()
  const submit = async (ms: number, ...answers: typeof statuses) => {
    statuses = answers
    void logic.submitRecharge()
    await clock.pass(ms)
    return [pay.mock.calls.length, toasts.at(-1)]
  }
  const paidLate = [3, '上次的充值已到账，这次没有重复支付']
  answerAfter(11 * 60_000)
  await submit(12 * 60_000)
  await submit(8_000)
  expect(prepared[1]).toEqual(prepared[0])
  // A wish that has ended gives its diamonds back.
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 35 }))
  await logic.tapRecordEntry()
  await submit(8_000, busy)
  expect(prepared[2]).toEqual(prepared[0])
  expect(await submit(8_000, { orderStatus: 'PAID', availableDiamonds: 95 })).toEqual(paidLate)
})

test('who taps again much later, in a wallet that has stayed open, doesn’t pay twice; who has spent the diamonds pays', async () => {
  const logic = await start()
  const payLate = async (told: JsonMap) => {
    void logic.submitRecharge()
    await clock.pass(2 * 60 * 60_000)
    http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 65 }))
    statuses = [{ orderStatus: 'PAID', ...told }]
    void logic.submitRecharge()
    await clock.pass(8_000)
    return pay.mock.calls.length
  }
  expect([await payLate({}), toasts.at(-1)]).toEqual([1, '上次的充值已到账，这次没有重复支付'])
  expect([logic.availableDiamonds, await payLate({ availableDiamonds: 65 })]).toEqual([65, 3])
})

test('a question that is lost when the phone wakes up doesn’t let anybody pay twice', async () => {
  const logic = await start()
  void logic.submitRecharge()
  await clock.pass(8_000)
  clock.leap(15 * 60_000)
  statuses = [busy, { orderStatus: 'PAID', availableDiamonds: 65 }]
  paid = { status: 'cancelled', message: '已取消微信支付' }
  for (const _ of '12') {
    void logic.submitRecharge()
    await clock.pass(2_000)
  }
  expect(prepared).toEqual([prepared[0], prepared[0]])
  expect(toasts.at(-1)).toBe('上次的充值已到账，这次没有重复支付')
})

test('who comes back from the records has what came late, and the same choice', async () => {
  const logic = await start()
  logic.selectProduct('p2')
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 65 }))
  await logic.tapRecordEntry()
  expect([logic.availableDiamonds, users.user.diamonds, logic.selectedProductId]).toEqual([65, 65, 'p2'])
})

test.each([
  ['the order is closed', { orderStatus: 'CLOSED', statusMessage: '超时' }, '超时'],
  ['the order is cancelled without a word', { orderStatus: 'CANCELLED' }, '支付未完成，请稍后重试'],
  ['nobody can say', new ApiResult(500, null, '忙'), '忙'],
])('the user hears that %s', async (_, status, text) => {
  statuses = [status]
  const logic = await start()
  await logic.submitRecharge()
  await clock.pass(15_000)
  expect([toasts, users.user.diamonds, logic.canSubmit]).toEqual([[text], 5, true])
})

interface Way {
  /** When the diamonds come. */
  readonly come: number
  readonly tunnelEnds?: number
  /** What is asked in the tunnel is answered half a minute later, with how things stood then. */
  readonly delays?: boolean
  /** What the user's record still says: they have spent some since. */
  readonly recorded?: number
  readonly show: number
}

test.each<[string, Way]>([
  ['at once', { come: 0, show: 0 }],
  ['as soon as the payment app has told of them', { come: 3_000, show: 3_000 }],
  ['as late as it may', { come: 15_000, show: 15_000 }],
  ['at the end of a long tunnel', { come: 0, tunnelEnds: 60_000, show: 60_000 }],
  ['soon after a dead line', { come: 0, tunnelEnds: 15_000, delays: true, show: 26_000 }],
  [
    'and stay when they are as many as before',
    { come: 0, tunnelEnds: 15_000, delays: true, recorded: 65, show: 26_000 },
  ],
])('diamonds that came although nobody could say so show %s', async (_, way) => {
  const { come, tunnelEnds = 0, delays, recorded = 5, show } = way
  users.user = users.user.copyWith({ diamonds: recorded })
  statuses = [new ApiResult(500, null, '忙')]
  const logic = await start()
  const paidAt = clock.now()
  http.on('GET /api/v1/wallet/diamond/info', () => {
    const passed = clock.now() - paidAt
    if (passed >= tunnelEnds) return { ...page, availableDiamonds: passed < come ? 5 : 65 }
    if (delays) return new Promise((answer) => clock.after(30_000, () => answer(page)))
    throw new HttpError('connectionError')
  })
  await logic.submitRecharge()
  await clock.pass(show)
  const balances = () => [logic.availableDiamonds, users.user.diamonds]
  expect(balances()).toEqual([65, 65])
  // It ends by itself, and what is answered late takes nothing back.
  await clock.pass(30_000)
  expect([...balances(), clock.pendingCount]).toEqual([65, 65, 0])
})

test('who tries again while nobody can say whether they have paid pays once; who then wants more gets more', async () => {
  statuses = [busy, busy, {}, { orderStatus: 'PAID', availableDiamonds: 65 }]
  const left = await start()
  await left.submitRecharge()
  left.selectPayType('alipayApp')
  void left.submitRecharge()
  await clock.pass(2_000)
  left.close()
  const again = await start()
  void again.submitRecharge()
  // The first look comes when nothing more hides its words.
  await clock.pass(2_999)
  expect([again.submitButtonText, again.availableDiamonds]).toEqual(['确认中...', 5])
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 65 }))
  await clock.pass(1)
  expect([prepared.length, again.availableDiamonds, again.canSubmit]).toEqual([1, 65, true])
  expect(toasts).toEqual(['忙', '忙', '上次的充值已到账，这次没有重复支付'])
  statuses = [{ orderStatus: 'PAID', availableDiamonds: 125 }]
  await again.submitRecharge()
  expect([prepared.length, users.user.diamonds]).toEqual([2, 125])
  await clock.pass(15_000)
})

test('who leaves the wallet while it confirms a payment doesn’t pay twice in the next one; who signs in after them pays at once', async () => {
  const [left, again] = [await start(), await start()]
  void left.submitRecharge()
  await clock.pass(500)
  left.close()
  statuses = [busy, busy]
  void again.submitRecharge()
  await clock.pass(2_000)
  expect(prepared).toHaveLength(1)
  void again.submitRecharge()
  await users.saveUser(UserResp.fromJson({ userId: 'bo', token: 'b' }))
  // The order is nobody else's business.
  const asked = requestsOf('order')
  await clock.pass(2_000)
  expect(requestsOf('order')).toBe(asked)
  statuses = [{ orderStatus: 'PAID', availableDiamonds: 60 }]
  await again.submitRecharge()
  expect([prepared.length, users.user.diamonds]).toEqual([2, 60])
  await clock.pass(3_000)
})

test.each<[string, JsonMap | ApiResult<unknown>, number]>([
  ['at once when the order is closed', { orderStatus: 'CLOSED' }, 0],
  ['once the balance must tell of it when the order never does', busy, 15_000],
  ['once the balance must tell of it when the order stays open', { orderStatus: 'WAIT_PAY' }, 15_000],
])('who has not paid, although it looked so, can pay %s', async (_, status, freeAfter) => {
  statuses = [busy]
  const logic = await start()
  await logic.submitRecharge()
  statuses = Array(20).fill(status)
  if (freeAfter > 0) {
    void logic.submitRecharge()
    await clock.pass(freeAfter)
    expect(prepared).toHaveLength(1)
  }
  void logic.submitRecharge()
  await clock.pass(15_000)
  expect(prepared).toHaveLength(2)
  // It may still come, and isn't paid on top of that.
  const ids = new Set(prepared.map(({ clientRequestId }) => clientRequestId))
  expect(ids.size).toBe(freeAfter > 0 ? 1 : 2)
})

test('on a line that takes 20 seconds for an answer the diamonds show with the first one, and the looks end', async () => {
  statuses = [busy]
  const logic = await start()
  http.on('GET /api/v1/wallet/diamond/info', async () => {
    await new Promise<void>((done) => clock.after(20_000, done))
    return { ...page, availableDiamonds: 65 }
  })
  await logic.submitRecharge()
  await clock.pass(20_000)
  expect(logic.availableDiamonds).toBe(65)
  await clock.pass(40_000)
  expect([logic.availableDiamonds, clock.pendingCount]).toEqual([65, 0])
})

test('who has left the wallet, and who is back there before the diamonds are, sees them as well', async () => {
  statuses = [busy]
  const left = await start()
  await left.submitRecharge()
  left.close()
  const again = await start()
  expect(again.availableDiamonds).toBe(5)
  const arrive = http.late('GET /api/v1/wallet/diamond/info', () => page)
  const early = await start()
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 65 }))
  await clock.pass(3_000)
  arrive()
  await settle()
  expect([again.availableDiamonds, early.availableDiamonds, users.user.diamonds]).toEqual([65, 65, 65])
  // Nobody asks for somebody who has signed out.
  await users.saveUser(UserResp.fromJson({}))
  const asked = requestsOf('info')
  await clock.pass(15_000)
  expect(requestsOf('info')).toBe(asked)
})

test('diamonds that came while the phone slept show although the last answer is from before', async () => {
  statuses = [new ApiResult(500, null, '忙')]
  const logic = await start()
  await logic.submitRecharge()
  let answer = () => {}
  const before = new Promise<unknown>((done) => {
    answer = () => done({ ...page, availableDiamonds: 5 })
  })
  http.on('GET /api/v1/wallet/diamond/info', () => before)
  await clock.pass(3_000)
  clock.leap(60_000)
  answer()
  await clock.pass(0)
  http.on('GET /api/v1/wallet/diamond/info', () => ({ ...page, availableDiamonds: 65 }))
  await clock.pass(3_000)
  expect(logic.availableDiamonds).toBe(65)
})

test('who signs in meanwhile gets neither the diamonds nor the news', async () => {
  const logic = await start()
  void logic.submitRecharge()
  await clock.pass(500)
  await users.saveUser(UserResp.fromJson({ userId: 'bo', token: 'b', diamonds: 1 }))
  statuses = [{ orderStatus: 'PAID', availableDiamonds: 65 }]
  await clock.pass(1_000)
  expect([users.user.diamonds, toasts]).toEqual([1, []])
})

test('who leaves while the order is made isn’t taken to the payment app', async () => {
  const logic = await start()
  const submitted = logic.submitRecharge()
  logic.close()
  await submitted
  expect([prepared.length, pay.mock.calls.length, toasts]).toEqual([1, 0, []])
})

test('what can’t be bought is refused before an order is made', async () => {
  const limited = { rechargeLimit: { remainingDiamond: 59, limitTip: '今日已满' } }
  const logic = await start({ info: { ...page, ...limited } })
  await logic.submitRecharge()
  logic.selectProduct('bare')
  await logic.submitRecharge()
  users.user = UserResp.fromJson({ userId: 'ann', token: 't', banInfo: { banRecharge: true } })
  await logic.submitRecharge()
  expect(toasts).toEqual(['今日已满', '请选择支付方式', '当前账号暂不可充值'])
  expect([prepared, logic.submitButtonText]).toEqual([[], '当前不可充值'])
})

const receipt: DiamondAppleIapPurchaseResult = {
  status: 'purchased',
  productId: 'com.p1',
  transactionId: 't1',
  originalTransactionId: '',
  signedTransactionInfo: 'signed',
  receiptData: '',
  environment: '',
  appAccountToken: '',
  message: '',
  purchaseDetails: {
    purchaseId: 't1',
    productId: 'com.p1',
    transactionDate: '',
    localVerificationData: '',
    isAwaitingFinish: true,
  },
}

test('an App Store purchase is confirmed, at the second try if need be, and finished once', async () => {
  const finish = vi.fn(async () => {})
  const appleIapGateway = new DiamondAppleIapPaymentGateway({ finish })
  const info = {
    ...page,
    defaultPayType: 'APPLE_IAP',
    rechargeProducts: [{ ...tier, appleProductId: 'com.p1', paymentRoutes: [apple] }],
  }
  const logic = await start({ info, appleIapGateway })
  expect([logic.submitButtonText, logic.canSubmit]).toEqual(['当前设备不可用', false])
  await logic.submitRecharge()
  expect(toasts.at(-1)).toBe('Apple 支付仅支持 iOS 设备')

  const confirmed: JsonMap[] = []
  http.on('POST /api/v1/wallet/diamond/recharge/apple/confirm', ({ body }) => {
    confirmed.push(body)
    return confirmed.length === 1 ? new ApiResult(500, null, '忙') : {}
  })
  const purchase = vi.spyOn(appleIapGateway, 'purchase').mockResolvedValue(receipt)
  for (const availableDiamonds of [65, 125]) {
    statuses = [{ orderStatus: 'PAID', availableDiamonds }]
    void logic.submitRecharge()
    await clock.pass(600)
    expect([users.user.diamonds, toasts.at(-1)]).toEqual([availableDiamonds, '充值成功'])
  }
  expect(purchase).toHaveBeenCalledWith('com.p1', prepared[1]?.clientRequestId)
  expect(confirmed).toHaveLength(3)
  expect(confirmed[0]).toEqual({
    orderId: 'o',
    routeId: 'i',
    appleProductId: 'com.p1',
    transactionId: 't1',
    originalTransactionId: 't1',
    signedTransactionInfo: 'signed',
  })
  expect(finish).toHaveBeenCalledOnce()
  // What the store hasn't decided is gone on with, or it would be paid twice.
  purchase.mockResolvedValue({ ...receipt, status: 'pending' })
  for (const _ of '12') await logic.submitRecharge()
  const [earlier, later] = prepared.slice(-2)
  expect(later?.clientRequestId).toBe(earlier?.clientRequestId)
  purchase.mockResolvedValue({ ...receipt, signedTransactionInfo: ' ' })
  await logic.submitRecharge()
  expect(toasts.at(-1)).toBe('Apple 支付凭证缺失，请稍后重试')
  await clock.pass(2_000)
})
