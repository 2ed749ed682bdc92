import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Diamonds } from '../sandbox/wallet/diamonds'
import type * as Chat from './inside/chat'
import { at } from './support/find'
import { inside, openLink } from './support/inside'
import { playedEffects } from './support/played_effects'
import { type Resident, useTown } from './support/town'

const on = inside<typeof Chat>('chat')
const town = useTown()

const effects = playedEffects('chat_gift_effect_overlay')
const cards = '[data-key^=chat_message_gift_tap_]'

/** Two people in their chat. */
async function couple(): Promise<readonly [Resident, Resident]> {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  await Promise.all([
    openLink(ann, `/chat/detail?targetUserId=${bo.userId}`),
    openLink(bo, `/chat/detail?targetUserId=${ann.userId}`),
  ])
  await Promise.all([ann, bo].map(effects.note))
  return [ann, bo]
}

async function openGifts(phone: Page): Promise<number> {
  await phone.getByTitle('礼物', { exact: true }).tap()
  const balance = phone.locator(at('chat_gift_balance_text'))
  await balance.getByText(/\d/).waitFor()
  return Number(await balance.textContent())
}

test('a gift plays in both windows, once, is paid once, and stands in both people’s records', async () => {
  const [ann, bo] = await couple()
  const before = await openGifts(ann)
  await ann.tap(at('chat_gift_item_rose'))
  await ann.tap(at('chat_gift_quantity_button_2'))
  await ann.tap(at('chat_gift_send_button'))
  await Promise.all([ann, bo].map((phone) => effects.play(phone, 1)))
  expect(await Promise.all([ann, bo].map((phone) => phone.locator(cards).count()))).toEqual([1, 1])
  expect(await on(ann, ({ session }) => session.totalUnreadCount)).toBe(0)
  town.sandbox.service(Diamonds).add(ann.userId, 100)
  await openGifts(ann)
  await ann
    .locator(at('chat_gift_balance_text'))
    .getByText(`${before - 38 + 100}`)
    .waitFor()

  await openLink(ann, '/gift/records')
  await openLink(bo, '/gift/records?initialTab=received')
  for (const phone of [ann, bo]) await phone.getByText('x 2').waitFor()
  await ann.getByText('我收到的礼物').tap()
  await ann.getByText('暂无收礼记录').waitFor()
})

test('a gift waits for who looks at another page, and a tap plays it again', async () => {
  const [ann, bo] = await couple()
  await openLink(bo, '/gift/records')
  await openGifts(ann)
  await ann.tap(at('chat_gift_item_rocket'))
  await ann.tap(at('chat_gift_send_button'))
  await effects.play(ann, 1)
  await bo.goBack()
  await effects.play(bo, 1)
  await bo.tap(cards)
  await effects.play(bo, 2)
})
