/*
 * Feeds route argument parsers with typed values, as the app passes them, and with loose texts, as
 * a link carries them, and expects equal results. Order confirmation has a test of its own: there
 * a blank service id rejects the whole, while an odd quantity or snapshot is replaced by a usable
 * value.
 */
import { expect, test } from 'vitest'
import { CompanionSpaceRouteArgs } from '../companion_space/companion_space_route_args'
import { GiftRecordRouteArgs } from '../gift/gift_record_route_args'
import { OrderCenterRouteArgs } from '../order/order_center_route_args'
import { OrderConfirmRouteArgs } from '../order/order_confirm_route_args'
import { ServiceOrderDetailRouteArgs } from '../order/service_order_route_args'
import { SkillCompanionListRouteArgs } from '../skill_companion/skill_companion_list_route_args'

// Each row holds a parser, the typed form and the link form. The parsers are handed over as bare
// functions, so they must work without `this`.
test.each([
  [
    CompanionSpaceRouteArgs.tryParse,
    { userId: '7', initialTab: 'skill', selfView: true },
    { userId: ' 7 ', initialTab: ' SKILL', selfView: 'Yes' },
  ],
  [
    OrderCenterRouteArgs.tryParse,
    { initialTab: 'companion', initialFilter: 'ongoing' },
    { initialTab: 'COMPANION', initialFilter: 'ONGOING' },
  ],
  [
    SkillCompanionListRouteArgs.tryParse,
    { skillId: '1', skillName: '声优', source: 'allSkills' },
    { id: 1, title: '声优', source: 'all_skills' },
  ],
  [GiftRecordRouteArgs.tryParse, { initialTab: 'received' }, { initialTab: 'RECEIVED', giftScene: ' ' }],
  [ServiceOrderDetailRouteArgs.tryParse, { serviceOrderId: '42' }, { serviceOrderId: ' 42 ', source: 'x' }],
])('%# a link says the same as the app itself', (read, typed, texts) => {
  expect(read(texts)).toEqual(read(typed))
  // Needed besides the comparison above: two undefined results would equal each other, but fail
  // here.
  expect(read(typed)).toMatchObject(typed)
})

test('an order needs companion, skill and service; what else is known may be missing or odd', () => {
  const ids = { companionUserId: 'c', companionSkillId: 's', serviceItemId: 'i' }
  const option = { companionSkillId: 's', id: 'i', priceDiamond: '20' }
  const args = OrderConfirmRouteArgs.tryParse({
    ...ids,
    quantity: 'two',
    companionSnapshot: 'odd',
    companionNickname: '小鱼',
    serviceOptions: [option, { ...option, canOrder: 'false' }, 'odd', { id: 'no skill' }],
  })
  expect(args).toMatchObject({ quantity: 1, companionSnapshot: { userId: 'c', nickname: '小鱼' } })
  // Of the four options one is left: the copy with canOrder 'false', the plain text and the one
  // without companionSkillId are expected to drop out.
  expect(args && OrderConfirmRouteArgs.orderableServiceOptions(args)).toEqual([
    expect.objectContaining({ serviceItemId: 'i', unitPriceDiamond: 20, unitTemplateName: '单' }),
  ])
  expect(OrderConfirmRouteArgs.tryParse({ ...ids, serviceItemId: ' ' })).toBeUndefined()
})
