import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'
import { Conversations } from '../im/conversations'
import { SYSTEM } from '../im/message'
import { Diamonds } from '../wallet/diamonds'
import { Checkout } from './checkout'
import { amountFor, type Order, refundableUnits } from './order'

const HOUR = 3_600_000
const root = '/api/v1/service-orders'

let now = Date.UTC(2026, 0, 31, 4)
const backEnd = useBackEnd({ now: () => now })
const { ask } = backEnd
const people = () => residentIds(backEnd.sandbox.service(Accounts))

function place(buyer: string, companionId: string, quantity: number): string {
  const { sandbox } = backEnd
  const [skill] = sandbox.service(Companions).publishedSkillsOf(companionId)
  const serviceItemId = skill?.published.serviceItems[0]?.id ?? ''
  const wish = { companionSkillId: skill?.id ?? '', serviceItemId, quantity, couponId: '' }
  return sandbox.world.transaction(() => sandbox.service(Checkout).place(buyer, wish, '')).id
}
const balance = (userId: string) => backEnd.sandbox.service(Diamonds).balance(userId)
/** A text, or a notice with a button. */
const lastNews = (userId: string) =>
  JSON.stringify(backEnd.sandbox.service(Conversations).history(userId, SYSTEM, 0, 1)[0]?.content)

test('an unanswered refund takes effect by itself, a refused one goes to customer service and then ends in time', () => {
  const [buyer = '', , companion = ''] = people()
  const start = (units = 1) => {
    const orderId = place(buyer, companion, 2)
    ask(companion, 'POST', `${root}/${orderId}/accept`)
    const path = `${root}/${orderId}`
    const reasons = { reason: '其他', description: '说明', evidenceUrls: [] }
    const foreign = { quantity: 1, ...reasons, evidenceUrls: ['http://elsewhere.example/a.png'] }
    expect(ask(buyer, 'POST', `${path}/refunds`, foreign).code).toBe(400)
    const { refund } = ask(buyer, 'POST', `${path}/refunds`, { quantity: units, ...reasons }).data
    return { path, reasons, refundPath: `${path}/refunds/${refund.refundId}`, amount: refund.amountDiamond }
  }
  const ignored = start()
  const refused = start()
  ask(companion, 'POST', `${refused.refundPath}/reject`, refused.reasons)
  expect(lastNews(buyer)).toContain('拒绝了你的退款申请')
  const { refund, actions, displayStatus } = ask(buyer, 'POST', `${refused.refundPath}/support`).data
  expect([refund.supportRequested, actions.canRequestSupport, actions.canRequestRefund]).toEqual([
    true,
    false,
    false,
  ])
  // Nor is the buyer asked to confirm what can't be confirmed now.
  expect([displayStatus, ask(companion, 'POST', `${refused.path}/complete-request`).code]).toEqual([
    '客服处理中',
    409,
  ])

  const disputed = start(2)
  const settle = (isGranted: boolean) => {
    const id = disputed.path.slice(root.length + 1)
    return ask('', 'POST', '/api/sandbox/disputes', { id, action: isGranted ? 'grant' : 'refuse' }).code
  }
  expect(settle(true)).toBe(409)
  // A page that is still open may show an earlier refund.
  expect(ask(companion, 'POST', `${disputed.path}/refunds/earlier/approve`).code).toBe(409)
  ask(companion, 'POST', `${disputed.refundPath}/reject`, disputed.reasons)
  ask(buyer, 'POST', `${disputed.refundPath}/support`)
  const small = { quantity: 1, ...disputed.reasons }
  expect(ask(companion, 'POST', `${disputed.path}/refunds`, small).code).toBe(400)
  const before = balance(buyer)
  expect([settle(true), settle(false)]).toEqual([0, 409])
  expect(balance(buyer)).toBe(before + disputed.amount)

  now += 24 * HOUR
  const partly = ask(buyer, 'GET', ignored.path).data
  expect(partly).toMatchObject({
    orderStatus: 'SERVING',
    refund: { refundStatus: 'PARTIAL', processStatus: 'APPROVED' },
  })
  now += 6 * 24 * HOUR
  expect(ask(buyer, 'GET', refused.path).data.orderStatus).toBe('COMPLETED')
  expect(lastNews(buyer)).toMatch(/说说你的感受.*去评价/)
  now += 24 * HOUR
  expect(ask(buyer, 'GET', ignored.path).data).toMatchObject({
    orderStatus: 'COMPLETED',
    actions: { canWriteBuyerReview: false },
  })
  expect(lastNews(buyer)).toMatch(/已自动完成。.*查看订单/)
})

test('who got some money back can ask for the rest, and confirms nothing while customer service decides', () => {
  const [buyer = '', , , , companion = ''] = people()
  const orderId = place(buyer, companion, 3)
  const path = `${root}/${orderId}`
  const reasons = { reason: '其他', description: '说明' }
  const act = (as: string, action: string, body = {}) => ask(as, 'POST', `${path}${action}`, body)
  const refund = (answer: string) => {
    const { refundId } = act(buyer, '/refunds', { quantity: 1, ...reasons }).data.refund
    return act(companion, `/refunds/${refundId}/${answer}`, reasons).data
  }
  const allowed = () => {
    const { canRequestRefund, canRequestSupport, canConfirmComplete } = ask(buyer, 'GET', path).data.actions
    return { canRequestRefund, canRequestSupport, canConfirmComplete }
  }
  act(companion, '/accept')
  refund('approve')
  act(companion, '/complete-request')
  expect(lastNews(buyer)).toMatch(/申请退款.*"\/orders\/center"/)
  expect(allowed()).toEqual({ canRequestRefund: true, canRequestSupport: false, canConfirmComplete: true })
  const { refundId } = refund('reject').refund
  expect(allowed()).toEqual({ canRequestRefund: false, canRequestSupport: true, canConfirmComplete: true })
  act(buyer, `/refunds/${refundId}/support`)
  expect(allowed()).toEqual({ canRequestRefund: false, canRequestSupport: false, canConfirmComplete: false })
  expect(act(buyer, '/confirm-complete').code).toBe(409)

  // Customer service has decided about that unit, and about no other one.
  ask('', 'POST', '/api/sandbox/disputes', { id: orderId, action: 'refuse' })
  expect(allowed()).toEqual({ canRequestRefund: true, canRequestSupport: false, canConfirmComplete: true })
  const refundable = () => ask(buyer, 'GET', path).data.order.remainingRefundQuantity
  expect(refundable()).toBe(1)
  // When the companion gives that unit back after all, the other one can still be asked for.
  act(companion, '/refunds', { quantity: 1, ...reasons })
  expect(refundable()).toBe(1)
  expect(act(buyer, '/refunds', { quantity: 2, ...reasons }).code).toBe(400)
  const last = refund('reject').refund
  act(buyer, `/refunds/${last.refundId}/support`)
  ask('', 'POST', '/api/sandbox/disputes', { id: orderId, action: 'refuse' })
  expect(allowed()).toEqual({ canRequestRefund: false, canRequestSupport: false, canConfirmComplete: true })
})

test('free units can’t be given back, and take nothing off what the others are worth', () => {
  const [buyer = '', , , , , companion = ''] = people()
  const companions = backEnd.sandbox.service(Companions)
  const [skill] = companions.publishedSkillsOf(companion)
  const published = { ...skill!.published, bonusRules: [{ reachCount: 3, giftCount: 1 }] }
  backEnd.sandbox.world.transaction(() => companions.setSkill({ ...skill!, published }))
  const before = balance(buyer)
  const path = `${root}/${place(buyer, companion, 3)}`
  const price = before - balance(buyer)
  ask(companion, 'POST', `${path}/accept`)
  const giveBack = (quantity: number) =>
    ask(companion, 'POST', `${path}/refunds`, { quantity, reason: '其他' })
  // The app reckons with these what a refund brings.
  expect(ask(buyer, 'GET', path).data.order).toMatchObject({
    totalServiceQuantity: 3,
    remainingRefundQuantity: 3,
  })
  expect(giveBack(4).code).toBe(400)
  expect(giveBack(1).data.refund.amountDiamond).toBe(Math.round(price / 3))
  expect([giveBack(2).data.orderStatus, balance(buyer)]).toEqual(['REFUNDED', before])
})

test.each([
  [1, 22],
  [2, 44],
  [3, 65],
])(
  'an older order that gave %i of 3 + 1 units back for %i of 87 diamonds gives the rest, too',
  (units, amount) => {
    const refunds = [{ units, amount, status: 'APPROVED' }]
    const order = { buyerId: 'ann', quantity: 3, bonusQuantity: 1, payable: 87, refunds } as unknown as Order
    const left = refundableUnits(order, 'ann')
    expect([left, amountFor(order, left)]).toEqual([4 - units, 87 - amount])
  },
)

test('a companion finds the order that was cancelled, also while they are a player', () => {
  const [buyer = '', , , companion = ''] = people()
  ask(buyer, 'POST', `${root}/${place(buyer, companion, 1)}/cancel`, { reason: '不想要了' })
  expect(lastNews(companion)).toMatch(/取消了.*"\/orders\/detail"/)
})
