/*
 * Runs DecorationMallLogic against a fake back end whose state is a few variables: the items, the
 * balance and the selected type. The mall's answer is built from them at each request, so a test
 * changes the back end by assigning to them and then loads or acts. Checks look at the tab's
 * products, at the user whom the logic dresses, and at the toasts. Most cases are about answers
 * that are lost, late or refused, where neither money nor what is on screen may go wrong.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { UserManager } from '../../manager/user/user_manager'
import { UserStore } from '../../manager/user/user_store'
import { UserResp } from '../../model/user/user_resp'
import { HttpError } from '../../platform/http/http_engine'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { DecorationMallLogic, resolvePrimaryAction } from './decoration_mall_logic'

/**
 * At 50 diamonds it is within the starting balance of 100.
 */
const week = { optionId: 'week', priceDiamonds: 50, durationDays: 7 }
const frame = (itemId: string, more: object = {}): JsonMap => ({
  itemId,
  name: itemId,
  effectImageUrl: `${itemId}.webp`,
  purchaseOptions: [week],
  ...more,
})

let items: readonly JsonMap[] = []
let balanceDiamonds: number | undefined = 100
let selectedType = 'AVATAR_FRAME'
let http = new FakeHttp()
let store = new UserStore()
let users = new UserManager({ store })
let logic = new DecorationMallLogic({ users })

/**
 * A function, so that each answer has the values of its moment.
 */
const page = () => ({ balanceDiamonds, selectedType, items })
/** What the back end answers to an action, which is on the item from then on. */
const answers = (path: string, status: string) =>
  http.on(`POST /api/v1/decorations/${path}`, ({ body }) => {
    items = items.map((item) => (item.itemId === body.itemId ? { ...item, status } : item))
    return page()
  })

// Opening already loads the mall once, and settling lets that load end, so tests start with a
// filled tab and one request made.
beforeEach(async () => {
  items = [frame('cat'), frame('moon'), frame('old', { status: 'OWNED', ownedAt: '2026-01-01 00:00:00' })]
  balanceDiamonds = 100
  selectedType = 'AVATAR_FRAME'
  http = new FakeHttp().on('GET /api/v1/decorations/mall', page)
  store = new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() })
  users = new UserManager({ store })
  await users.saveUser(UserResp.fromJson({ userId: 'ann', token: 't', diamonds: 100 }))
  logic = new DecorationMallLogic({
    users,
    api: new ApiClient(http),
    clock: new FakeClock(1_800_000_000_000),
  })
  logic.open()
  await settle()
})

const shelf = (type = logic.selectedType) =>
  logic
    .tabStateFor(type)
    .products.map(({ itemId, status }) => `${itemId} ${status}`)
    .join()
/**
 * Looked up afresh at each call, since products are replaced when their status changes. It has to
 * be in the selected tab.
 */
const product = (itemId: string) =>
  logic.tabStateFor(logic.selectedType).products.find((each) => each.itemId === itemId)!
const buy = (itemId: string) => logic.buyProduct(product(itemId), product(itemId).purchaseOptions[0]!)

test('what is bought and put on stands first, on the user too, though nothing of it can be stored', async () => {
  answers('purchase', 'USING')
  balanceDiamonds = 50
  // The logic only logs a failed save, so the purchase still counts and the user in memory still
  // changes.
  vi.spyOn(store, 'write').mockRejectedValue(new Error('full'))
  expect([await buy('moon'), toasts]).toEqual([true, ['购买成功，已自动穿戴']])
  expect(shelf()).toBe('moon using,old owned,cat notOwned')
  const { avatarFrame, avatarFrameSnapshot, diamonds } = users.user
  expect([avatarFrame, avatarFrameSnapshot?.itemId, diamonds]).toEqual(['moon.webp', 'moon', 50])

  answers('unequip', '')
  await logic.unequipCurrent(product('moon'))
  expect([users.user.avatarFrame, users.user.avatarFrameSnapshot]).toEqual(['', undefined])
  expect([shelf(), logic.selectedProduct]).toEqual(['moon owned,old owned,cat notOwned', undefined])
  expect(logic.previewModel).toMatchObject({ title: '头像框预览', avatarFrame: { isEmpty: true } })
})

// Equipping takes a balance of 0 for a missing one, so the 100 known before stays, in the mall and
// on the user.
test.each([0, undefined])('a balance of %s after putting something on is none', async (balance) => {
  answers('equip', 'USING')
  balanceDiamonds = balance
  expect(await logic.equipProduct(product('old'))).toBe(true)
  expect([logic.balanceDiamonds, users.user.diamonds, shelf()]).toEqual([
    100,
    100,
    'old using,cat notOwned,moon notOwned',
  ])
})

test('nobody pays twice for one thing, nor for what they can’t have', async () => {
  const ids: unknown[] = []
  http.on('POST /api/v1/decorations/purchase', ({ body }) => {
    ids.push(body.clientRequestId)
    // A timeout leaves open whether the back end has taken the money.
    throw new HttpError('receiveTimeout')
  })
  // The second call finds the first still busy and gives false without a request.
  expect(await Promise.all([buy('cat'), buy('cat')])).toEqual([false, false])
  await buy('cat')
  // Two requests went out, from the first and the third call, with one clientRequestId between
  // them, by which the back end can tell that it is the same purchase.
  expect([ids.length, new Set(ids).size, shelf()]).toEqual([2, 1, 'old owned,cat notOwned,moon notOwned'])

  // One costs 101, a single diamond more than the balance; the other is barred by the back end.
  // Both are refused before a request, so the count of ids stays at 2.
  items = [
    frame('dear', { purchaseOptions: [{ ...week, priceDiamonds: 101 }] }),
    frame('first', { purchaseEligible: false, purchaseDisabledReason: '榜一可购' }),
  ]
  await logic.loadInitial()
  toasts.length = 0
  expect([await buy('dear'), await buy('first'), ids.length]).toEqual([false, false, 2])
  expect(toasts).toEqual(['钻石余额不足，请先充值', '榜一可购'])
})

test('what was bought without an answer is told of and put on all the same', async () => {
  // The purchase goes through, but its answer is lost.
  http.on('POST /api/v1/decorations/purchase', () => {
    items = [frame('cat', { status: 'USING' })]
    balanceDiamonds = 50
    throw new HttpError('receiveTimeout')
  })
  // An error that reached the logic's own catch would give false, so true means that the loss was
  // already made good while asking.
  expect([await buy('cat'), toasts]).toEqual([true, ['购买成功，已自动穿戴']])
  // Old and moon are still there although the back end now lists cat alone: the purchase updates
  // the tab's products and doesn't reload the page.
  expect(shelf()).toBe('cat using,old owned,moon notOwned')
  expect([users.user.avatarFrame, users.user.diamonds]).toEqual(['cat.webp', 50])
})

test('what is refused shows as it has become meanwhile, or stays as it was', async () => {
  http.on('POST /api/v1/decorations/equip', () => new ApiResult(403, null, '已过期'))
  items = [frame('old', { status: 'EXPIRED' })]
  expect(await logic.equipProduct(product('old'))).toBe(false)
  // The refusal has started a quiet load, which doesn't show as busy.
  expect(logic.tabStateFor('avatarFrame').viewState).toBe('idle')
  await settle()
  expect(shelf()).toBe('old expired')
  // Now the load after the refusal fails too. Being quiet, it leaves the products and the state of
  // the tab as they were.
  http.on('GET /api/v1/decorations/mall', () => new ApiResult(500, null, '系统繁忙'))
  await logic.equipProduct(product('old'))
  await settle()
  expect([shelf(), logic.tabStateFor('avatarFrame').viewState]).toEqual(['old expired', 'idle'])
})

test('an answer from before a purchase doesn’t take it back', async () => {
  const late: (() => void)[] = []
  http.on('GET /api/v1/decorations/mall', () => {
    // Taken when the request comes in, so the first answer still has cat as not owned, however
    // late it arrives.
    const before = page()
    return new Promise((done) => late.push(() => done(before)))
  })
  answers('purchase', 'USING')
  // Not awaited: this load must still be on its way when cat is bought.
  void logic.loadInitial()
  await settle()
  await buy('cat')
  await settle()
  late[0]?.()
  await settle()
  // The purchase found the tab loading and asked again, which also made the first load outdated,
  // so its answer is ignored.
  expect(late).toHaveLength(2)
  expect(shelf()).toContain('cat using')
  late[1]?.()
  await settle()
  expect([shelf(), logic.tabStateFor('avatarFrame').viewState]).toEqual([
    'old owned,cat using,moon notOwned',
    'idle',
  ])
})

test('the bubbles’ page says which one the user wears, also that it is none', async () => {
  const bubble = { type: 'CHAT_BUBBLE', itemId: 'soda', chatBubbleMaterialUrl: 's.webp', status: 'USING' }
  items = [bubble]
  selectedType = 'CHAT_BUBBLE'
  // Not awaited, to see the stage while the page is loading; the selected type has changed by
  // then.
  const loading = logic.selectTab('chatBubble')
  // The stage says "今晚聊天用当前消息框" meanwhile, and names no mall.
  expect(logic.previewModel.title).toBe('消息框预览')
  await loading
  expect(users.user.chatBubbleSnapshot?.itemId).toBe('soda')
  logic.selectProduct(product('soda'))
  // No bubble is in use any more, so the page takes the bubble off the user. The selected product
  // stays selected and gets its new status.
  items = [{ ...bubble, status: 'OWNED' }]
  await logic.loadInitial()
  expect([users.user.chatBubbleSnapshot, logic.selectedProduct?.status]).toEqual([undefined, 'owned'])
})

test('a mall without frames begins with what it has', async () => {
  http.on('GET /api/v1/decorations/mall', () => ({ ...page(), types: ['CHAT_BUBBLE', 'MOUNT'] }))
  await logic.loadInitial()
  // The logic starts with frames, which this mall lacks, so it moves to the first tab there is.
  // The load of that tab is not awaited by loadInitial and needs the extra settling.
  await settle()
  expect([logic.selectedType, logic.tabStateFor('chatBubble').viewState]).toEqual(['chatBubble', 'idle'])
})

test('a failed load keeps what was there, and looking again tries again', async () => {
  http.on('GET /api/v1/decorations/mall', () => new ApiResult(500, null, '系统繁忙'))
  await logic.loadInitial()
  const tab = logic.tabStateFor('avatarFrame')
  expect([tab.viewState, tab.errorText, tab.products.length]).toEqual(['error', '系统繁忙', 3])
  http.on('GET /api/v1/decorations/mall', page)
  await logic.selectTab('avatarFrame')
  await logic.selectTab('avatarFrame')
  // The three requests are the opening, the failed load and the first selectTab. The second one
  // finds a usable tab and asks for nothing.
  expect([tab.viewState, http.requests.length]).toEqual(['idle', 3])
})

// An expired product can be bought again, unless it is only given as a reward; without purchase
// options there is nothing to buy either, and so no action.
test.each([
  ['OWNED', {}, 'equip'],
  ['USING', {}, 'cancel'],
  ['EXPIRED', {}, 'buy'],
  ['EXPIRED', { accessMode: 'REWARD_ONLY' }, undefined],
  ['NOT_OWNED', { purchaseOptions: [] }, undefined],
])('%s %j: %s', async (status, more, action) => {
  items = [frame('one', { status, ...more })]
  await logic.loadInitial()
  expect(resolvePrimaryAction(product('one'))).toBe(action)
})
