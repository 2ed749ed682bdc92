import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { groupByMonth } from '../../lib_base/util/months'
import { DiamondTxnRecordItem } from '../../model/wallet/diamond_record_models'
import { DiamondRecordLogic } from './diamond_record_logic'

test('a month that goes on on the next page stays one, and a record that moved there stands once', async () => {
  const pages = [
    [
      { monthKey: '2024-05', records: [{ recordId: 1 }, { recordId: 2 }] },
      { monthKey: '2024-04', records: [{ recordId: 3 }] },
    ],
    [
      { monthKey: '2024-04', records: [{ recordId: 3 }, { recordId: 4 }] },
      { monthKey: '2024-03', records: [{ recordId: 5 }, 'no record'] },
    ],
  ]
  const http = new FakeHttp().on('POST /api/v1/wallet/diamond/records', ({ body }) => {
    const page = Number(body.page)
    return { groups: pages[page - 1], page, total: 6, noMore: page === 2 }
  })
  const { records } = new DiamondRecordLogic({ api: new ApiClient(http) })
  expect([await records.load(), await records.loadMore()]).toEqual(['success', 'noMore'])
  const months = groupByMonth(records.items).map((month) => [
    month.monthKey,
    ...month.records.map(({ id }) => id),
  ])
  expect(months).toEqual([
    ['2024-05', '1', '2'],
    ['2024-04', '3', '4'],
    ['2024-03', '5'],
  ])
})

test.each([
  [5, '', true],
  [0, ' +3', true],
  [0, '3', false],
  [-5, '-5', false],
])('a change of %i shown as "%s" is income: %s', (diamondDelta, displayAmount, isIncome) => {
  expect(DiamondTxnRecordItem.fromJson({ diamondDelta, displayAmount }).isIncome).toBe(isIncome)
})
