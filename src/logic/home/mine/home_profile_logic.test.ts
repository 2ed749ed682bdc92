/*
 * Runs the mine tab's logic against a fake HTTP layer, with the real user manager, API client and
 * service in between. Most of the cases are about order: a late route holds its answer back until
 * the returned function is called, so that a test can sign out, switch or change a status while a
 * request is under way. Each test starts from a signed-in player whose companion summary says
 * available and online.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import { type FakeCall, FakeHttp } from '../../../lib_base/testing/fake_http'
import { toasts } from '../../../lib_base/testing/toasts'
import { UserManager } from '../../../manager/user/user_manager'
import { UserResp } from '../../../model/user/user_resp'
import { HomeProfileApiService } from '../../../service/home/home_profile_api_service'
import { HomeProfileLogic } from './home_profile_logic'

const ann = { userId: 'ann', token: 't', nickname: '安', currentIdentity: 'PLAYER', diamonds: 5 }
const companionSummary = {
  canSwitchPanel: true,
  acceptOrderStatus: 'AVAILABLE',
  onlineVisibilityStatus: 'ONLINE',
}

let http: FakeHttp
let users: UserManager
let logic: HomeProfileLogic
beforeEach(() => {
  http = new FakeHttp()
    .on('GET /api/v1/users/get-info', () => ({ ...ann, nickname: '', diamonds: 7, companionSummary }))
    .on('GET /api/v1/coupons/summary', () => ({ availableCount: 3 }))
    .on('GET /api/v1/wallet/income/info', () => ({ availableIncomeAmount: '12.50' }))
    .on('GET /api/v1/social/visit-records/summary', () => ({ visitorTotal: 4 }))
  users = new UserManager()
  // Starts with 5 diamonds while the fake back end says 7, so a test can tell a merged answer from
  // the record it began with.
  users.user = UserResp.fromJson({ ...ann, companionSummary })
  logic = new HomeProfileLogic({ users, service: new HomeProfileApiService(new ApiClient(http)) })
})

test('the user’s own figures come, and the last good ones stay when they can’t be read again', async () => {
  await logic.refresh()
  const assets = { availableCoupons: 3, availableIncomeAmount: '12.50', visitorTotal: 4 }
  expect([logic.assets, logic.user.diamonds, logic.user.nickname]).toEqual([assets, 7, '安'])
  // Coupons and income are loaded as a pair, so the failed coupon request also discards the income
  // just read, and both keep their values from the first refresh. Visitors load on their own and
  // move from 4 to 5.
  http
    .on('GET /api/v1/coupons/summary', () => new ApiResult(500, null, '忙'))
    .on('GET /api/v1/social/visit-records/summary', () => ({ visitorTotal: 5 }))
  await logic.refresh()
  expect(logic.assets).toEqual({ ...assets, visitorTotal: 5 })
})

test('who signs out meanwhile gets nothing of it, and who is signed out asks for nothing', async () => {
  const arrive = http.late('GET /api/v1/coupons/summary', () => ({ availableCount: 3 }))
  const refreshed = logic.refresh()
  // Replacing the user ends the session that the refresh took at its start, so the coupons
  // arriving next are not written.
  users.user = UserResp.anonymous
  arrive()
  await refreshed
  expect([logic.assets.availableCoupons, users.isLogin]).toEqual([undefined, false])
  // Counted after the first refresh has settled, so that any request made by the two signed-out
  // calls would show up as a difference.
  const asked = http.requests.length
  await logic.refresh()
  expect(await logic.switchIdentity('companion')).toBe(false)
  expect(http.requests).toHaveLength(asked)
})

test('a change of identity counts more than what was read before it', async () => {
  // This answer still says PLAYER and is released only after the switch. Merged then, it would
  // bring the player's panel back.
  const arrive = http.late('GET /api/v1/users/get-info', () => ({ ...ann, companionSummary }))
  http.on('POST /api/v1/users/switch-identity', ({ body }) => ({
    ...ann,
    token: '',
    currentIdentity: body.targetIdentity,
    companionSummary,
  }))
  const refreshed = logic.refresh()
  expect(await logic.switchIdentity('companion')).toBe(true)
  arrive()
  await refreshed
  expect([users.user.shouldShowCompanionProfilePanel, users.token]).toEqual([true, 't'])
})

test('a status shows at once, and goes back when it can’t be stored', async () => {
  const { companionStatus } = logic
  const arrive = http.late(
    'POST /api/v1/companions/manage/online-visibility',
    () => new ApiResult(500, null, '忙'),
  )
  const hidden = companionStatus.updateOnlineVisibility('hidden')
  const status = () => users.user.companionSummary?.onlineVisibilityStatus
  // Checked with nothing awaited since the call: the new value and the entry in submitting are set
  // synchronously, before the request can answer.
  expect([status(), companionStatus.submitting.size]).toEqual(['hidden', 1])
  arrive()
  await hidden
  expect([status(), companionStatus.submitting.size]).toEqual(['online', 0])
  expect(toasts.at(-1)).toBe('忙')

  http.on('POST /api/v1/companions/manage/accept-order-status', ({ body }) => ({
    ...companionSummary,
    ...body,
    canManage: 'true',
  }))
  // Already the current value, so this call ends without a request or a toast; the next one does
  // the storing.
  await companionStatus.updateAcceptOrderStatus('available')
  await companionStatus.updateAcceptOrderStatus('unavailable')
  expect(users.user.companionSummary).toMatchObject({
    acceptOrderStatus: 'unavailable',
    canSwitchPanel: true,
    displayOnlineStatus: 'ONLINE',
  })
  expect(toasts.at(-1)).toBe('已暂停接单')
})

test('a status outlives a look from before it, and a lost answer is looked up', async () => {
  const { companionStatus } = logic
  const paused = { ...companionSummary, acceptOrderStatus: 'UNAVAILABLE' }
  const status = () => users.user.companionSummary?.acceptOrderStatus
  // Holds a read that still says AVAILABLE until the pause has been stored. The change cancels
  // that look, so its answer is ignored.
  const arrive = http.late('GET /api/v1/users/get-info', () => ({ ...ann, companionSummary }))
  const refreshed = logic.refresh()
  http.on('POST /api/v1/companions/manage/accept-order-status', () => ({ ...paused, canManage: true }))
  await companionStatus.updateAcceptOrderStatus('unavailable')
  arrive()
  await refreshed
  expect(status()).toBe('unavailable')

  http
    .on('POST /api/v1/companions/manage/accept-order-status', () => {
      // Stands for a request whose outcome is unknown, unlike the 500 above: the status goes back
      // to unavailable first, and then the record is read again.
      throw new TypeError('Failed to fetch')
    })
    .on('GET /api/v1/users/get-info', () => ({ ...ann, companionSummary }))
  await companionStatus.updateAcceptOrderStatus('available')
  // The second look isn't awaited by the update, so the test polls until the record's AVAILABLE
  // has been merged.
  await vi.waitFor(() => expect(status()).toBe('available'))
})

test('of two statuses changed at once, each counts as its own answer says', async () => {
  const { companionStatus } = logic
  // Neither answer has heard of the other change.
  const answer = ({ body }: FakeCall) => ({ ...companionSummary, ...body, canManage: true })
  const arrive = http.late('POST /api/v1/companions/manage/online-visibility', answer)
  http.on('POST /api/v1/companions/manage/accept-order-status', answer)
  const hidden = companionStatus.updateOnlineVisibility('hidden')
  await companionStatus.updateAcceptOrderStatus('unavailable')
  const both = { acceptOrderStatus: 'unavailable', onlineVisibilityStatus: 'hidden' }
  expect(users.user.companionSummary).toMatchObject(both)
  // The first request answers last, when the second is no longer in submitting. Its answer says
  // AVAILABLE, yet the pause has to survive.
  arrive()
  await hidden
  expect(users.user.companionSummary).toMatchObject(both)
})

test('who signs out while a status is stored hears no more of it', async () => {
  const arrive = http.late(
    'POST /api/v1/companions/manage/online-visibility',
    () => new ApiResult(500, null, '忙'),
  )
  const hidden = logic.companionStatus.updateOnlineVisibility('hidden')
  users.user = UserResp.anonymous
  arrive()
  await hidden
  // The failure neither shows a toast nor writes the old status into the anonymous user, which
  // would give it a companion summary.
  expect([toasts, users.user.companionSummary]).toEqual([[], undefined])
})
