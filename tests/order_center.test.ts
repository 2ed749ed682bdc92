import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { Companions } from '../sandbox/companions/companions'
import { Checkout } from '../sandbox/orders/checkout'
import { Orders } from '../sandbox/orders/orders'
import { Diamonds } from '../sandbox/wallet/diamonds'
import type * as Chat from './inside/chat'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { inside, openLink, openPage } from './support/inside'
import { useTown } from './support/town'

const town = useTown()

const button = (phone: Page, name: string) => phone.getByRole('button', { name, exact: true })

/** Something that can be ordered from a companion. */
function offerOf(userId: string) {
  const [skill] = town.sandbox.service(Companions).publishedSkillsOf(userId)
  const [item] = skill?.published.serviceItems ?? []
  if (!skill || !item) throw new Error('there is nothing to order')
  return { companionSkillId: skill.id, serviceItemId: item.id, quantity: 1, couponId: '' }
}

test('buyer and companion handle an order in their centers, and each sees at once what the other does', async () => {
  const [buyer, companion] = await Promise.all([town.resident(), town.resident()])
  town.sandbox.service(Accounts).update(companion.userId, { currentIdentity: 'COMPANION' })
  await inside<typeof Chat>('chat')(companion, ({ users }) => users.refreshCurrentUserFromServer())
  await openLink(buyer, '/orders/center')
  await openLink(companion, '/orders/center?initialTab=COMPANION')
  await Promise.all([buyer, companion].map((phone) => phone.getByText('暂无订单').waitFor()))

  const offer = offerOf(companion.userId)
  await openPage(buyer, '/orders/confirm', { companionUserId: companion.userId, ...offer } as never)
  await buyer.tap(at('order_confirm_primary_button'))
  await buyer.waitForSelector(onTop('/orders/detail'))
  await button(companion, '立即接单').tap()
  await buyer.goBack()
  await buyer.locator(at('order_center_list_mine_all')).getByText('服务中').waitFor()
  await button(companion, '发起完成').tap()
  await button(buyer, '确认完成').tap()
  await buyer.getByRole('dialog').getByRole('button', { name: '确认完成' }).tap()

  await button(companion, '评价玩家').waitFor()
  await button(buyer, '写评价').tap()
  await buyer.fill(at('order_center_review_content'), '下次还找你')
  await buyer.tap(at('order_center_review_confirm'))
  await button(companion, '查看评价').tap()
  await companion.getByText('下次还找你').waitFor()
  await companion.tap(at('order_center_review_detail_confirm'))
  await buyer.locator(at('order_center_list_mine_all')).getByText('已评价').waitFor()
})

test('of 120 orders few cards exist at a time and none is missing; taps and fingers lead from list to list', async () => {
  const [buyer, companion] = await Promise.all([town.resident(), town.resident()])
  const [checkout, orders] = [town.sandbox.service(Checkout), town.sandbox.service(Orders)]
  town.sandbox.service(Diamonds).add(buyer.userId, 100_000)
  for (let n = 0; n < 120; n++) {
    const { id } = checkout.place(buyer.userId, offerOf(companion.userId), `request-${n}`)
    if (n % 20 > 0) orders.cancel(id, buyer.userId, '')
  }
  await openLink(buyer, '/orders/center')
  await buyer.waitForSelector('article')
  const seen = await buyer.evaluate(
    async (list) => {
      const scroller = document.querySelector(list)!
      const ids = new Set<string | undefined>()
      let most = 0
      for (let end = 0; end < 40; ) {
        const before = scroller.scrollTop
        scroller.scrollTop += scroller.clientHeight * 0.8
        await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
        const cards = [...scroller.querySelectorAll('article')]
        for (const { dataset } of cards) ids.add(dataset.key)
        most = Math.max(most, cards.length)
        // The next page may be on its way.
        end = scroller.scrollTop === before ? end + 1 : 0
      }
      return { count: ids.size, most }
    },
    `${at('order_center_refresh_mine_all')} > :first-child`,
  )
  expect(seen.count).toBe(120)
  expect(seen.most).toBeLessThanOrEqual(40)

  await buyer.getByRole('tab', { name: '进行中的订单' }).tap()
  const ongoing = buyer.locator(at('order_center_list_mine_ongoing'))
  await ongoing.getByText('待接单').first().waitFor()
  expect(await ongoing.getByText('已取消').count()).toBe(0)
  const fingers = await fingersOn(buyer)
  await fingers.move([
    [330, 500],
    [40, 500],
  ])
  await buyer.getByRole('tab', { name: '完结订单', selected: true }).waitFor()
  await buyer.getByText('暂无订单').waitFor()
})
