/*
 * Runs the invite order service on a fake HTTP layer and checks both the requests it sends and the
 * errors it ends with. `start` sets up one route, notes the calls that reach it and hands back the
 * service, so a test can compare queries or bodies afterwards. The last test drops the answer of a
 * change on purpose and lets the order itself say whether the change took place.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult, LostAnswer } from '../../lib_base/net/api_result'
import { type FakeCall, FakeHttp, RawReply } from '../../lib_base/testing/fake_http'
import { AppInviteOrderApiService } from './app_invite_order_api_service'

const orders = '/api/v1/invite-orders'

/** The service on a back end that notes what it was asked. */
function start(route: string, answer: (call: FakeCall) => unknown = () => ({})) {
  const calls: FakeCall[] = []
  const http = new FakeHttp().on(route, (call) => {
    calls.push(call)
    return answer(call)
  })
  return { service: new AppInviteOrderApiService(new ApiClient(http)), calls }
}

test('only what is known is asked for', async () => {
  const config = start(`GET ${orders}/form-config`)
  await config.service.fetchFormConfig({ skillId: ' ' })
  await config.service.fetchFormConfig({ skillId: ' talk ' })
  // A blank id leaves the parameter out altogether, and a padded one goes out trimmed.
  expect(config.calls.map(({ query }) => query)).toEqual([{}, { skillId: 'talk' }])

  const hall = start(`GET ${orders}/hall`)
  await hall.service.fetchHall()
  await hall.service.fetchHall({ cursor: 'c' })
  expect(hall.calls.map(({ query }) => query)).toEqual([{ pageSize: '20' }, { pageSize: '20', cursor: 'c' }])

  const list = start(`POST ${orders}/list`)
  // `unknown` is dropped and the repeated status is sent once. With nothing left, as in the second
  // call, the body has no `statuses` key at all.
  await list.service.fetchMyList(['published', 'unknown', 'published'])
  await list.service.fetchMyList(['unknown'])
  const page = { page: 1, pageSize: 20 }
  expect(list.calls.map(({ body }) => body)).toEqual([{ ...page, statuses: ['PUBLISHED'] }, page])
})

test('an order and a bid must be named, and ids are safe in the path', async () => {
  // The slash of the id has to arrive as `%2F`, or it would split the path and miss this route.
  const { service, calls } = start(`POST ${orders}/a%2Fb/select-companion`)
  const choose = (inviteOrderId: string, bidId: string) =>
    service.selectBid({ inviteOrderId, bidId, companionUserId: ' ' })
  // With both ids blank the order is the one complained of, because it is checked first.
  await expect(choose(' ', ' ')).rejects.toThrow('约单 ID 不能为空')
  await expect(choose('a', ' ')).rejects.toThrow('抢单 ID 不能为空')
  await expect(service.fetchDetail(' ')).rejects.toThrow('约单 ID 不能为空')
  await choose(' a/b ', ' 1 ')
  // The refused calls sent nothing, and the blank companion id is left out of the body.
  expect(calls.map(({ body }) => body)).toEqual([{ bidId: '1' }])
})

test('an answer without data is enough where nothing is asked, and a failure where something is', async () => {
  const nothing = () => new ApiResult(0, null, '')
  await start(`POST ${orders}/1/cancel`, nothing).service.cancel('1', 'tooFewBids')
  await expect(start(`GET ${orders}/1`, nothing).service.fetchDetail('1')).rejects.toThrow('加载约单详情失败')
  await expect(start(`GET ${orders}/hall`, () => []).service.fetchHall()).rejects.toThrow('解析业务响应失败')
  // The back end's own message, trimmed, wins over the fallback text.
  const refused = start(`POST ${orders}/1/bids`, () => new ApiResult(409, null, ' 约单已结束 '))
  await expect(refused.service.bid('1', { bidType: 'quick' })).rejects.toThrow('约单已结束')
})

const choice = { inviteOrderId: '1', bidId: 'b', companionUserId: 'bo' }

test.each<[string, (orders: AppInviteOrderApiService) => Promise<unknown>, object, object]>([
  ['bids', (orders) => orders.bid('1', { bidType: 'quick' }), { myBid: { id: 'b' } }, {}],
  [
    'select-companion',
    (orders) => orders.selectBid(choice),
    { bids: [{ id: 'b', status: 'SELECTED' }] },
    { bids: [{ id: 'b' }, { id: 'c', status: 'SELECTED' }] },
  ],
  [
    'cancel',
    (orders) => orders.cancel('1', 'other'),
    { summary: { status: 'CANCELED' } },
    { summary: { status: 'PUBLISHED' } },
  ],
])('%s without an answer is done when the order says so', async (action, change, after, before) => {
  // An empty 502 doesn't tell whether the change was made, so it counts as a lost answer.
  const http = new FakeHttp().on(`POST ${orders}/1/${action}`, () => new RawReply('', 502))
  const service = new AppInviteOrderApiService(new ApiClient(http))
  http.on(`GET ${orders}/1`, () => after)
  await change(service)
  // The route is registered again, and the order now shows no trace of the change. The loss then
  // has to reach the caller.
  http.on(`GET ${orders}/1`, () => before)
  await expect(change(service)).rejects.toBeInstanceOf(LostAnswer)
})
