import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { InviteOrders } from '../sandbox/invite_orders/invite_orders'
import type * as Chat from './inside/chat'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { inside, openLink } from './support/inside'
import { learn, wishFor } from './support/invite_wish'
import { type Resident, useTown } from './support/town'

const town = useTown()

/** Somebody who can do what is asked for, and acts as a companion now. */
async function companion(): Promise<Resident> {
  const phone = await town.resident()
  learn(town.sandbox, phone.userId, 'canyon')
  town.sandbox.service(Accounts).update(phone.userId, { currentIdentity: 'COMPANION' })
  await inside<typeof Chat>('chat')(phone, ({ users }) => users.refreshCurrentUserFromServer())
  return phone
}

/** Holds the button of the voice sheet for that long. */
async function speak(phone: Page, seconds: number): Promise<void> {
  // A sheet that comes in takes no touch yet.
  await phone.waitForTimeout(400)
  const button = await phone.locator(at('profile_edit_voice_record_button')).boundingBox()
  const fingers = await fingersOn(phone)
  const shown = phone.locator(at('profile_edit_voice_seconds'))
  await fingers.tap([(button?.x ?? 0) + 20, (button?.y ?? 0) + 20], () =>
    expect.poll(async () => Number(await shown.textContent())).toBeGreaterThanOrEqual(seconds),
  )
}

test('of two who answer, in writing and by voice, one is chosen; both sides find the order, and the other reads of it', async () => {
  const [ann, bo, cy] = await Promise.all([town.resident(), companion(), companion()])
  const { id } = town.sandbox.service(InviteOrders).publish(ann.userId, wishFor('canyon'), '')
  await openLink(ann, `/invite-order/detail?inviteOrderId=${id}`)
  for (const phone of [bo, cy]) {
    await phone.tap(at('bottom_tab_约单'))
    await phone.tap(at(`invite_order_hall_bid_${id}`))
  }

  await cy.tap(at('invite_order_detail_text_bid'))
  await cy.fill(at('invite_order_bid_text_field'), '会讲笑话的打野')
  await cy.tap(at('invite_order_bid_text_submit'))
  await bo.tap(at('invite_order_detail_voice_bid'))
  await speak(bo, 8)
  await bo.tap(at('profile_edit_voice_confirm_button'))
  await bo.waitForSelector(at('invite_order_detail_companion_bid_waiting'))

  await ann.getByText('会讲笑话的打野').waitFor()
  const clocks = () =>
    Promise.all(
      [ann, bo, cy].map((phone) => phone.locator(at('invite_order_detail_countdown')).textContent()),
    )
  await expect.poll(async () => new Set(await clocks()).size).toBe(1)

  await ann.getByRole('button', { name: '播放抢单语音' }).tap()
  await ann.getByRole('button', { name: '停止抢单语音' }).waitFor()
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
