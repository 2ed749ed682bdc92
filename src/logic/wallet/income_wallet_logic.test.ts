import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { IncomeWalletLogic } from './income_wallet_logic'

const path = 'GET /api/v1/wallet/income/info'

test('the amounts are asked for once at a time, and stay when they can’t be read again', async () => {
  const http = new FakeHttp().on(path, () => new ApiResult(500, null, '忙'))
  const logic = new IncomeWalletLogic({ api: new ApiClient(http) })
  await logic.loadInitial()
  expect([logic.state, logic.viewStateError?.message]).toEqual(['error', '忙'])

  http.on(path, () => ({ availableIncomeAmount: 12.5, totalIncomeAmount: ' ' }))
  await Promise.all([logic.loadInitial(), logic.loadInitial(), logic.refreshPage()])
  expect(http.requests).toHaveLength(2)
  const amounts = { availableIncomeAmount: '12.5', withdrawingIncomeAmount: '0', totalIncomeAmount: '0' }
  expect([logic.state, logic.pageInfo]).toMatchObject(['idle', amounts])

  http.on(path, () => new ApiResult(500, null, '忙'))
  expect(await logic.refreshPage()).toBe('fail')
  expect([logic.state, logic.pageInfo]).toMatchObject(['idle', amounts])
  expect(toasts).toEqual(['忙'])
})
