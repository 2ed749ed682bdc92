// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { RouteContext } from '../../../lib_base/routers/route_context'
import { settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { toasts } from '../../../lib_base/testing/toasts'
import { OrderDetailResp } from '../../../model/order/order_detail_models'
import {
  OrderReviewInfoResp,
  type OrderReviewRole,
  OrderReviewTagOptionsResp,
} from '../../../model/order/order_review_models'
import { AppOrderCenterApiService } from '../../../service/order/order_center_api_service'
import { showOrderCancelReasonSheet } from './order_reason_sheet'
import { confirmRefundApply } from './order_refund_decision_dialog'
import { askForReview } from './order_review_sheet'
import { showOrderReviewDetailSheet } from './order_reviews_sheet'

// Puts one known page back before each test, so that a sheet left open by the last one isn't on
// top when draw looks.
beforeEach(() => {
  void appNavigator.replaceAll('/orders/detail')
})

/** Draws what is on top, as the app would. */
async function draw() {
  // The tags are loaded asynchronously before a sheet opens. Without this wait, the top route
  // would still be the page below it.
  await settle()
  const route = appNavigator.top!
  const root = document.createElement('div')
  // The context hands the sheet its route. Buttons close the sheet through useRoute, so without it
  // the promises awaited in the tests would stay open.
  act(() => render(<RouteContext value={route}>{route.options.view?.(route)}</RouteContext>, root))
  // Takes keys without their common beginning, so 'review_confirm' finds
  // order_center_review_confirm. Each tap has its own act, so the next one meets the redrawn
  // sheet. A key that isn't there is passed over silently and shows only in what is expected
  // afterwards.
  const tap = (...keys: readonly string[]) => {
    for (const key of keys) {
      act(() => root.querySelector<HTMLElement>(`[data-key="order_center_${key}"]`)?.click())
    }
  }
  return { root, tap }
}

/**
 * Codes are the labels in capitals, so a mix-up of tags and tagCodes can be seen in the result.
 */
const named = (...labels: readonly string[]) => labels.map((label) => ({ code: label.toUpperCase(), label }))
const loadTags = async () =>
  OrderReviewTagOptionsResp.fromJson({
    buyerTags: named('a', 'b', 'c', 'd'),
    companionLikeTags: named('kind'),
    companionDislikeTags: named('late'),
  })
const page = () => appNavigator.topPage!
const asking = () => ({ page: page(), userId: 'ann', orderId: '1', loadTags })
const ask = (role: OrderReviewRole) => askForReview({ ...asking(), role })

test('a buyer gives stars and at most three tags, in the order of their choice', async () => {
  const asked = ask('buyer')
  const { tap } = await draw()
  // C, A and B fill the three places, D is refused with the toast, and the second A takes A off
  // again. That leaves C and B, so D fits in at the end below.
  tap('review_star_2', 'review_tag_C', 'review_tag_A', 'review_tag_B', 'review_tag_D', 'review_tag_A')
  expect(toasts).toEqual(['最多选择3个标签'])
  tap('review_tag_D', 'review_confirm')
  const tags = { tags: ['c', 'b', 'd'], tagCodes: ['C', 'B', 'D'] }
  expect(await asked).toEqual({ role: 'buyer', rating: 2, content: '', ...tags })
})

test('a companion says first how it was; another feeling has other reasons', async () => {
  const asked = ask('companion')
  const { tap } = await draw()
  // There is no feeling yet, so this brings up the toast and leaves the sheet open; the taps below
  // go on in the same one.
  tap('review_confirm')
  expect(toasts).toEqual(['请选择你的感受'])
  // KIND belongs to the liked tags. The change to dislike empties the choice, which is why the
  // form comes back without tags.
  tap('review_like', 'review_tag_KIND', 'review_dislike', 'review_confirm')
  expect(await asked).toEqual({ role: 'companion', liked: false, content: '', tags: [], tagCodes: [] })
})

test('a review to be changed starts as it was', async () => {
  // Three things are put right at the start: the rating 0 becomes 1, the spaces around the text
  // go, and 'gone' is dropped because it isn't offered. The tag 'b' is found by its label and
  // comes back with the code B.
  const initialReview = OrderReviewInfoResp.fromJson({ rating: 0, content: ' 好 ', tags: ['b', 'gone'] })
  const asked = askForReview({ ...asking(), role: 'buyer', initialReview })
  const { tap } = await draw()
  tap('review_confirm')
  expect(await asked).toEqual({ role: 'buyer', rating: 1, content: '好', tags: ['b'], tagCodes: ['B'] })
})

test('a review that couldn’t be sent is there again for its writer, until it is there or its ground has changed', async () => {
  const http = new FakeHttp().on('POST /api/v1/service-orders/2/reviews', () => ({}))
  const first = OrderReviewInfoResp.fromJson({ rating: 3, content: '还行' })
  type Way = Partial<Parameters<typeof askForReview>[0]>
  // Opens the sheet, makes the taps and confirms. Called without keys it gives back what the sheet
  // started with, which is how the drafts are made visible here.
  const write = async (way: Way, ...keys: readonly string[]) => {
    const asked = askForReview({ ...asking(), orderId: '2', role: 'buyer', ...way })
    const { tap } = await draw()
    tap(...keys, 'review_confirm')
    return asked
  }
  // What a new review starts with when no draft is found.
  const blank = { rating: 5, tagCodes: [] }
  const written = await write({}, 'review_star_2', 'review_tag_C', 'review_tag_A')
  expect(written).toMatchObject({ rating: 2, tagCodes: ['C', 'A'] })
  const again = await write({})
  expect(again).toEqual(written)
  // User and order are both part of what a draft is kept under, so changing either one starts a
  // blank review.
  for (const other of [{ userId: 'bo' }, { orderId: '3' }]) expect(await write(other)).toMatchObject(blank)
  // Once the review has been sent successfully its draft is gone, and the next sheet for the same
  // order is blank again.
  await new AppOrderCenterApiService(new ApiClient(http)).review('2', again!)
  expect(await write({})).toMatchObject(blank)

  await write({ initialReview: first }, 'review_star_1')
  // The draft brings back its one star instead of the three of the review, together with the text
  // that the form had taken over from it.
  expect(await write({ initialReview: first })).toMatchObject({ rating: 1, content: '还行' })
  const changed = first.copyWith({ rating: 4 })
  // The starting review is part of the draft's key too. A copy with four stars finds no draft, so
  // the sheet begins with the copy and not with the one star.
  expect(await write({ initialReview: changed })).toMatchObject({ rating: 4 })

  const role = 'companion'
  // The feeling has to return along with the tag: without it the list of tags would be empty at
  // the start and LATE would be filtered out.
  await write({ role }, 'review_dislike', 'review_tag_LATE')
  expect(await write({ role })).toMatchObject({ liked: false, tagCodes: ['LATE'] })
})

test('without tags nothing is asked, nor on a page that has been left', async () => {
  const failing = () => Promise.reject(new Error('no answer'))
  expect(await askForReview({ ...asking(), role: 'buyer', loadTags: failing })).toBeUndefined()
  expect(toasts).toEqual(['评价标签加载失败'])
  // Not awaited yet, so that the page is left while the tags are still loading. No sheet may then
  // open over /home.
  const late = ask('buyer')
  void appNavigator.push('/home')
  expect([await late, appNavigator.top?.name]).toEqual([undefined, '/home'])
})

// The writer sees their own review with and without the right to change it, then the other side
// sees it. The reviews carry no ids, so the names rest on those of the order.
test.each([
  ['ann', true, '你评价了 月亮'],
  ['ann', false, '你评价了 月亮'],
  ['bo', true, '小北评价了 你'],
])('to %s, while a change is allowed: %s, the reviews read %s', async (userId, canEditOnce, title) => {
  const order = {
    buyerUserId: 'ann',
    buyerNickname: '小北',
    companionUserId: 'bo',
    companionNickname: '月亮',
  }
  const detail = OrderDetailResp.fromJson({
    order,
    buyerReview: { rating: 3, canEditOnce },
    companionReview: {},
  })
  // The userId comes last to replace the one from asking. The sheet stays open to the end of the
  // test, so its promise isn't awaited.
  void showOrderReviewDetailSheet({ ...asking(), detail, userId })
  const { root } = await draw()
  // The first heading belongs to the buyer's review. Only the space before 评价了 is removed; the one
  // after it stays, as in the expected titles.
  expect(root.querySelector('h3')?.textContent?.replace(/\s+评/, '评')).toBe(title)
  const canEdit = root.querySelector('[data-key=order_center_review_detail_edit]') !== null
  // Both are needed: the viewer is the buyer, and a change is still allowed.
  expect(canEdit).toBe(userId === 'ann' && canEditOnce)
})

test('only the button that goes on means yes; a companion finds it on the left', async () => {
  // Each row names who is asked, the side that is tapped and the answer expected: going on is
  // right for a buyer and left for a companion.
  for (const [isCompanion, side, answer] of [
    [false, 'right', true],
    [false, 'left', false],
    [true, 'right', false],
    [true, 'left', true],
  ] as const) {
    const asked = confirmRefundApply(isCompanion)
    const { root } = await draw()
    // Matched by the end of the key, so the test depends only on the side and not on how the key
    // begins.
    root.querySelector<HTMLElement>(`[data-key$="_${side}_button"]`)?.click()
    expect(await asked, `${side} for a companion: ${isCompanion}`).toBe(answer)
  }
  // Going back without tapping a button has to count as no, and to give false rather than
  // undefined.
  const left = confirmRefundApply(true)
  appNavigator.back()
  expect(await left).toBe(false)
})

test('an order is cancelled for the reason in the middle of the wheel', async () => {
  const asked = showOrderCancelReasonSheet(false)
  const { tap } = await draw()
  // The first tap brings another reason into the choice, and the second confirms it.
  tap('cancel_陪玩师没有回复', 'cancel_confirm')
  expect(await asked).toEqual({ reason: 'companionNoReply', customText: '' })
  const busy = showOrderCancelReasonSheet(true)
  ;(await draw()).tap('cancel_confirm')
  // Confirmed without touching the wheel, so this is the reason a companion starts with.
  expect((await busy)?.reason).toBe('companionUnavailable')
  const left = showOrderCancelReasonSheet(false)
  ;(await draw()).tap('cancel_cancel')
  // The cancel button gives no reason at all, so a caller can tell it from a confirmed one.
  expect(await left).toBeUndefined()
})
