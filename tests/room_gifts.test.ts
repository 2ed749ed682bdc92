/*
 * Puts several phones into one room of a shared sandbox and checks that gifts and entrances look
 * the same on every one of them. Before each test two newcomers enter the first room, and the
 * first of them, Ann, gets diamonds to spend. The tests act partly through the gift sheet and
 * partly straight on sandbox services, then wait on each page for the result.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { Decorations } from '../sandbox/decorations/decorations'
import { RoomTalk } from '../sandbox/rooms/room_talk'
import { Rooms } from '../sandbox/rooms/rooms'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { enterRoom, hearRoom } from './support/enter_room'
import { at } from './support/find'
import { playedEffects } from './support/played_effects'
import { type Resident, useTown } from './support/town'

const town = useTown()
const effects = playedEffects('live_room_effect_overlay')
let phones: readonly Resident[]
let ann: Resident
let roomId: string

const enter = (phone: Page) => enterRoom(phone, roomId)

/** Ann gives it to whoever is chosen when the sheet opens, and to those whose buttons she taps. */
async function give(giftId: string, quantity: number, ...keys: readonly string[]): Promise<void> {
  // Receivers are tapped before gift, quantity and the send button. Waiting until the sheet is
  // detached lets the next call start from a closed sheet.
  await ann.tap(at(`live_room_gift_button_${roomId}`))
  const choices = [`chat_gift_item_${giftId}`, `chat_gift_quantity_button_${quantity}`]
  for (const key of [...keys, ...choices, 'chat_gift_send_button']) await ann.tap(at(key))
  await ann.waitForSelector(at('chat_gift_sheet'), { state: 'detached' })
}

/** Other people for each test: the same gift from the same one counts once. */
beforeEach(async () => {
  phones = await Promise.all([town.newcomer({ nickname: '小北' }), town.newcomer()])
  ann = phones[0]!
  town.sandbox.service(Diamonds).add(ann.userId, 2_000)
  roomId = town.sandbox.service(Rooms).all()[0]!.id
  await Promise.all(phones.map(enter))
  await Promise.all(phones.map(effects.note))
})

test('gifts for one, several and everybody: all see each play once, and the same one again counts up', async () => {
  await hearRoom(town, roomId, phones)
  const seats = town.sandbox.service(Rooms).find(roomId)!.seats
  // An empty seat yields an empty array, which flatMap drops, so these are the first two people
  // who really sit on a seat.
  const [first, second] = seats.flatMap(({ userId }) => userId || [])
  // One right after the other, since a few seconds later they count apart.
  for (const quantity of [2, 3]) {
    // The request ids are '2' and '3', so the second gift is not a repeat of the first. Together
    // they make the x5 expected below.
    const body = { giftId: 'tea', quantity, receiverUserIds: [first], clientRequestId: `${quantity}` }
    const command = { roomId, userId: ann.userId, body }
    town.sandbox.world.transaction(() => town.sandbox.service(RoomTalk).give(command))
  }
  const combos = (phone: Page) => phone.locator('[data-key^="live_room_gift_combo_toast_"]').allTextContents()
  // The expected array has exactly one element: a second toast beside the x5 would fail as well.
  await Promise.all(
    phones.map((phone) => expect.poll(() => combos(phone)).toEqual([expect.stringContaining('x5')])),
  )
  await give('tea', 1, `live_room_gift_receiver_${second}`)
  await give('rose', 1)
  await give('rose', 2, 'live_room_gift_receiver_all_button')
  for (const phone of phones) {
    const lines = phone.locator('[data-key^="live_room_gift_message_bubble_surface_"]')
    // Two 、 in the line mean at least three receivers, so this is the gift to everybody. It was
    // sent last; once it is there, the tea line can be counted without waiting.
    await lines.getByText(/、.+、.+ 玫瑰 ×2/).waitFor()
    expect(await lines.getByText(/、\S+ 奶茶 ×1/).count()).toBe(1)
  }
  await Promise.all(phones.map((phone) => effects.play(phone, 2)))
})

test('who enters with a mount and a banner is seen by all, themselves too', async () => {
  const guest = await town.newcomer({ nickname: '月亮' })
  town.sandbox.service(Diamonds).add(guest.userId, 1_000)
  for (const itemId of ['banner-rose', 'mount-car']) {
    const order = { itemId, optionId: 'week', clientRequestId: itemId }
    town.sandbox.service(Decorations).buy(guest.userId, order)
  }
  // Banner and mount last a few seconds, so each page looks out for them itself while the guest enters.
  const shows = ([view, text]: readonly [string, string]) => {
    // Runs in the page and knows only its argument. It stays falsy until the element exists, is
    // visible and holds the text.
    const shown = document.querySelector(view)
    return shown?.checkVisibility() && shown.textContent?.includes(text)
  }
  const entry = at('live_room_entry_effect_overlay')
  const signs = [
    [entry, '欢迎 月亮 闪亮登场'],
    [`${entry} ${at('live_room_entry_effect_mount')} canvas`, ''],
  ] as const
  // Three phones with two signs each make six waits, all started together with the entrance,
  // because a wait begun afterwards could miss the show.
  const seen = [...phones, guest].flatMap((phone) => signs.map((sign) => phone.waitForFunction(shows, sign)))
  await Promise.all([enter(guest), ...seen])
  for (const phone of [...phones, guest]) {
    await phone.waitForSelector(at('live_room_effect_overlay'), { state: 'detached' })
  }
})
