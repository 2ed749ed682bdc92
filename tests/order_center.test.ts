import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { Companions } from '../sandbox/companions/companions'
import { Checkout } from '../sandbox/orders/checkout'
import { Orders } from '../sandbox/orders/orders'
import { Diamonds } from '../sandbox/wallet/diamonds'
import type * as Chat from './inside/chat'
import { atRest } from './support/at_rest'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { inside, openLink, openPage } from './support/inside'
import { takesTapsAtOnce } from './support/takes_taps_at_once'
import { type Resident, useTown } from './support/town'

const town = useTown()

/** Tries to tap one that takes none yet would scroll to another list. */
const button = (phone: Page, name: string) =>
  phone.getByRole('button', { name, exact: true, disabled: false })

/** Somebody who acts as a companion now. */
async function atWork(): Promise<Resident> {
  const phone = await town.resident()
  town.sandbox.service(Accounts).update(phone.userId, { currentIdentity: 'COMPANION' })
  await inside<typeof Chat>('chat')(phone, ({ users }) => users.refreshCurrentUserFromServer())
  return phone
}

/** Something that can be ordered from a companion. */
function offerOf(userId: string) {
  const [skill] = town.sandbox.service(Companions).publishedSkillsOf(userId)
  const [item] = skill?.published.serviceItems ?? []
  if (!skill || !item) throw new Error('there is nothing to order')
  return { companionSkillId: skill.id, serviceItemId: item.id, quantity: 1, couponId: '' }
}

test('buyer and companion handle an order in their centers, and each sees at once what the other does', async () => {
  const [buyer, companion] = await Promise.all([town.resident(), atWork()])
  await openLink(buyer, '/orders/center')
  await openLink(companion, '/orders/center?initialTab=COMPANION')
  await Promise.all([buyer, companion].map((phone) => phone.getByText('暂无订单').waitFor()))

  const offer = offerOf(companion.userId)
  await openPage(buyer, '/orders/confirm', { companionUserId: companion.userId, ...offer } as never)
  await buyer.tap(at('order_confirm_primary_button'))
  await buyer.waitForSelector(onTop('/orders/detail'))
  // The second half of a double tap comes then.
  const request = takesTapsAtOnce(companion, '[data-key$="_requestComplete"]')
  await button(companion, '立即接单').tap()
  expect(await request).toBe(false)
  await buyer.goBack()
  await buyer.locator(at('order_center_list_mine_all')).getByText('服务中').waitFor()
  await atRest(buyer)
  await button(buyer, '订单详情').tap()
  await buyer.locator(onTop('/orders/detail')).getByText('申请退款').waitFor()
  // It takes the place of the refund, for which the buyer's finger may be on its way.
  const confirm = takesTapsAtOnce(buyer, at('service_order_detail_action_confirm_complete'))
  await button(companion, '发起完成').tap()
  expect(await confirm).toBe(false)
  await buyer.goBack()
  await button(buyer, '确认完成').waitFor()
  await atRest(buyer)
  await button(buyer, '确认完成').tap()
  await buyer.getByRole('dialog').getByRole('button', { name: '确认完成' }).tap()

  await button(companion, '评价玩家').waitFor()
  await button(buyer, '写评价').waitFor()
  await atRest(buyer)
  await button(buyer, '写评价').tap()
  await buyer.fill(at('order_center_review_content'), '下次还找你')
  await buyer.tap(at('order_center_review_confirm'))
  await button(companion, '查看评价').tap()
  await companion.getByText('下次还找你').waitFor()
  await companion.tap(at('order_center_review_detail_close'))
  await buyer.locator(at('order_center_list_mine_all')).getByText('已评价').waitFor()
})

test('of 120 orders few cards exist at a time and none is missing; a new one moves nothing that is looked at', async () => {
  const companion = await atWork()
  const [checkout, orders] = [town.sandbox.service(Checkout), town.sandbox.service(Orders)]
  const buyer = town.sandbox.service(Accounts).create({ nickname: '小北' }).userId
  town.sandbox.service(Diamonds).add(buyer, 100_000)
  const offer = offerOf(companion.userId)
  for (let n = 0; n < 120; n++) {
    const { id } = checkout.place(buyer, offer, `request-${n}`)
    if (n % 20 > 0) orders.cancel(id, buyer, '')
  }
  await openLink(companion, '/orders/center?initialTab=COMPANION')
  await companion.waitForSelector('article')
  const list = `${at('order_center_refresh_companion_all')} > :first-child`
  const seen = await companion.evaluate(async (list) => {
    const scroller = document.querySelector(list)!
    const ids = new Set<string | undefined>()
    let most = 0
    for (const end = performance.now() + 60_000; ids.size < 120 && performance.now() < end; ) {
      const cards = [...scroller.querySelectorAll('article')]
      for (const { dataset } of cards) ids.add(dataset.key)
      most = Math.max(most, cards.length)
      const end = scroller.getBoundingClientRect().bottom
      if (cards.some((card) => card.getBoundingClientRect().bottom > end)) scroller.scrollTop += 400
      await new Promise((done) => requestAnimationFrame(done))
    }
    return { count: ids.size, most }
  }, list)
  expect(seen).toEqual({ count: 120, most: expect.any(Number) })
  expect(seen.most).toBeLessThanOrEqual(40)

  const oldest = companion.locator('article').last()
  const [key, place] = [await oldest.getAttribute('data-key'), await oldest.boundingBox()]
  const height = () => companion.locator(list).evaluate((element) => element.scrollHeight)
  const before = await height()
  checkout.place(buyer, offer, 'one more')
  await expect.poll(height).toBeGreaterThan(before)
  await atRest(companion)
  expect(await companion.locator(at(key ?? '')).boundingBox()).toEqual(place)

  await companion.getByRole('tab', { name: '进行中的订单' }).first().tap()
  const ongoing = companion.locator(at('order_center_list_companion_ongoing'))
  await ongoing.getByText('待接单').first().waitFor()
  expect(await ongoing.getByText('已取消').count()).toBe(0)
  const fingers = await fingersOn(companion)
  await fingers.move([
    [330, 500],
    [40, 500],
  ])
  await companion.getByRole('tab', { name: '完结订单', selected: true }).first().waitFor()
  await companion.getByText('暂无订单').waitFor()
})
