/*
 * Feeds hand-written JSON to the invite order models and checks what they make of it. Most cases
 * are replies with gaps, blanks or values of the wrong kind, which have to end in a default, an
 * empty list or undefined instead of an exception. The request cases go the other way, from typed
 * wishes to the JSON that is sent. The last case covers page arguments, which are parsed by the
 * same readers. No case depends on another.
 */
import { expect, test } from 'vitest'
import {
  InviteOrderBidCreateReq,
  InviteOrderDetailResp,
  InviteOrderHallResp,
  InviteOrderListResp,
  InviteOrderSummaryResp,
} from './invite_order_models'
import {
  InviteOrderFormConfigResp,
  InviteOrderPreviewReq,
  InviteOrderPreviewResp,
  InvitePriceOption,
} from './invite_order_publish_models'
import {
  InviteOrderConfirmRouteArgs,
  InviteOrderCouponRouteArgs,
  InviteOrderDetailRouteArgs,
  InviteOrderRouteArgs,
} from './invite_order_route_args'

test('a configuration that says nothing has the usual rules and tips', () => {
  const { skills, ruleConfig, publishAllowed, publishTips } = InviteOrderFormConfigResp.fromJson({})
  // Object.values follows the order in which the rule fields are declared, so adding or moving a
  // field changes this list.
  expect([skills, publishAllowed, Object.values(ruleConfig)]).toEqual([
    [],
    true,
    [1, 40, 900, 3, 5, 420, false],
  ])
  expect([publishTips.confirmText, publishTips.items.length]).toEqual(['我知道了', 3])
  // A blank title counts as missing, while a list with one tip replaces the three usual ones
  // instead of joining them.
  const own = InviteOrderFormConfigResp.fromJson({
    publishTips: { title: ' ', items: ['先看看'] },
  }).publishTips
  expect([own.title, own.items]).toEqual(['发布邀约小提示', ['先看看']])
})

// Null counts as left out and so allows publishing, but an empty string is an answer and denies
// it.
test.each([
  [['0', 'false', 'no', 0, false, ''], false],
  [['1', ' TRUE ', 1, true, null, undefined], true],
])('publishing is allowed unless %j denies it: %j', (values, isAllowed) => {
  for (const publishAllowed of values)
    expect(InviteOrderFormConfigResp.fromJson({ publishAllowed }).publishAllowed).toBe(isAllowed)
})

test('skills, levels and prices have names even where the back end has none', () => {
  // The 7 is dropped from the list because it is no record, and levelTwoOptions, an object where a
  // list belongs, becomes an empty list.
  const { skills } = InviteOrderFormConfigResp.fromJson({
    skills: [{ skillName: '连麦', levelOneLabel: ' ', levelOneOptions: [7, { levelTwoOptions: {} }] }],
  })
  expect(skills).toMatchObject([
    {
      displayName: '连麦',
      skillTagLabel: '',
      levelOneLabel: '一级分类',
      levelOneOptions: [{ levelTwoOptions: [] }],
    },
  ])
  // Without displayText the label is built from the amount, so 30 gives "30钻".
  const prices = [{ diamondAmount: 30 }, { diamondAmount: 30, displayText: '30钻/局' }]
  expect(prices.map((price) => InvitePriceOption.fromJson(price).priceText)).toEqual(['30钻', '30钻/局'])
})

test('a preview finds a coupon by its id, the usable ones first', () => {
  // The text "3.9" is not a whole number, so quantity falls back to 1 instead of being cut to 3.
  // The coupon id arrives under its second name, selectedCouponId.
  const { couponPreview, quantity, appliedCouponId } = InviteOrderPreviewResp.fromJson({
    quantity: '3.9',
    selectedCouponId: 'a',
    couponPreview: {
      availableCoupons: [{ id: 'a', title: '新' }],
      unavailableCoupons: [{ id: 'a', title: '旧' }, { id: 'b' }],
    },
  })
  expect([quantity, appliedCouponId, couponPreview.hasCoupons]).toEqual([1, 'a', true])
  // Both lists hold an "a"; the usable one wins because its list is searched first. The id is
  // trimmed before the search, and a blank or absent one finds nothing.
  const found = [' a ', 'b', 'c', ' ', undefined].map((id) => couponPreview.findById(id))
  expect(found.map((coupon) => coupon?.title)).toEqual(['新', '', undefined, undefined, undefined])
})

test('a wish names only what is chosen', () => {
  const wish = {
    skillId: ' talk ',
    levelOneId: ' ',
    levelTwoId: 'x',
    priceOptionId: 'p',
    quantity: 0,
    genderRequirement: 'female',
    useCoupon: false,
    remark: ' ',
  } as const
  // Blank levelOneId and remark leave no key behind, quantity 0 is raised to 1, and useCoupon
  // stays although it is false.
  expect(InviteOrderPreviewReq.toJson(wish)).toEqual({
    skillId: 'talk',
    levelTwoId: 'x',
    priceOptionId: 'p',
    quantity: 1,
    genderRequirement: 'FEMALE',
    useCoupon: false,
  })
  const bid = InviteOrderBidCreateReq.toJson({ bidType: 'quick', message: ' ' })
  expect(bid).toEqual({ bidType: 'QUICK' })
})

// A known role wins over isMine. "UNKNOWN" is treated like a missing role, so isMine "1" makes an
// owner; a summary that is no record leaves companion.
test.each([
  [{ viewerRole: 'OWNER', summary: { isMine: false } }, 'owner'],
  [{ viewerRole: 'UNKNOWN', summary: { isMine: '1' } }, 'owner'],
  [{ summary: 'odd' }, 'companion'],
])('who looks at %j is the %s', (json, role) => {
  expect(InviteOrderDetailResp.fromJson(json).viewerRole).toBe(role)
})

test('a detail has its bids and its service order wherever they stand', () => {
  const bidsOf = (json: object) => InviteOrderDetailResp.fromJson(json).bids.map(({ id }) => id)
  const bidPage = { list: [{ id: 1 }, { id: 2 }], items: [{ id: 3 }] }
  // The page's list is read only when bids is null or absent. The text "odd" is present, so it
  // hides the page and yields no bids; items is never read as another name for list.
  expect([{ bidPage }, { bids: 'odd', bidPage }, { bidPage: { items: [] } }].map(bidsOf)).toEqual([
    ['1', '2'],
    [],
    [],
  ])
  // An empty serviceOrderId on the detail gives way to the one in its summary, which is trimmed to
  // "9".
  const detail = InviteOrderDetailResp.fromJson({
    summary: { linkedServiceOrderId: ' 9 ' },
    serviceOrderId: '',
    myBid: 'odd',
  })
  expect([detail.normalizedServiceOrderId, detail.myBid]).toEqual(['9', undefined])
  expect(InviteOrderDetailResp.fromJson({}).hasLinkedServiceOrder).toBe(false)
})

test('lists and orders have one of several names; an empty id stays', () => {
  const { items } = InviteOrderListResp.fromJson({ rows: [{ inviteOrderId: 4, state: 'expired' }, 'x'] })
  expect(items).toMatchObject([{ id: '4', status: 'expired' }])
  // The first name that is present decides, even with a useless value: items as an object hides
  // the filled list, just as the empty id below hides orderId 4.
  expect(InviteOrderListResp.fromJson({ items: {}, list: [{}] }).items).toEqual([])
  expect(InviteOrderSummaryResp.fromJson({ id: '', orderId: 4, status: 'OPEN' })).toMatchObject({
    id: '',
    status: 'unknown',
  })
  expect(InviteOrderHallResp.fromJson({ cursor: ' ', hasMore: 1 }).nextCursor).toBeUndefined()
})

test('pages open with what they need, as a record or a map, or not at all', () => {
  // toEqual ignores keys that are undefined, so the blank skill id and the absent levels need not
  // be listed.
  expect(InviteOrderRouteArgs.fromRaw({ initialSkillId: ' ' })).toEqual({ source: '' })
  // tryParse is handed over without its object, which works because it doesn't use this.
  const ids = [{ inviteOrderId: 42 }, { inviteOrderId: ' ' }, '42'].map(InviteOrderDetailRouteArgs.tryParse)
  expect(ids).toEqual([{ inviteOrderId: '42' }, undefined, undefined])

  const preview = { priceOption: { id: 'p' } }
  const selection = { skillId: 's' }
  const args = InviteOrderConfirmRouteArgs.tryParse({ preview, selection, publishTag: 7 })
  expect(args).toMatchObject({ publishTag: '7', ruleConfig: { maxQuantity: 1 } })
  // Arguments that are already parsed come back as the same object, not as a copy.
  expect(InviteOrderConfirmRouteArgs.tryParse(args)).toBe(args)
  for (const wrong of [{ preview }, { selection }, undefined])
    expect(InviteOrderConfirmRouteArgs.tryParse(wrong)).toBeUndefined()
  // The coupon page needs only a price option with an id, no selection.
  const coupon = [{ preview }, {}].map((each) => InviteOrderCouponRouteArgs.tryParse(each) !== undefined)
  expect(coupon).toEqual([true, false])
})
