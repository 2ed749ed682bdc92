import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'
import { Diamonds } from '../wallet/diamonds'

const root = '/api/v1/service-orders'

let now = Date.UTC(2026, 0, 31, 4)
const backEnd = useBackEnd({ now: () => now })
const { ask } = backEnd
const people = () => residentIds(backEnd.sandbox.service(Accounts))

/** What a companion sells first, and a way to ask another price for it. */
function serviceOf(companionId: string) {
  const companions = backEnd.sandbox.service(Companions)
  const [skill] = companions.publishedSkillsOf(companionId)
  const [item] = skill?.published.serviceItems ?? []
  if (!skill || !item) throw new Error(`${companionId} offers nothing`)
  const setPrice = (unitPrice: number) => {
    const published = { ...skill.published, firstOrderDiscount: 0, serviceItems: [{ ...item, unitPrice }] }
    backEnd.sandbox.world.transaction(() => companions.setSkill({ ...skill, published }))
  }
  return { wish: { companionSkillId: skill.id, serviceItemId: item.id, quantity: 1 }, setPrice }
}

/** As phones make them: with the time in microseconds. */
const newRequestId = () => `direct_1_none_${++now * 1000}`

test('nobody pays another price than the one on the button, whichever window shows it', () => {
  const [buyer = '', companion = ''] = people()
  const { wish, setPrice } = serviceOf(companion)
  const openWindow = () => {
    const { payableAmountDiamond: price } = ask(buyer, 'POST', `${root}/quote`, wish).data
    const clientRequestId = newRequestId()
    now += 60_000
    return { price, order: () => ask(buyer, 'POST', root, { ...wish, clientRequestId }) }
  }
  setPrice(5)
  const [first, second] = [openWindow(), openWindow()]
  setPrice(55)
  const third = openWindow()
  expect([first.price, second.price, third.price]).toEqual([5, 5, 55])
  expect([first.order().code, second.order().code]).toEqual([409, 409])
  expect(third.order().data.payableAmountDiamond).toBe(55)
  setPrice(5)
  expect(first.order().data.payableAmountDiamond).toBe(5)
  expect(openWindow().order().code).toBe(0)
})

test('a phone whose clock is a little behind can order at the price that it has just been told', () => {
  const [buyer = '', , companion = ''] = people()
  const { wish, setPrice } = serviceOf(companion)
  for (const price of [5, 55]) {
    setPrice(price)
    now += 60_000
    ask(buyer, 'POST', `${root}/quote`, wish)
  }
  const clientRequestId = `direct_1_none_${(now - 1000) * 1000}`
  expect(ask(buyer, 'POST', root, { ...wish, clientRequestId }).data.payableAmountDiamond).toBe(55)
})

test.each([1e9, -5, 0, 2.7, 'x', null])(
  'nobody orders %j units, whatever the price list makes of it',
  (quantity) => {
    const [buyer = '', , companion = ''] = people()
    const { wish } = serviceOf(companion)
    const balance = () => backEnd.sandbox.service(Diamonds).balance(buyer)
    const before = balance()
    expect(ask(buyer, 'POST', `${root}/quote`, { ...wish, quantity }).code).toBe(0)
    expect(ask(buyer, 'POST', root, { ...wish, quantity, clientRequestId: newRequestId() }).code).toBe(400)
    expect(balance()).toBe(before)
  },
)
