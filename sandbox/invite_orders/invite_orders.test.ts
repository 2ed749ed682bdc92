import { beforeEach, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { companionsFor, wishFor } from '../../tests/support/invite_wish'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Coupons } from '../coupons/coupons'
import { Blacklist } from '../im/blacklist'
import { Conversations } from '../im/conversations'
import { SYSTEM } from '../im/message'
import { Diamonds } from '../wallet/diamonds'
import { usualRules } from './invite_order'
import { InviteOrders } from './invite_orders'

const root = '/api/v1/invite-orders'
const orderRoot = '/api/v1/service-orders'
const MINUTE = 60_000

let now = Date.UTC(2026, 0, 31, 4)
const backEnd = useBackEnd({ now: () => now })
const { ask } = backEnd
let publisher = ''
/** They offer "canyon". */
let companions: readonly string[] = []

beforeEach(() => {
  companions = companionsFor(backEnd.sandbox, 'canyon')
  publisher = residentIds(backEnd.sandbox.service(Accounts)).find((id) => !companions.includes(id)) ?? ''
  // Another day, and nothing open from before.
  now += 24 * 60 * MINUTE
  const orders = backEnd.sandbox.service(InviteOrders)
  orders.rules = usualRules
  orders.keepTime()
})

let requests = 0
/** As the app sends it. */
const requestFor = ({ couponId, ...wish } = wishFor('canyon')) => ({
  ...wish,
  useCoupon: couponId !== '',
  selectedCouponId: couponId,
  clientRequestId: `request-${++requests}`,
})
const publish = (changes?: Parameters<typeof wishFor>[1], as = publisher) =>
  ask(as, 'POST', root, requestFor(wishFor('canyon', changes)))
const detail = (as: string, id: string) => ask(as, 'GET', `${root}/${id}`).data
const bid = (as: string, id: string, body: object = { bidType: 'QUICK' }) =>
  ask(as, 'POST', `${root}/${id}/bids`, body)
const balance = (userId = publisher) => backEnd.sandbox.service(Diamonds).balance(userId)
const lastNotice = (userId: string) => {
  const [message] = backEnd.sandbox.service(Conversations).history(userId, SYSTEM, 0, 1)
  // biome-ignore lint/suspicious/noExplicitAny: tests look straight into the message
  return (message?.content as any)?.fields
}

test('from the wish to the service: everybody hears of it, and the price is paid once', () => {
  const [chosen = '', other = ''] = companions
  const before = balance()
  const wish = requestFor(wishFor('canyon', { quantity: 2, remark: '今晚八点' }))
  const { totalDiamondAmount: price } = ask(publisher, 'POST', `${root}/preview`, wish).data
  expect(balance()).toBe(before)
  // The first answer was lost.
  const [{ data }, again] = [ask(publisher, 'POST', root, wish), ask(publisher, 'POST', root, wish)]
  const { orderId: id } = data
  expect([again?.data.orderId, data.frozenDiamondAmount, balance()]).toEqual([id, price, before - price])

  const hall = ask(chosen, 'GET', `${root}/hall`).data.items
  expect(hall).toMatchObject([{ summary: { id, bidCount: 0 }, canBid: true, remainingSeconds: 900 }])
  const { data: first } = bid(chosen, id)
  expect(first).toMatchObject({ companionUserId: chosen, status: 'PENDING' })
  expect(first.message).not.toBe('')
  expect(lastNotice(publisher)).toMatchObject({
    bizType: 'INVITE_ORDER_BID_CREATED',
    button: { path: '/invite-order/detail' },
    extra: { inviteOrderId: id },
  })
  expect(bid(chosen, id).code).toBe(409)
  bid(other, id, { bidType: 'TEXT', message: ' 我来 ' })
  expect(detail(publisher, id).bids.map((each: { message: string }) => each.message)).toEqual([
    first.message,
    '我来',
  ])
  expect(detail(other, id)).toMatchObject({
    bids: [{ message: '我来' }],
    canBid: false,
    summary: { bidCount: 2 },
  })

  expect(ask(other, 'POST', `${root}/${id}/cancel`).code).toBe(404)
  const choose = (as: string) => ask(as, 'POST', `${root}/${id}/select-companion`, { bidId: first.id })
  expect([choose(other).code, choose(publisher).code, choose(publisher).code]).toEqual([404, 0, 409])
  expect(balance()).toBe(before - price)
  const { serviceOrderId, summary } = detail(chosen, id)
  expect(summary.status).toBe('SELECTED')
  expect(lastNotice(chosen)).toMatchObject({
    bizType: 'INVITE_ORDER_BID_SELECTED',
    extra: { inviteOrderId: id, serviceOrderId, requesterUserId: publisher },
  })
  expect(lastNotice(other).extra).toEqual({ inviteOrderId: id, requesterUserId: publisher })
  expect(detail(other, id)).toMatchObject({ myBid: { status: 'REJECTED' }, serviceOrderId: '' })
  expect(ask(other, 'GET', `${root}/hall`).data.items).toEqual([])

  const service = (as: string, path = '') =>
    ask(as, path ? 'POST' : 'GET', `${orderRoot}/${serviceOrderId}${path}`)
  expect(service(chosen).data.order).toMatchObject({
    sourceType: 'INVITE',
    orderStatus: 'SERVING',
    payableAmountDiamond: price,
    sourceInviteOrderId: id,
    remark: '今晚八点',
  })
  service(chosen, '/complete-request')
  service(publisher, '/confirm-complete')
  const completed = ask(publisher, 'POST', `${root}/list`, { statuses: ['COMPLETED'] }).data.items
  expect(completed).toMatchObject([{ id, serviceOrderId }])
})

test('diamonds and coupon come back whole when time runs out or the wish is withdrawn', () => {
  const { sandbox } = backEnd
  const coupons = sandbox.service(Coupons)
  const coupon = coupons.issue(publisher, {
    templateId: 't',
    title: '券',
    couponType: 'NEW_USER',
    discount: 3,
  })
  const couponStatus = () =>
    coupons
      .of(publisher)
      .filter(({ id }) => id === coupon.id)
      .map((each) => coupons.statusOf(each))
  const before = balance()
  const orders = sandbox.service(InviteOrders)
  orders.rules = { ...usualRules, selectTimeoutSeconds: 3 }
  const { orderId, frozenDiamondAmount } = publish({ couponId: coupon.id }).data
  expect([balance(), couponStatus()]).toEqual([before - frozenDiamondAmount, ['LOCKED']])
  expect(publish({ couponId: coupon.id }).code).toBe(409)
  bid(companions[0] ?? '', orderId)
  now += 2999
  expect(detail(publisher, orderId).remainingSeconds).toBe(1)
  now += 1
  // The refusal doesn't bring the order back.
  expect(bid(companions[1] ?? '', orderId).code).toBe(409)
  expect(balance()).toBe(before)
  expect(detail(publisher, orderId)).toMatchObject({ summary: { status: 'EXPIRED' }, remainingSeconds: 0 })
  expect([balance(), couponStatus()]).toEqual([before, ['AVAILABLE']])
  expect(lastNotice(publisher)).toMatchObject({
    content: expect.stringContaining('已退回'),
    extra: { bizType: 'ORDER_STATUS', serviceOrderId: orderId },
  })

  // The app's own tips speak of a ban.
  const config = () => ask(publisher, 'GET', `${root}/form-config`).data
  const ban = '当天不能再发布'
  expect(config().publishTips.items[0]).not.toContain(ban)
  orders.rules = { ...usualRules, sameDayForbidden: true }
  expect([publish().code, config().publishAllowed]).toEqual([403, false])
  expect(config().publishTips.items[0]).toContain(ban)
})

test('time stands still for a coupon while a wish, and then its order, has it', () => {
  const [companion = ''] = companions
  const coupons = backEnd.sandbox.service(Coupons)
  const kind = { templateId: 't', title: '券', couponType: 'NEW_USER', discount: 3 } as const
  const { id: couponId } = coupons.issue(publisher, { ...kind, expireAt: now + 1000 })
  const { orderId } = publish({ couponId }).data
  const { id: bidId } = bid(companion, orderId).data
  now += MINUTE
  const { serviceOrderId } = ask(publisher, 'POST', `${root}/${orderId}/select-companion`, { bidId }).data
  now += 60 * MINUTE
  ask(companion, 'POST', `${orderRoot}/${serviceOrderId}/refunds`, { quantity: 1, reason: '其他' })
  const coupon = coupons.of(publisher).find(({ id }) => id === couponId)
  expect(coupon).toMatchObject({ orderId: '', expireAt: now + 1000 })
})

test('an order ends at the very second that its publisher reads', () => {
  now += 400
  const { orderId } = publish().data
  now = Date.parse(`${detail(publisher, orderId).summary.expireAt}+08:00`)
  expect(detail(publisher, orderId).summary.status).toBe('EXPIRED')
})

test('three withdrawals a day, and those after a long wait for few bids', () => {
  const before = balance()
  const withdraw = (waitMs = 0) => {
    const { orderId } = publish().data
    now += waitMs
    return ask(publisher, 'POST', `${root}/${orderId}/cancel`, { cancelReason: 'OTHER' }).code
  }
  expect([withdraw(), withdraw(8 * MINUTE), withdraw(), withdraw(), withdraw()]).toEqual([0, 0, 0, 0, 409])
  expect(withdraw(8 * MINUTE)).toBe(0)
  now += 15 * MINUTE
  backEnd.sandbox.service(InviteOrders).keepTime()
  expect(balance()).toBe(before)
  now += 24 * 60 * MINUTE
  expect(withdraw()).toBe(0)
})

test('the hall has what fits, page by page', () => {
  const [companion = '', blocked = ''] = companions
  const { gender } = backEnd.sandbox.service(Accounts).find(companion) ?? {}
  const fitting = Array.from({ length: 5 }, () => publish().data.orderId)
  publish({ genderRequirement: gender === 'MALE' ? 'FEMALE' : 'MALE' })
  ask(publisher, 'POST', root, requestFor(wishFor('language')))
  const page = (as: string, cursor = '') => ask(as, 'GET', `${root}/hall?pageSize=2&cursor=${cursor}`).data
  const idsOf = (items: { summary: { id: string } }[]) => items.map(({ summary }) => summary.id)

  const first = page(companion)
  // An order that is withdrawn meanwhile leaves no gap, and a new one makes none appear twice.
  const [gone = ''] = idsOf(first.items.slice(1))
  ask(publisher, 'POST', `${root}/${gone}/cancel`)
  now += 1
  publish()
  const second = page(companion, first.nextCursor)
  const third = page(companion, second.nextCursor)
  expect([...first.items, ...second.items, ...third.items].length).toBe(5)
  expect(new Set(idsOf([...first.items, ...second.items, ...third.items]))).toEqual(new Set(fitting))
  expect([first.hasMore, third.hasMore]).toEqual([true, false])

  backEnd.sandbox.service(Blacklist).set(publisher, blocked, true)
  expect(page(blocked).items).toEqual([])
  expect(bid(blocked, fitting[0]).code).toBe(409)
  backEnd.sandbox.service(Blacklist).set(publisher, blocked, false)
  expect(page(publisher).items[0]).toMatchObject({ summary: { isMine: true }, canBid: false })
})

test('what can’t be had freezes nothing', () => {
  const before = balance()
  const wrong = [
    { priceOptionId: 'tier-1' },
    { quantity: 11 },
    { quantity: 0.5 },
    { remark: '长'.repeat(41) },
    { couponId: 'somebody’s' },
  ]
  expect(wrong.map((changes) => publish(changes).code)).toEqual([404, 400, 400, 400, 409])
  expect(publish({}, 'a poor guest').code).toBe(402)
  expect(balance()).toBe(before)
  const { orderId } = publish().data
  const [companion = ''] = companions
  for (const words of [
    { bidType: 'TEXT', message: ' ' },
    { bidType: 'VOICE', voiceUrl: 'http://elsewhere/a.m4a', voiceDurationSeconds: 9 },
  ])
    expect(bid(companion, orderId, words).code).toBe(400)
})

test('the publisher finds a wish among the orders, and can withdraw it there', () => {
  const { orderId } = publish().data
  const rows = () => ask(publisher, 'GET', `${orderRoot}?primaryTab=MINE&statusFilter=ONGOING`).data.items
  expect(rows()[0]).toMatchObject({
    id: orderId,
    sourceType: 'INVITE',
    orderStatus: 'PUBLISHED',
    companionUserId: '',
    actions: { canCancel: true },
  })
  const { orderStatus, timeline } = ask(publisher, 'POST', `${orderRoot}/${orderId}/cancel`, {
    reason: '其他',
  }).data
  expect([orderStatus, timeline.length]).toEqual(['CANCELED', 2])
  expect(rows()).toEqual([])
  expect(ask(companions[0] ?? '', 'GET', `${orderRoot}/${orderId}`).code).toBe(404)
})
