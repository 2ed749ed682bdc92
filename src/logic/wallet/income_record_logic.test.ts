import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { IncomeRecordItem } from '../../model/wallet/income_record_models'
import { IncomeRecordLogic } from './income_record_logic'

/** Requests in the order in which they came, each answered when the test says so with a record of that name. */
function open(args?: unknown) {
  const asked: { readonly name: string; readonly answer: () => Promise<void> }[] = []
  const http = new FakeHttp()
  for (const path of ['income', 'withdraw']) {
    http.on(`POST /api/v1/wallet/${path}/records`, async ({ body }) => {
      const name = [body.filter ?? 'WITHDRAW', body.monthKey ?? 'ever', body.page].join(' ')
      await new Promise<void>((arrive) =>
        asked.push({
          name,
          answer: () => {
            arrive()
            return settle()
          },
        }),
      )
      return { list: [{ id: name, recordId: name }], page: body.page, total: 9 }
    })
  }
  const logic = new IncomeRecordLogic(args, { api: new ApiClient(http) })
  logic.open()
  return { logic, asked, names: () => asked.map(({ name }) => name) }
}

const shown = ({ items }: { readonly items: readonly { readonly id: string }[] }) => items.map(({ id }) => id)

test('withdrawals of a month hold nothing of the other months, however late those come', async () => {
  const { logic, asked, names } = open({ initialFilter: 'withdraw' })
  await settle()
  await asked[0]?.answer()
  void logic.lists.withdraw.loadMore()
  await settle()
  logic.selectMonth('2024-03')
  await settle()
  expect(names()).toEqual(['WITHDRAW ever 1', 'WITHDRAW ever 2', 'WITHDRAW 2024-03 1'])
  await asked[2]?.answer()
  await asked[1]?.answer()
  expect(shown(logic.lists.withdraw)).toEqual(['WITHDRAW 2024-03 1'])
  logic.selectMonth(undefined)
  logic.selectMonth('2024-02')
  await settle()
  await asked[3]?.answer()
  expect(shown(logic.lists.withdraw)).toEqual([])
  await asked[4]?.answer()
  expect(shown(logic.lists.withdraw)).toEqual(['WITHDRAW 2024-02 1'])
})

test('a tab that was left while it loaded shows the month that was chosen since', async () => {
  const { logic, asked, names } = open()
  await settle()
  await asked[0]?.answer()
  logic.selectFilter('income')
  await settle()
  logic.selectFilter('all')
  logic.selectMonth('2024-03')
  logic.selectFilter('income')
  await settle()
  for (let at = 1; at < asked.length; at++) await asked[at]?.answer()
  expect(names()).toEqual(['ALL ever 1', 'INCOME ever 1', 'ALL 2024-03 1', 'INCOME 2024-03 1'])
  expect([logic.lists.income, logic.lists.all].map(shown)).toEqual([['INCOME 2024-03 1'], ['ALL 2024-03 1']])
})

test.each([
  [{ txnType: 'OUTCOME', amount: 30 }, '-30元', false],
  [{ txnType: 'INCOME', amount: ' 12.5 ' }, '+12.5元', true],
  [{ txnType: 'INCOME', amount: '-5' }, '-5元', false],
  [{}, '+0元', true],
])('%j is shown as %s', (json, displayAmount, isIncome) => {
  expect(IncomeRecordItem.fromJson(json)).toMatchObject({ displayAmount, isIncome })
})

test('a month can be chosen from the last 36, across years', () => {
  const clock = new FakeClock()
  const { monthOptions } = new IncomeRecordLogic(undefined, { clock, api: new ApiClient(new FakeHttp()) })
  const now = new Date(clock.now())
  expect([monthOptions.length, new Set(monthOptions).size]).toEqual([36, 36])
  expect(monthOptions.at(12)).toBe(`${now.getFullYear() - 1}${monthOptions[0]?.slice(4)}`)
})
