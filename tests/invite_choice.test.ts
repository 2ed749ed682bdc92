/*
 * Follows invite orders from the first bids to their end, on phones that run the app, while the
 * sandbox's services are used to prepare orders and look up their ids. One test lets two
 * companions bid and one win, one checks that a list catches up after a choice and a cancellation,
 * and one lets the time for choosing run out. They share one town but take new residents, so an
 * order belongs to the test that made it.
 */
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { InviteOrders } from '../sandbox/invite_orders/invite_orders'
import type * as Chat from './inside/chat'
import { at, onTop } from './support/find'
import { inside, openLink, openPage } from './support/inside'
import { companionsFor, learn, quickBid, wishFor } from './support/invite_wish'
import { recordVoice } from './support/own_media'
import { type Resident, useTown } from './support/town'

const town = useTown()

/** Somebody who can do what is asked for, and acts as a companion now. */
async function companion(): Promise<Resident> {
  const phone = await town.resident()
  learn(town.sandbox, phone.userId, 'canyon')
  town.sandbox.service(Accounts).update(phone.userId, { currentIdentity: 'COMPANION' })
  // The identity was changed in the sandbox, behind the app's back, so the phone has to fetch its
  // user again before it acts as a companion.
  await inside<typeof Chat>('chat')(phone, ({ users }) => users.refreshCurrentUserFromServer())
  return phone
}

test('of two who answer, in writing and by voice, one is chosen; both sides find the order, and the other reads of it', async () => {
  const [ann, bo, cy] = await Promise.all([town.resident(), companion(), companion()])
  const { skillId, levelOneId, levelTwoId } = wishFor('canyon')
  await openPage(ann, '/invite-order/create', {
    initialSkillId: skillId,
    initialLevelOneId: levelOneId,
    initialLevelTwoId: levelTwoId,
  })
  await ann.tap(at('invite_order_publish_button'))
  await ann.tap(at('invite_order_confirm_button'))
  await ann.getByText('好的，我知道了').tap()
  await ann.waitForSelector(at('invite_order_detail_published_empty_view'))
  // The hall's bid buttons carry the order's id in their names, and the id is taken from the
  // sandbox because the requester's page isn't asked for it.
  const [{ id } = { id: '' }] = town.sandbox.service(InviteOrders).of(ann.userId)
  for (const phone of [bo, cy]) {
    await phone.tap(at('bottom_tab_约单'))
    await phone.tap(at(`invite_order_hall_bid_${id}`))
  }

  await cy.tap(at('invite_order_detail_text_bid'))
  await cy.fill(at('invite_order_bid_text_field'), '会讲笑话的打野')
  await cy.tap(at('invite_order_bid_text_submit'))
  await recordVoice(bo, 'invite_order_detail_voice_bid')
  await bo.waitForSelector(at('invite_order_detail_companion_bid_waiting'))

  await ann.getByText('会讲笑话的打野').waitFor()
  const clocks = () =>
    Promise.all(
      [ann, bo, cy].map((phone) => phone.locator(at('invite_order_detail_countdown')).textContent()),
    )
  // The three texts can be read on either side of a tick: 04:59, 04:59 and 04:58 make a set of
  // two. Polling asks again until all phones show the same time.
  await expect.poll(async () => new Set(await clocks()).size).toBe(1)

  await ann.getByRole('button', { name: '播放抢单语音' }).tap()
  // The button changes its name while the voice plays, so finding the new name shows that playing
  // has begun.
  await ann.getByRole('button', { name: '停止抢单语音' }).waitFor()
  // Picks the card with a voice, which is bo's, as cy answered in writing. The pattern fits the
  // play and the stop label, so it doesn't matter whether the voice has ended meanwhile.
  await ann
    .locator('article', { has: ann.getByLabel(/抢单语音/) })
    .getByText('选中TA')
    .tap()
  await Promise.all([
    cy.getByText('该约单已选定其他陪玩师').waitFor(),
    ...[ann, bo].map(async (phone) => {
      await phone.tap(at('invite_order_detail_service_order_button'))
      await phone.waitForSelector(onTop('/orders/detail'))
    }),
  ])
})

test('an order center shows what became of a wish when one comes back to it', async () => {
  const orders = town.sandbox.service(InviteOrders)
  const ann = await town.resident()
  const [answered = '', forgotten] = [0, 1].map(() => orders.publish(ann.userId, wishFor('canyon'), '').id)
  const other = companionsFor(town.sandbox, 'canyon').find((userId) => userId !== ann.userId) ?? ''
  orders.bid(answered, other, quickBid)
  await openLink(ann, '/orders/center')
  const cards = ann.locator(`${at('order_center_list_mine_all')} article`)
  // Waiting for the second open card makes sure that both wishes are listed before the cards are
  // counted.
  await cards.getByText('待抢单').nth(1).waitFor()
  const count = await cards.count()

  await openLink(ann, `/invite-order/detail?inviteOrderId=${answered}`)
  await ann.getByText('选中TA').tap()
  await ann.waitForSelector(at('invite_order_detail_service_order_button'))
  await ann.goBack()
  await openLink(ann, `/invite-order/detail?inviteOrderId=${forgotten}`)
  await ann.tap(at('invite_order_detail_cancel_chip'))
  await ann.getByText('继续取消').tap()
  await ann.getByText('尝试性操作').tap()
  await ann.tap(at('invite_order_cancel_reason_confirm_button'))
  await ann.getByText('该约单已取消', { exact: true }).waitFor()
  await ann.goBack()
  // Locators look anew each time. Both cards said 待抢单 before; after one choice and one
  // cancellation none may, yet the number of cards has to stay, so they changed in place and
  // didn't vanish.
  await expect.poll(() => cards.getByText('待抢单').count()).toBe(0)
  expect(await cards.count()).toBe(count)
})

test('when the time is over an order’s page goes, and whoever talks about it goes on', async () => {
  const orders = town.sandbox.service(InviteOrders)
  const [ann, bo] = await Promise.all([town.resident(), companion()])
  // Spreads the old rules so that only this limit changes. Bidding and opening the chat have to
  // fit into these 20 seconds, or the order's page goes too early.
  orders.rules = { ...orders.rules, selectTimeoutSeconds: 20 }
  const { id } = orders.publish(ann.userId, wishFor('canyon'), '')
  await openPage(bo, '/invite-order/detail', { inviteOrderId: id })
  await bo.tap(at('invite_order_detail_quick_bid'))
  await bo.tap(at('invite_order_detail_chat_requester'))
  await bo.waitForSelector(onTop('/chat/detail'))
  await bo.waitForSelector('[data-route="/invite-order/detail"]', { state: 'detached' })
  // Asked a second time because the page beneath has just been removed, and that must not take the
  // chat on top with it.
  await bo.waitForSelector(onTop('/chat/detail'))
})
