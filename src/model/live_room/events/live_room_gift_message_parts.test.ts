/*
 * Checks how a gift line is taken apart, that hopeless lines fail quickly, and how many receivers
 * are spelled out.
 */
import { expect, test } from 'vitest'
import { parseLiveRoomGiftMessage, receiversInWords } from './live_room_gift_message_parts'

// The last receiver ends at the first blank, so in "月亮 大 火箭" the gift is "大 火箭". A receiver before
// a "、" may contain blanks.
test.each([
  ['小北 送给 月亮、阿远 玫瑰 ×3', ['小北', '月亮、阿远', '玫瑰', '3']],
  [' 小北  送给 月亮 大 火箭*12 ', ['小北', '月亮', '大 火箭', '12']],
  ['小北 送给 Mr. Moon、月亮 玫瑰 ×3', ['小北', 'Mr. Moon、月亮', '玫瑰', '3']],
  ['小北 送给 月亮', undefined],
  ['送给 月亮 玫瑰 ×3', undefined],
])('%s', (text, parts) => {
  const found = parseLiveRoomGiftMessage(text)
  expect(found && Object.values(found)).toEqual(parts)
})

test('a name full of blanks holds nobody up', () => {
  const blanks = ' '.repeat(5_000)
  const startedAt = performance.now()
  expect(parseLiveRoomGiftMessage(`a${blanks}送给${blanks}b${blanks}c`)).toBeUndefined()
  // Offers hundreds of ways to divide receivers from gift, and no quantity that would let one
  // succeed.
  expect(parseLiveRoomGiftMessage(`a 送给 ${'b、c '.repeat(200)}`)).toBeUndefined()
  expect(performance.now() - startedAt).toBeLessThan(1_000)
})

test('up to three receivers are named', () => {
  expect(['月亮、阿远、小北', '月亮、阿远、小北、橘子'].map(receiversInWords)).toEqual([
    '月亮、阿远、小北',
    '月亮等4人',
  ])
})
