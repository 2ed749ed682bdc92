import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { type FakeCall, FakeHttp } from '../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { OrderConfirmRouteArgs, OrderConfirmServiceOption } from '../../model/order/order_confirm_route_args'
import { HttpError } from '../../platform/http/http_engine'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { OrderConfirmLogic } from './order_confirm_logic'

const navigator = noteOpenedPages()

const option = { companionSkillId: 's1', serviceItemId: 'i1', priceText: '30 钻/局' }
const other = { companionSkillId: 's2', serviceItemId: 'i2' }

/** What the back end says that an order costs: 30 a unit. */
const priceOf = ({ body }: FakeCall): JsonMap => ({
  ...body,
  skillName: '云峡争锋',
  payableAmountDiamond: 30 * Number(body.quantity),
  balanceEnough: true,
})

let http = new FakeHttp()
let preferences = memoryPreferences()
let quotes: ((answer?: unknown) => void)[] = []
const created: JsonMap[] = []
let create: (call: FakeCall) => unknown = () => ({ orderId: '7' })

beforeEach(() => {
  vi.clearAllMocks()
  preferences = memoryPreferences()
  quotes = []
  created.length = 0
  create = () => ({ orderId: '7' })
  http = new FakeHttp()
    .on(
      'POST /api/v1/service-orders/quote',
      (call) => new Promise((done) => quotes.push((answer) => done(answer ?? priceOf(call)))),
    )
    .on('POST /api/v1/service-orders', (call) => {
      created.push(call.body)
      return create(call)
    })
})

async function answer(at: number, reply?: unknown): Promise<void> {
  await settle()
  quotes[at]?.(reply)
  await settle()
}

async function start(args: object = { serviceOptions: [option, other] }): Promise<OrderConfirmLogic> {
  const parsed = OrderConfirmRouteArgs.tryParse({ companionUserId: 'c', ...option, ...args })
  const logic = new OrderConfirmLogic(parsed!, {
    api: new ApiClient(http),
    users: { userId: 'u' },
    preferences,
  })
  logic.open()
  await answer(0)
  return logic
}

const refused = new ApiResult(500, null, '系统繁忙')

test('the newest quote wins, whatever the others answer and when', async () => {
  const logic = await start()
  void logic.changeQuantity(2)
  void logic.changeQuantity(3)
  await answer(2)
  expect([logic.quote?.payableAmountDiamond, logic.canOrder]).toEqual([90, true])
  await answer(1, refused)
  expect([logic.quote?.payableAmountDiamond, logic.canOrder]).toEqual([90, true])

  void logic.changeQuantity(4)
  void logic.changeQuantity(5)
  await answer(3)
  expect([logic.quote?.payableAmountDiamond, logic.canOrder]).toEqual([90, false])
  await answer(4)
  expect(logic.quote?.payableAmountDiamond).toBe(150)
})

test('after a failed quote nothing is ordered at the old price', async () => {
  const logic = await start()
  void logic.changeQuantity(2)
  await answer(1, refused)
  expect([logic.viewStateError?.message, logic.canOrder]).toEqual(['系统繁忙', false])
  await logic.tapPrimaryButton()
  expect(created).toEqual([])
  void logic.loadQuote()
  await answer(2)
  await logic.tapPrimaryButton()
  expect(created).toMatchObject([{ quantity: 2 }])
})

test.each([[undefined], ['5.00'], [null]])(
  'a quote that says %j for its price is refused, and nothing is ordered',
  async (payableAmountDiamond) => {
    const logic = await start()
    void logic.changeQuantity(2)
    await answer(1, { payableAmountDiamond, quantity: 2, balanceEnough: true })
    await logic.tapPrimaryButton()
    expect([logic.isError, logic.canOrder, created]).toEqual([true, false, []])
  },
)

test('an order is paid once: after two taps, and after an answer that got lost', async () => {
  const logic = await start()
  create = () => {
    throw new HttpError('receiveTimeout')
  }
  await Promise.all([logic.tapPrimaryButton(), logic.tapPrimaryButton()])
  expect([created.length, logic.canOrder]).toEqual([1, true])
  expect(toasts).toHaveLength(1)

  // A change that is taken back makes it no other order.
  void logic.chooseCoupon('k')
  await answer(1)
  void logic.chooseCoupon(undefined)
  await answer(2)
  create = () => ({ orderId: '7', message: ' ' })
  await logic.tapPrimaryButton()
  expect(created[1]).toEqual(created[0])
  expect(created[0]?.clientRequestId).toMatch(/^direct_s1_i1_1_none_\d{16}$/)
  expect(toasts.at(-1)).toBe('下单成功')
  expect(navigator.replace).toHaveBeenCalledWith('/orders/detail', { serviceOrderId: '7' }, undefined)

  void logic.changeQuantity(2)
  await answer(3)
  await logic.tapPrimaryButton()
  expect(created[2]?.clientRequestId).not.toBe(created[0]?.clientRequestId)
})

test('an order has the id of its price: a refused one keeps it, and the next price brings another', async () => {
  const logic = await start()
  create = () => new ApiResult(409, null, '陪玩师暂不接单，请稍后再试')
  await logic.tapPrimaryButton()
  await logic.tapPrimaryButton()
  void logic.loadQuote()
  await answer(1)
  await logic.tapPrimaryButton()
  const ids = created.map(({ clientRequestId }) => clientRequestId)
  expect(ids.map((id) => ids.indexOf(id))).toEqual([0, 0, 2])
})

test('who has been led to the order whose answer was lost gets another one with the next', async () => {
  create = ({ body }) => {
    const createTime = new Date().toISOString()
    http.on('GET /api/v1/service-orders', () => ({ items: [{ ...body, id: '7', createTime }] }))
    throw new HttpError('receiveTimeout')
  }
  const logic = await start()
  await logic.tapPrimaryButton()
  expect(toasts).toEqual(['下单成功'])
  expect(navigator.replace).toHaveBeenCalledWith('/orders/detail', { serviceOrderId: '7' }, undefined)
  logic.close()
  quotes = []
  await (await start()).tapPrimaryButton()
  expect(created[1]?.clientRequestId).not.toBe(created[0]?.clientRequestId)
})

test('who leaves while the order is on its way, and orders the same again, pays once', async () => {
  let arrive = () => {}
  create = () => new Promise((done) => (arrive = () => done({ orderId: '7' })))
  const left = await start()
  void left.tapPrimaryButton()
  await settle()
  left.close()
  quotes = []
  const logic = await start()
  void logic.tapPrimaryButton()
  await settle()
  arrive()
  await settle()
  expect([created.length, logic.isCreating]).toEqual([1, false])
})

test('an order whose answer was lost may have taken its coupon along: the same one with another or none is no other', async () => {
  create = () => {
    throw new HttpError('receiveTimeout')
  }
  for (const [at, coupon] of ['k', undefined, 'k', 'other'].entries()) {
    quotes = []
    const logic = await start()
    void logic.chooseCoupon(coupon)
    await answer(1)
    await logic.tapPrimaryButton()
    logic.close()
    expect(created).toHaveLength(at + 1)
  }
  const ids = created.map(({ clientRequestId }) => clientRequestId)
  expect(ids.map((id) => ids.indexOf(id))).toEqual([0, 0, 0, 0])
})

test('while nobody can say whether an order without an answer is there, no other one is paid on top of it', async () => {
  const lose = () => {
    throw new HttpError('receiveTimeout')
  }
  create = lose
  http.on('GET /api/v1/service-orders', lose)
  const logic = await start()
  await logic.tapPrimaryButton()
  void logic.changeQuantity(2)
  await answer(1)
  await logic.tapPrimaryButton()
  expect([created.length, toasts.at(-1)]).toEqual([1, '请求超时，请稍后重试'])
  http.on('GET /api/v1/service-orders', () => ({ items: [] }))
  await logic.tapPrimaryButton()
  expect(created).toMatchObject([{ quantity: 1 }, { quantity: 2 }])
})

test.each([
  ['CANCELED', [0, 0, 2]],
  ['WAIT_ACCEPT', [0, 0]],
  ['A_NEWER_STATUS', [0, 0]],
])('an order whose answer was lost, and that is %s by then, goes out as %j', async (orderStatus, sent) => {
  const logic = await start()
  create = () => {
    throw new HttpError('receiveTimeout')
  }
  await logic.tapPrimaryButton()
  const ids = () => created.map(({ clientRequestId }) => clientRequestId)
  create = () => ({ orderId: ids().length, orderStatus: ids().length === 2 ? orderStatus : 'WAIT_ACCEPT' })
  await logic.tapPrimaryButton()
  expect(ids().map((id) => ids().indexOf(id))).toEqual(sent)
  const serviceOrderId = String(sent.length)
  expect(navigator.replace).toHaveBeenCalledWith('/orders/detail', { serviceOrderId }, undefined)
})

test('a coupon stays for another quantity, and goes with the service', async () => {
  const logic = await start()
  void logic.chooseCoupon(' k ')
  await answer(1)
  void logic.changeQuantity(2)
  await answer(2)
  expect(logic.quote).toMatchObject({ quantity: 2 })
  expect(logic.selectedCouponId).toBe('k')

  await logic.selectService(OrderConfirmServiceOption.fromJson(option))
  await logic.changeQuantity(2)
  await logic.selectService(OrderConfirmServiceOption.fromJson({ ...other, canOrder: false }))
  expect(toasts).toContain('该服务暂不可下单')
  expect(quotes).toHaveLength(3)
  void logic.selectService(OrderConfirmServiceOption.fromJson(other))
  await answer(3)
  expect([logic.selectedCouponId, logic.selectedServiceOption?.serviceItemId]).toEqual([undefined, 'i2'])
  await logic.tapPrimaryButton()
  expect(created[0]).not.toHaveProperty('selectedCouponId')
})

test('who comes with nothing but ids learns the companion and the other services from the space', async () => {
  http.on('GET /api/v1/users/c/space', () => ({
    profile: { userId: 'c', nickname: '星野', avatarUrl: 'a.webp' },
    companion: {
      skills: [
        {
          companionSkillId: 's1',
          skillName: '云峡争锋',
          acceptOrderStatus: 'AVAILABLE',
          serviceItems: [{ id: 'i1' }, { id: 'i3' }],
        },
      ],
    },
  }))
  const logic = await start({})
  await settle()
  expect([logic.companion.displayName, logic.displaySkillName]).toEqual(['星野', '云峡争锋'])
  expect(logic.serviceOptions.map(({ serviceItemId }) => serviceItemId)).toEqual(['i1', 'i3'])
})

test('too few diamonds lead to the wallet, and what was bought there is in the next quote', async () => {
  const logic = await start()
  void logic.loadQuote()
  await answer(1, { payableAmountDiamond: 30, balanceEnough: false, balanceDiamond: 3 })
  await logic.tapPrimaryButton()
  expect(toasts).toContain('钻石余额不足，请先充值')
  void logic.rechargeAndRefresh()
  await answer(2)
  expect(navigator.push).toHaveBeenCalledWith('/wallet/diamond', undefined, undefined)
  expect(logic.quote?.balanceEnough).toBe(true)
  expect(created).toEqual([])
})
