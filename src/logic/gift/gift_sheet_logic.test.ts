/*
 * Tests GiftSheetLogic against a fake counter, with the app's navigator holding the sheet and its
 * dialogs. openSheet shows a sheet route, hands the logic to it, opens it and lets pending work
 * settle, so a test goes on after the first load was tried. A rose costs 10 diamonds and a crown
 * 1000; three crowns are what brings up the question before sending.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { settle } from '../../lib_base/testing/fake_clock'
import { toasts } from '../../lib_base/testing/toasts'
import type { GiftCounter, GiftSheetArgs } from '../../manager/gift/gift_sheet'
import { ChatGiftItem, SendChatGiftResp } from '../../model/gift/chat_gift_models'
import { GiftSheetLogic } from './gift_sheet_logic'

// The navigator is shared by the tests, so routes that one of them left open are replaced before
// the next.
beforeEach(() => {
  void appNavigator.replaceAll('/page')
})

const gift = (id: string, priceDiamond = 10) => ChatGiftItem.fromJson({ id, priceDiamond })
const [rose, crown] = [gift('rose'), gift('crown', 1000)]

/**
 * The sendGift it returns is the default mock. A test that passes its own in parts has to look at
 * that one instead.
 */
async function openSheet(parts: Partial<GiftCounter> = {}, args: Partial<GiftSheetArgs> = {}) {
  const sendGift = vi.fn<GiftCounter['sendGift']>(async () => SendChatGiftResp.fromJson({}))
  const counter = { cachedGifts: [rose, crown], refreshGifts: async () => [rose, crown], sendGift, ...parts }
  const { route } = appNavigator.show({ kind: 'sheet', args: { counter, ...args } })
  const logic = route!.own(new GiftSheetLogic(route!))
  logic.open()
  await settle()
  return { logic, route: route!, sendGift }
}

test('known gifts show at once; what is chosen stays chosen in the new list, if it is still there', async () => {
  // Each call of refreshGifts puts its own resolver here, so the test decides when that load ends.
  let answer = (_: readonly ChatGiftItem[]) => {}
  const refreshGifts = () => new Promise<readonly ChatGiftItem[]>((done) => (answer = done))
  const { logic } = await openSheet({ refreshGifts })
  expect([logic.state, logic.selected?.id]).toEqual(['idle', 'rose'])
  logic.selected = crown
  // The new crown is another object with another price. The choice is carried over by id, so
  // selected becomes the one for 900.
  answer([gift('tea'), gift('crown', 900)])
  await settle()
  expect([logic.selected?.priceDiamond, logic.gifts.length]).toEqual([900, 2])
  void logic.load()
  answer([gift('tea')])
  await settle()
  expect(logic.selected?.id).toBe('tea')
})

test('without gifts the sheet waits, says what went wrong, and tries again', async () => {
  // The rejection holds for one call: the load on opening fails, and the one after it gets the
  // rose.
  const refreshGifts = vi.fn(async () => [rose]).mockRejectedValueOnce(new Error('礼物库维护中'))
  const { logic } = await openSheet({ cachedGifts: [], refreshGifts })
  expect([logic.state, logic.viewStateError?.message]).toEqual(['error', '礼物库维护中'])
  await logic.load()
  expect([logic.state, logic.selected]).toEqual(['idle', rose])
  // With a gift on show, a failed load is silent: the state stays idle and no toast comes.
  refreshGifts.mockRejectedValueOnce(new Error('礼物库维护中'))
  await logic.load()
  expect([logic.state, logic.isRefreshing, toasts]).toEqual(['idle', false, []])
})

test('two quick taps on a dear gift ask once and send once; a refusal sends nothing', async () => {
  const { logic, route, sendGift } = await openSheet()
  logic.selected = crown
  logic.quantity = 3
  const answer = (isWanted?: boolean) => {
    // Runs right after both taps, without a wait between: one dialog must already stand, and the
    // second tap must not have added another.
    expect(appNavigator.routes.filter(({ kind }) => kind === 'dialog')).toHaveLength(1)
    appNavigator.top?.close(isWanted)
  }
  const refused = Promise.all([logic.send(), logic.send()])
  // Closing without a value gives undefined, which doesn't count as a yes.
  answer()
  await refused
  expect([sendGift.mock.calls.length, logic.isSending]).toEqual([0, false])

  const sent = Promise.all([logic.send(), logic.send()])
  answer(true)
  await sent
  expect(sendGift.mock.calls.map(([{ id }, quantity]) => [id, quantity])).toEqual([['crown', 3]])
  expect([route.isOpen, toasts]).toEqual([false, ['已送出']])
})

test('a sheet that went while it asked sends nothing, and a gift over the limit is never sent', async () => {
  const { logic, route, sendGift } = await openSheet()
  logic.selected = crown
  logic.quantity = 3
  const sent = logic.send()
  // Kept before the sheet closes, so that the question can still be answered with yes afterwards.
  const alert = appNavigator.top
  route.close()
  alert?.close(true)
  await sent

  // The first sheet's mock is handed on, so the zero below covers both sheets. Three crowns for
  // one receiver only raise a question; for two receivers they are blocked.
  const other = await openSheet({ sendGift }, { receivers: [{ userId: 'a' }, { userId: 'b' }] as never })
  other.logic.receivers?.toggleAll()
  other.logic.selected = crown
  other.logic.quantity = 3
  await other.logic.send()
  expect([sendGift.mock.calls.length, toasts]).toEqual([0, ['单次打赏金额已超上限，请减少金额后再试']])
})

test('a gift that is gone makes the list new before anything is sent', async () => {
  const sendGift = vi.fn().mockRejectedValueOnce(new Error('礼物不存在'))
  const refreshGifts = vi.fn(async () => [rose])
  const { logic, route } = await openSheet({ sendGift, refreshGifts })
  // Queued after opening, so it hits the reload that the failed send starts. The list therefore
  // stays stale, and the second send is refused.
  refreshGifts.mockRejectedValueOnce(new Error('x'))
  await logic.send()
  await settle()
  await logic.send()
  expect([logic.canSend, toasts]).toEqual([false, ['礼物已更新，请重新选择', '礼物列表刷新后才可发送']])
  await logic.load()
  sendGift.mockRejectedValueOnce(new Error('钻石余额不足，请先充值'))
  await logic.send()
  // Two calls, from the first and the last send; the one between was stopped before it reached the
  // counter.
  expect([route.isOpen, sendGift.mock.calls.length, toasts.at(-1)]).toEqual([true, 2, '余额不足，请充值'])
})
