import { expect, test } from 'vitest'
import { groupByMonth } from '../../lib_base/util/months'
import { GiftRecordItem, GiftRecordPageResp } from './gift_record_models'

/**
 * Months count from 0 here, so 2 is March, whereas the list form in the cases below writes March
 * as 3.
 */
const at = new Date(2024, 2, 5, 9, 7).getTime()
const read = (fields: object = {}) => GiftRecordItem.fromJson(fields)

// The text ending in Z keeps its own digits, 01:07, and isn't shifted to local time. A list needs
// a year and a month, and a missing day is 1.
test.each([
  [at / 1000, '2024-03-05 09:07'],
  [at, '2024-03-05 09:07'],
  [[2024, 3, 5, 9, 7], '2024-03-05 09:07'],
  [['2024', '3'], '2024-03-01 00:00'],
  ['2024-03-05 09:07:00', '2024-03-05 09:07'],
  ['2024-03-05T01:07:00Z', '2024-03-05 01:07'],
  [[2024], '--'],
  ['someday', '--'],
  [undefined, '--'],
])('a gift of %j was given at %s', (createTime, text) => {
  expect(read({ createTime }).displayTime).toBe(text)
})

test('a record that says little is still a record', () => {
  const { gift, quantity, monthKey, sender } = read({ gift: 'rose', quantity: 'many' })
  expect([gift.displayName, quantity, monthKey, sender.displayName]).toEqual([
    '礼物',
    1,
    '未知月份',
    '未知用户',
  ])
  const quantityOf = (quantity: unknown) => read({ quantity }).quantity
  expect([0, 12_000, '3'].map(quantityOf)).toEqual([1, 9999, 3])
  expect(read({ sender: { uid: ' 7 ' } }).sender.displayName).toBe('7')
})

test('months come in the order of their first record', () => {
  const items = ['2024-03-02', '2024-04-01', '2024-03-01'].map((createTime) => read({ createTime }))
  const months = groupByMonth(items).map(({ monthKey, records }) => [monthKey, records.length])
  expect(months).toEqual([
    ['2024-03', 2],
    ['2024-04', 1],
  ])
})

// Without a flag, 1 × 20 of 45 leaves more, while 1 × 20 of 20 doesn't. An empty answer has a
// total of 0 and so is the last page.
test.each([
  [{ page: 1, size: 20, total: 45 }, false],
  [{ total: 20 }, true],
  [{ total: 45, noMore: ' 1 ' }, true],
  [{ total: 45, noMore: 'no' }, false],
  [{}, true],
])('the last page: %j', (answer, noMore) => {
  expect(GiftRecordPageResp.fromJson(answer).noMore).toBe(noMore)
})
