import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'
import { Dice } from '../core/dice'
import { Coupons } from '../coupons/coupons'
import { Conversations } from '../im/conversations'
import { SYSTEM } from '../im/message'
import { Diamonds } from '../wallet/diamonds'
import { Income } from '../wallet/income'
import { sumOf } from '../wallet/ledger'
import { type Order, unitsLeft } from './order'
import { Orders } from './orders'

const HOUR = 3_600_000
const root = '/api/v1/service-orders'

let now = Date.UTC(2026, 0, 31, 4)
const backEnd = useBackEnd({ now: () => now })
let people: readonly string[] = []
beforeAll(() => {
  people = residentIds(backEnd.sandbox.service(Accounts))
})

const { ask } = backEnd

const service = (companionId: string, at = 0) => {
  const [skill] = backEnd.sandbox.service(Companions).publishedSkillsOf(companionId)
  const items = skill?.published.serviceItems ?? []
  const item = items[at % items.length]
  if (!skill || !item) throw new Error(`${companionId} offers nothing`)
  return { skill, item, wish: { companionSkillId: skill.id, serviceItemId: item.id } }
}
const balance = (userId: string) => backEnd.sandbox.service(Diamonds).balance(userId)
/** A text, or a notice with a button. */
const lastNews = (userId: string) =>
  JSON.stringify(backEnd.sandbox.service(Conversations).history(userId, SYSTEM, 0, 1)[0]?.content)

let requests = 0
const place = (buyer: string, companion: string, more: object = {}) =>
  ask(buyer, 'POST', root, {
    ...service(companion).wish,
    quantity: 1,
    clientRequestId: `request-${++requests}`,
    ...more,
  })

test('from the price to the review: both sides see each step, and the companion earns what the buyer paid', () => {
  const [buyer = '', companion = ''] = people
  const { skill, wish } = service(companion)
  const before = [balance(buyer), backEnd.sandbox.service(Income).balance(companion)]
  const { payableAmountDiamond: price } = ask(buyer, 'POST', `${root}/quote`, { ...wish, quantity: 2 }).data
  const { orderId, payableAmountDiamond } = place(buyer, companion, { quantity: 2 }).data
  expect([payableAmountDiamond, balance(buyer)]).toEqual([price, (before[0] ?? 0) - price])
  expect(lastNews(companion)).toContain('请在24小时内接单')

  const act = (as: string, path: string, body?: object) => ask(as, 'POST', `${root}/${orderId}${path}`, body)
  expect(act(buyer, '/accept').code).toBe(409)
  expect(act(companion, '/accept').data).toMatchObject({
    orderStatus: 'SERVING',
    actions: { canRequestComplete: true },
  })
  expect(lastNews(buyer)).toContain('已接单')
  expect(act(buyer, '/confirm-complete').code).toBe(409)
  act(companion, '/complete-request')
  expect(lastNews(buyer)).toMatch(/确认完成.*申请退款/)
  const orders = skill.orderCount
  expect(act(buyer, '/confirm-complete').data.actions.canWriteBuyerReview).toBe(true)
  expect(backEnd.sandbox.service(Companions).findSkill(skill.id)?.orderCount).toBe(orders + 1)
  expect(backEnd.sandbox.service(Income).balance(companion)).toBe((before[1] ?? 0) + price * 7)

  const opinion = { rating: 4, content: '很会带人', tags: ['有耐心'] }
  expect(act(buyer, '/reviews', opinion).data.buyerReview).toMatchObject({ ...opinion, canEditOnce: true })
  expect(act(buyer, '/reviews', opinion).code).toBe(409)
  expect(lastNews(companion)).toContain('评价了你')
  const edit = () => ask(buyer, 'PUT', `${root}/${orderId}/reviews/buyer`, { ...opinion, rating: 5 })
  expect(edit().data.buyerReview).toMatchObject({ rating: 5, canEditOnce: false })
  expect(edit().code).toBe(409)
  const space = ask(buyer, 'GET', `/api/v1/users/${companion}/space`).data
  expect(space.reviewWall.items[0]).toMatchObject({ id: orderId, score: 5, content: '很会带人' })
  expect(ask(people[2] ?? '', 'GET', `${root}/${orderId}`).code).toBe(404)
})

test('a price has the free units and one discount: the coupon that was chosen, or else the first order’s', () => {
  const [buyer = '', , , companion = ''] = people
  const { skill, item, wish } = service(companion)
  const { world } = backEnd.sandbox
  const bonusRules = [
    { reachCount: 3, giftCount: 1 },
    { reachCount: 5, giftCount: 2 },
  ]
  const published = { ...skill.published, bonusRules, firstOrderDiscount: 3 }
  world.transaction(() => backEnd.sandbox.service(Companions).setSkill({ ...skill, published }))
  const quote = (more: object) => ask(buyer, 'POST', `${root}/quote`, { ...wish, quantity: 1, ...more }).data
  const origin = item.unitPrice * 6

  const first = quote({ quantity: 6 })
  expect(first).toMatchObject({
    totalServiceQuantity: 8,
    discountType: 'FIRST_ORDER',
    payableAmountDiamond: origin - 3,
  })
  const { availableCoupons, unavailableCoupons } = first.couponPreview
  expect(unavailableCoupons.length).toBeGreaterThan(0)
  const chosen = availableCoupons.at(-1)
  expect(quote({ quantity: 6, selectedCouponId: chosen.id })).toMatchObject({
    discountType: 'COUPON',
    firstOrderDiscountAmountDiamond: 0,
    payableAmountDiamond: origin - chosen.discountAmountDiamond,
  })
  expect(quote({ selectedCouponId: unavailableCoupons[0].id }).discountType).toBe('FIRST_ORDER')
  expect(quote({ quantity: 1e9 }).quantity).toBe(99)

  // The companion asks for more while the buyer looks at the old price.
  quote({ quantity: 2 })
  const dearer = { ...published, serviceItems: [{ ...item, unitPrice: item.unitPrice + 1 }] }
  world.transaction(() => backEnd.sandbox.service(Companions).setSkill({ ...skill, published: dearer }))
  expect(place(buyer, companion, { quantity: 2 }).code).toBe(409)
  quote({ quantity: 2 })
  expect(place(buyer, companion, { quantity: 2 }).code).toBe(0)
  expect(lastNews(companion)).not.toContain('满赠')
  expect(quote({}).discountType).toBe('NONE')

  // What was promised stands in the order, for both.
  const { orderId } = place(buyer, companion, { quantity: 3 }).data
  expect(lastNews(companion)).toContain('另送1单')
  for (const reader of [buyer, companion])
    expect(ask(reader, 'GET', `${root}/${orderId}`).data.timeline[0].description).toContain('另送1单')
})

test('who can’t order pays nothing', () => {
  const [buyer = '', companion = ''] = people
  const before = balance(buyer)
  expect(place(buyer, buyer).code).toBe(400)
  expect(place(buyer, companion, { serviceItemId: 'none' }).code).toBe(404)
  ask(companion, 'POST', `/api/v1/social/blacklist/${buyer}`)
  expect(place(buyer, companion).code).toBe(403)
  ask(companion, 'DELETE', `/api/v1/social/blacklist/${buyer}`)
  expect(place('a poor guest', companion).code).toBe(402)
  expect(balance(buyer)).toBe(before)
})

test('hundreds of orders with lost answers, double taps, refunds and deadlines: every sum is right', () => {
  const { sandbox } = backEnd
  const orders = sandbox.service(Orders)
  const [diamonds, income] = [sandbox.service(Diamonds), sandbox.service(Income)]
  const coupons = sandbox.service(Coupons)
  const dice = new Dice(3)
  const crowd = people.slice(10, 22)
  const placed: { id: string; buyer: string; companion: string }[] = []

  /** What can be asked for, and the flags that say whether it is allowed. */
  const moves = [
    ['accept', 'canAccept'],
    ['cancel', 'canCancel'],
    ['complete-request', 'canRequestComplete'],
    ['confirm-complete', 'canConfirmComplete'],
    ['refunds', 'canRequestRefund'],
    ['refunds/:refund/approve', 'canApproveRefund'],
    ['refunds/:refund/reject', 'canRejectRefund'],
    ['refunds/:refund/support', 'canRequestSupport'],
    ['reviews', 'canWriteBuyerReview', 'canWriteCompanionReview'],
  ] as const

  const order = () => {
    const [buyer, companion] = dice.shuffle(crowd) as [string, string]
    const free = coupons.of(buyer).filter((coupon) => coupons.statusOf(coupon) === 'AVAILABLE')
    const wish = {
      ...service(companion, dice.roll(0, 9)).wish,
      quantity: dice.roll(1, 6),
      selectedCouponId: dice.pick([undefined, free[0]?.id]),
      clientRequestId: `random-${++requests}`,
    }
    const { payableAmountDiamond: price } = ask(buyer, 'POST', `${root}/quote`, wish).data
    const before = balance(buyer)
    // An answer is lost, or the button tapped twice.
    const answers = Array.from({ length: dice.roll(1, 3) }, () => ask(buyer, 'POST', root, wish))
    const { code, data } = answers[0] ?? {}
    expect(answers.every((answer) => answer.code === code && answer.data?.orderId === data?.orderId)).toBe(
      true,
    )
    expect([code, balance(buyer)]).toEqual(before < price ? [402, before] : [0, before - price])
    if (code === 0) placed.push({ id: data.orderId, buyer, companion })
    else diamonds.add(buyer, 2000)
  }

  const move = () => {
    const some = placed[dice.roll(Math.max(0, placed.length - 60), placed.length - 1)]
    if (!some) return
    const as = dice.pick([some.buyer, some.companion])
    const { actions, refund, order: row } = ask(as, 'GET', `${root}/${some.id}`).data
    const isAllowed = ([, ...flags]: readonly string[]) => flags.some((flag) => actions[flag])
    const allowed = moves.filter(isAllowed)
    const next = dice.pick(dice.roll(0, 2) > 0 && allowed.length > 0 ? allowed : moves)
    const [path] = next
    const url = `${root}/${some.id}/${path.replace(':refund', refund.refundId ?? 'none')}`
    const left = Math.max(1, row.remainingRefundQuantity)
    const quantity = Math.min(left, dice.pick([refund.supportRequested ? refund.quantity : 1, left]))
    const body = { quantity, reason: '其他', description: '说明' }
    expect([url, ask(as, 'POST', url, body).code]).toEqual([url, isAllowed(next) ? 0 : 409])
    // The second tap comes too late, except where one refund may follow another.
    if (path !== 'refunds') expect([url, ask(as, 'POST', url, body).code]).toEqual([url, 409])
  }

  while (placed.length < 400) {
    order()
    for (let moved = dice.roll(0, 12); moved > 0; moved--) move()
    now += dice.pick([1000, 60_000, HOUR, HOUR])
  }
  // Time ends what nobody has ended.
  for (let week = 0; week < 3; week++) {
    now += 8 * 24 * HOUR
    orders.keepTime()
  }

  const all = [...new Set(crowd.flatMap((userId) => orders.of(userId, 'buyer')))]
  const ends = (status: Order['status']) => all.filter((each) => each.status === status).length
  for (const status of ['COMPLETED', 'CANCELED', 'EXPIRED', 'REFUNDED'] as const) {
    expect([status, ends(status) > 10]).toEqual([status, true])
  }
  for (const order of all) {
    const { id, buyerId, companionId, payable, status, steps } = order
    const spent = diamonds.entriesFor(id)
    const net = 0 - sumOf(spent)
    expect(spent.every(({ userId }) => userId === buyerId)).toBe(true)
    expect(spent.filter(({ type }) => type === 'SPEND').map(({ amount }) => -amount)).toEqual(
      payable > 0 ? [payable] : [],
    )
    if (['CANCELED', 'EXPIRED', 'REFUNDED'].includes(status)) expect([id, net]).toEqual([id, 0])
    expect(net).toBeGreaterThanOrEqual(0)
    // The platform pays for what its coupons take off.
    const worth = order.couponId === '' ? net : order.unitPrice * unitsLeft(order)
    const earned = income.entriesFor(id)
    expect(earned.map(({ userId, amount }) => [userId, amount])).toEqual(
      status === 'COMPLETED' && worth > 0 ? [[companionId, worth * 7]] : [],
    )
    const finals = steps.filter(({ code }) => ['COMPLETED', 'CANCELED', 'REFUSED', 'EXPIRED'].includes(code))
    expect(finals.length).toBe(['COMPLETED', 'CANCELED', 'EXPIRED'].includes(status) ? 1 : 0)
  }
  for (const coupon of crowd.flatMap((userId) => coupons.of(userId))) {
    const holders = all.filter(
      ({ couponId, status }) =>
        couponId === coupon.id && !['CANCELED', 'EXPIRED', 'REFUNDED'].includes(status),
    )
    expect(holders.map(({ id }) => id)).toEqual(coupon.orderId === '' ? [] : [coupon.orderId])
  }
})
