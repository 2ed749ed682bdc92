import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { Gifts } from '../sandbox/gifts/gifts'
import { InviteOrders } from '../sandbox/invite_orders/invite_orders'
import { Orders } from '../sandbox/orders/orders'
import { Rooms } from '../sandbox/rooms/rooms'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { atRest } from './support/at_rest'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { companionsFor, quickBid, wishFor } from './support/invite_wish'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
let ann: Resident
beforeAll(async () => {
  ann = await town.resident()
})

const textOf = (phone: Page, key: string) => phone.locator(at(key)).textContent()

test('an order counts down, and is gone from the list once a companion was found', async () => {
  const { sandbox } = town
  const [invites, orders] = [sandbox.service(InviteOrders), sandbox.service(Orders)]
  const { id } = invites.publish(ann.userId, wishFor('canyon', { quantity: 2 }), '')
  await ann.tap(at('bottom_tab_约单'))
  const countdown = ann.locator(at(`home_order_countdown_${id}`))
  const first = await countdown.textContent()
  expect(first).toMatch(/^14 : \d\d$/)
  await expect.poll(() => countdown.textContent()).not.toBe(first)

  await ann.tap(at(`home_order_live_card_${id}`))
  await ann.waitForSelector(onTop('/invite-order/detail'))
  const companion = companionsFor(sandbox, 'canyon').find((userId) => userId !== ann.userId) ?? ''
  const bid = invites.bid(id, companion, quickBid)
  const { serviceOrderId } = invites.choose(id, ann.userId, bid.id)
  orders.requestComplete(serviceOrderId, companion)
  orders.confirmComplete(serviceOrderId, ann.userId)
  await ann.goBack()
  await ann.getByText('还没有进行中的约单').waitFor()
  await ann.tap(at('home_order_tab_completed'))
  expect(await textOf(ann, `home_order_completed_price_${id}`)).toBe('12钻/局 x 2')
})

test('the rooms show who sits in them, and lead there', async () => {
  await ann.tap(at('bottom_tab_语音房'))
  const [liveliest] = town.sandbox.service(Rooms).liveliest()
  const card = ann.locator('[data-key^=party_queue_card_]').first()
  await card.getByText(liveliest?.published?.name ?? '').waitFor()
  expect(await card.locator('[data-key^=party_queue_avatar_]').count()).toBe(
    liveliest?.seats.filter(({ userId }) => userId !== '').length,
  )
  await card.tap()
  await ann.waitForSelector(onTop('/live-room'))
  await ann.goBack()
})

/** Taps each row of the mine tab, and tells where it led. */
async function placesOf(phone: Page): Promise<readonly (string | null)[]> {
  const rows = await phone.locator('[data-key^=profile_stat_], [data-key^=profile_menu_]').all()
  const places = []
  for (const row of rows) {
    await row.tap()
    const page = phone.locator('[data-route][data-at=here]:not([data-route="/home"])')
    places.push(await page.getAttribute('data-route'))
    await phone.goBack()
    await phone.waitForSelector(onTop('/home'))
  }
  return places
}

test('the mine tab shows what the user has, as player and as companion, and each row leads somewhere', async () => {
  const bo = await town.newcomer()
  await bo.tap(at('bottom_tab_我的'))
  await expect.poll(() => textOf(bo, 'profile_stat_优惠券')).toBe('优惠券3')
  expect(await placesOf(bo)).toEqual([
    '/wallet/diamond',
    '/coupon',
    '/orders/center',
    '/gift/records',
    '/social/visit-records',
    '/social/follows',
    '/settings/real-name-auth',
    '/decoration/mall',
    '/companion/onboarding/intro',
    '/settings/customer-service',
    '/feedback',
    '/settings',
  ])

  const cy = await town.resident()
  await cy.tap(at('bottom_tab_我的'))
  await cy.tap(at('profile_switch_button'))
  await cy.getByRole('dialog').getByRole('button', { name: '切换' }).tap()
  await expect.poll(() => textOf(cy, 'profile_stat_收入')).toBe('收入0.00')
  const rose = { giftId: 'rose', receiverId: cy.userId, quantity: 2, giftScene: 'OUTSIDE_ROOM' }
  const [giver = ''] = (town.sandbox.service(Rooms).liveliest()[0]?.seats ?? []).map(({ userId }) => userId)
  town.sandbox.world.transaction(() =>
    town.sandbox
      .service(Gifts)
      .give(giver, { ...rose, sourceScene: 'CHAT', sourceId: '', clientRequestId: '' }),
  )
  expect(await placesOf(cy)).toEqual([
    '/wallet/income',
    '/companion/skill-management',
    '/companion/space',
    '/companion/recent-orders',
    '/social/visit-records',
    '/companion/invite-note',
    '/settings/real-name-auth',
    '/orders/center',
    '/gift/records',
    '/social/follows',
    '/companion/score',
    '/live-room/mine',
    '/settings/customer-service',
    '/settings',
  ])
  await expect.poll(() => textOf(cy, 'profile_stat_收入')).toBe('收入2.66')

  await cy.tap(at('profile_online_status_pill'))
  await cy.tap(at('profile_online_visibility_hidden'))
  await readToast(cy, '已设为隐身')
  await cy.tap(at('profile_companion_status_sheet_close_button'))
  await expect.poll(() => textOf(cy, 'profile_online_status_label')).toBe('隐身')
  await cy.tap(at('bottom_tab_约单'))
  await cy.waitForSelector(at('invite_order_hall_tab_view'))
})

test('skills that one likes stand on the home, and lead to who offers them', async () => {
  const bo = await town.newcomer()
  await bo.tap(at('home_category_item_更多'))
  await bo.tap(at('all_skills_edit_button'))
  await bo.tap(at('all_skills_tab_生活搭子'))
  for (const name of ['口语陪练', '学习打卡']) await bo.tap(at(`all_skills_grid_tile_${name}`))
  await bo.tap(at('all_skills_done_button'))
  await readToast(bo, '常用技能已更新')
  await bo.goBack()
  const items = bo.locator('[data-key^=home_category_item_]')
  await expect.poll(async () => (await items.allTextContents()).slice(0, 2)).toEqual(['口语陪练', '学习打卡'])
  await items.first().tap()
  await bo.waitForSelector(onTop('/home/skill-companions'))
})

test('a board moves with a gift, scrolls to its end, and turns with a finger on its list', async () => {
  const bo = await town.newcomer()
  town.sandbox.service(Diamonds).add(ann.userId, 50_000)
  const crown = { giftId: 'crown', quantity: 5, receiverId: bo.userId, giftScene: 'OUTSIDE_ROOM' }
  town.sandbox.world.transaction(() =>
    town.sandbox
      .service(Gifts)
      .give(ann.userId, { ...crown, sourceScene: 'CHAT', sourceId: '', clientRequestId: '' }),
  )
  await bo.tap(at('home_heat_button'))
  const board = (type: string, key: string) => bo.locator(at(`leaderboard_page_${type}`)).locator(key)
  const selfRank = board('order', at('leaderboard_self_rank_label'))
  await expect.poll(() => selfRank.textContent()).toBe('暂未上榜')
  await bo.tap(at('leaderboard_category_tab_魅力榜'))
  await atRest(bo)
  const first = board('charm', at('leaderboard_entry_name_1'))
  await expect.poll(() => first.textContent()).toBe('新来的小鹿')
  await board('charm', at('leaderboard_period_tab_周榜')).tap()
  await expect.poll(() => first.textContent()).toBe('新来的小鹿')
  const last = board('charm', '[data-key^=leaderboard_entry_name_]').last()
  await last.scrollIntoViewIfNeeded()
  const card = await board('charm', at('leaderboard_self_rank_card')).boundingBox()
  await expect.poll(async () => (await last.boundingBox())?.y).toBeLessThan(card?.y ?? 0)

  const fingers = await fingersOn(bo)
  await fingers.move([
    [60, 500],
    [330, 500],
  ])
  await bo.waitForSelector(`${at('leaderboard_page_wealth')}:not([inert])`)
})
