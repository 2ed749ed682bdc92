/*
 * Checks how gift lines in a room's feed add up to toasts, and when those go. A signal stands in
 * for the feed and a fake clock for time, so limits are tested to the millisecond.
 */
import { signal } from '@preact/signals'
import { expect, test } from 'vitest'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import type { LiveRoomMessageItem } from '../../model/live_room/room/live_room_records'
import { GiftCombos } from './gift_combos'

/**
 * Counts up so that lines with the same text still have ids of their own.
 */
let id = 0
const line = (text: string, senderUserId = ''): LiveRoomMessageItem => ({
  id: `${++id}`,
  kind: 'gift',
  text,
  senderUserId,
  senderNickname: '',
  senderAvatar: '',
  senderAvatarFrameUrl: '',
  giftIconAsset: '',
  badgeText: '',
  senderGender: 'unknown',
  createdAtMillis: 0,
})
const rose = () => line('小北 送给 月亮 玫瑰 ×2')

/**
 * One rose is in the feed before the combos exist; the first test expects no toast for it.
 */
function room(clock = new FakeClock()) {
  const feed = signal([rose()])
  const combos = new GiftCombos(() => feed.value, clock)
  const hear = (...lines: LiveRoomMessageItem[]) => {
    // Needs a new array: a signal doesn't notice a push into the old one.
    feed.value = [...feed.value, ...lines]
  }
  const shown = () => combos.shown.map(({ receiverName, quantity }) => `${receiverName} x${quantity}`)
  return { clock, combos, hear, shown, [Symbol.dispose]: () => combos.close() }
}

test('the same gift again counts up, for as long as it comes within three seconds', async () => {
  using here = room()
  expect(here.shown()).toEqual([])
  // The last rose comes 4,500 ms after the first, so the three seconds run from the latest gift.
  for (const [wait, count] of [
    [0, 'x2'],
    [2_000, 'x4'],
    [2_500, 'x6'],
  ] as const) {
    await here.clock.pass(wait)
    here.hear(rose())
    expect(here.shown()).toEqual([`月亮 ${count}`])
  }
  // Just past the limit a new toast starts at x2, while the old one still stands at x6.
  await here.clock.pass(3_001)
  here.hear(rose())
  expect(here.shown()).toEqual(['月亮 x6', '月亮 x2'])
})

test('a toast leaves five seconds after its last gift, and at once for a third', async () => {
  using here = room()
  here.hear(
    line('小北 送给 月亮 奶茶 ×0', 'a'),
    line('小北 送给 月亮 奶茶 ×1', 'b'),
    line('小北 送给 月亮 ×1'),
  )
  expect(here.shown()).toEqual(['月亮 x1', '月亮 x1'])
  // Two toasts are the most shown here, so the older one makes room at once.
  here.hear(line('小北 送给 橘子 奶茶 ×1'))
  expect(here.shown()).toEqual(['月亮 x1', '橘子 x1'])
  await here.clock.pass(5_199)
  expect(here.combos.shown.some(({ isLeaving }) => isLeaving)).toBe(false)
  await here.clock.pass(1)
  expect(here.combos.shown.every(({ isLeaving }) => isLeaving)).toBe(true)
  // Leaving toasts stay in the list for a while and are gone 260 ms later.
  await here.clock.pass(260)
  expect(here.shown()).toEqual([])
})
