import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type * as Chat from './inside/chat'
import { at } from './support/find'
import { inside, openLink } from './support/inside'
import { type Resident, useTown } from './support/town'

const on = inside<typeof Chat>('chat')
const town = useTown()

let ann: Resident
let bo: Resident
beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
  await Promise.all([
    openLink(ann, `/chat/detail?targetUserId=${bo.userId}`),
    openLink(bo, `/chat/detail?targetUserId=${ann.userId}`),
  ])
  await Promise.all([ann, bo].map(countEffects))
})

const overlay = at('chat_gift_effect_overlay')

/** Notes each effect that is played over the chat. */
const countEffects = (phone: Page) =>
  phone.evaluate((overlay) => {
    const played = new Set<Element>()
    const note = () => {
      for (const picture of document.querySelectorAll(`${overlay} :is(canvas, video)`)) played.add(picture)
    }
    new MutationObserver(note).observe(document.body, { childList: true, subtree: true })
    Object.assign(window, { played })
  }, overlay)

/** How many have played, once nothing plays any more. */
async function played(phone: Page): Promise<number> {
  await phone.waitForSelector(overlay, { state: 'detached' })
  return phone.evaluate(() => (window as unknown as { played: Set<Element> }).played.size)
}

async function openGifts(phone: Page): Promise<number> {
  await phone.getByTitle('礼物', { exact: true }).tap()
  return Number(await phone.textContent(at('chat_gift_balance_text')))
}

test('a gift plays in both windows, once, and is paid once', async () => {
  const before = await openGifts(ann)
  await ann.tap(at('chat_gift_item_rose'))
  await ann.tap(at('chat_gift_quantity_button_2'))
  await ann.tap(at('chat_gift_send_button'))
  const cards = '[data-key^=chat_message_gift_tap_]'
  await Promise.all([ann, bo].map((phone) => phone.waitForSelector(overlay)))
  expect(await Promise.all([ann, bo].map(played))).toEqual([1, 1])
  expect(await Promise.all([ann, bo].map((phone) => phone.locator(cards).count()))).toEqual([1, 1])
  expect(await on(ann, ({ session }) => session.totalUnreadCount)).toBe(0)
  expect(await openGifts(ann)).toBe(before - 38)

  await ann.tap(at('chat_gift_item_fireworks'))
  await ann.tap(at('chat_gift_send_button'))
  await bo.waitForSelector(overlay)
  expect(await played(bo)).toBe(2)
  await bo.locator(cards).last().tap()
  await bo.waitForSelector(overlay)
  await bo.waitForSelector(`${overlay} video`)
  await played(bo)
})

test('both find their gifts in their records', async () => {
  const gifts = '[data-key^=gift_record_item_gift_]'
  await openLink(ann, '/gift/records')
  await openLink(bo, '/gift/records?initialTab=received')
  for (const phone of [ann, bo]) {
    await expect.poll(() => phone.locator(gifts).allTextContents()).toEqual(['x 1', 'x 2'])
  }
  await ann.getByText('我收到的礼物').tap()
  await ann.getByText('暂无收礼记录').waitFor()
  await ann.locator(gifts).first().waitFor({ state: 'attached' })
})
