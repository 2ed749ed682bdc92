/*
 * Feeds small pieces of JSON to the companion skill records and checks what they read, when they
 * count as complete and what they send back. Reading is lenient about what is missing and strict
 * about the wrong kind of container. Drafts are then varied through copyWith and judged by isValid
 * or toSubmitJson. The route arguments are tested on their own, as they are handed over as objects
 * and not read from JSON.
 */
import { expect, test } from 'vitest'
import { CompanionManageOverviewResp } from './companion_manage_overview_resp'
import { CompanionSkillContentDraft } from './companion_skill_content_draft'
import { CompanionSkillDetailResp } from './companion_skill_detail_resp'
import {
  CompanionSkillBonusRuleDraft,
  CompanionSkillPromotionDraft,
  CompanionSkillPromotionOptions,
} from './companion_skill_promotion_draft'
import { CompanionSkillDetailArgs, CompanionSkillServiceSettingArgs } from './companion_skill_route_args'
import { CompanionSkillServiceItemDraft } from './companion_skill_service_item_draft'

const detail = (json: object) => CompanionSkillDetailResp.fromJson(json)

test('a skill reads from whatever the back end leaves out, but not from something else', () => {
  // The status is matched without regard to blanks or case, and a gender scope that isn't known
  // becomes 'all'.
  const empty = detail({ contentReviewStatus: ' pending_approval ', skillLevelOptions: [{ genderScope: 7 }] })
  expect(empty.contentReviewStatus).toBe('pendingApproval')
  expect(empty.skillLevelOptions[0]).toEqual({ id: '', name: '', genderScope: 'all' })
  expect(empty.content).toMatchObject({ description: '', levelScreenshotUrls: [], voiceDurationSeconds: 0 })
  expect(empty.promotionOptions.bonusReachCounts).toEqual([3, 4, 5, 6, 7])
  // APPROVED is a status of the application, not of a skill's content, so it falls to 'unknown'.
  expect(detail({ contentReviewStatus: 'APPROVED' }).contentReviewStatus).toBe('unknown')
  // A missing list reads as empty, but a text or a map in its place throws, and so does a list
  // where the content should be.
  for (const wrong of [{ skillLevelOptions: 'x' }, { serviceItems: {} }, { content: [] }])
    expect(() => detail(wrong)).toThrow()
})

// The columns are the case, the price option, the service's own price and the expected text. The
// two prices differ, 20 and 5, so that the text shows which of them was used.
test.each([
  ['the words of its price', { displayText: '超值价', diamondAmount: 20 }, 5, '超值价'],
  ['the diamonds of its price', { displayText: ' ', diamondAmount: 20 }, 5, '20钻'],
  ['its own diamonds when its price is gone', { id: 'other' }, 5, '5钻'],
  ['nothing', { id: 'other' }, 0, ''],
])('a service without a price text shows %s', (_, option, unitPrice, text) => {
  // An option with the id 'other' is not found for 'a'. The second service has a text already and
  // must keep it.
  const { serviceItems } = detail({
    serviceItems: [{ skillPriceOptionId: 'a', unitPrice }, { skillPriceText: '旧价' }],
    skillPriceOptions: [{ id: 'a', ...option }],
  })
  expect(serviceItems.map(({ skillPriceText }) => skillPriceText)).toEqual([text, '旧价'])
})

test('a description counts as people see it, and so do the other limits', () => {
  const complete = CompanionSkillContentDraft.fromJson({
    skillLevelId: 'rank-1',
    description: '好'.repeat(30),
    levelScreenshotUrls: [' a ', '', 'a', 'b'],
    voiceIntroUrl: 'v',
    voiceDurationSeconds: 7,
  })
  // Blanks are trimmed before duplicates are dropped, so ' a ' and 'a' become one screenshot.
  expect(complete.levelScreenshotUrls).toEqual(['a', 'b'])
  // Each change is made to the complete draft alone, so a false comes from the changed field.
  const isValid = (changes: Parameters<typeof complete.copyWith>[0]) => complete.copyWith(changes).isValid
  // The family emoji is one character to a reader but 8 UTF-16 units. 130 of them make 1040 units
  // and still pass the limit of 250.
  for (const description of ['好'.repeat(30), '好'.repeat(250), '👨‍👩‍👧'.repeat(130)])
    expect(isValid({ description }), description).toBe(true)
  // The blanks around 29 characters don't count towards the minimum of 30. 29 emoji are too few as
  // well, though their length is 232.
  for (const description of [` ${'好'.repeat(29)} `, '好'.repeat(251), '👨‍👩‍👧'.repeat(29)])
    expect(isValid({ description }), description).toBe(false)
  // Both ends count: 7 and 15 seconds pass, 6 and 16 don't.
  expect([6, 7, 15, 16].map((voiceDurationSeconds) => isValid({ voiceDurationSeconds }))).toEqual([
    false,
    true,
    true,
    false,
  ])
})

test('what may be chosen falls back to the usual', () => {
  const options = (json: object) => CompanionSkillPromotionOptions.fromJson(json)
  // The 99 under the other key shows when that key is read instead of the first.
  const amounts = (list: unknown) =>
    options({ firstOrderDiscountAmounts: list, firstOrderOptions: [99] }).firstOrderDiscountAmounts
  const usual = [10, 20, 30, 40, 50]
  // Numbers, texts and maps with a value or a count are all read. The second 10, -5 and 'x' drop
  // out, and the rest is sorted.
  expect(amounts([30, { value: 10 }, '20', 10, -5, 'x', { count: 40 }])).toEqual([10, 20, 30, 40])
  // A list without a usable amount, or a text instead of a list, gives the usual amounts and not
  // the 99. Only null, below, leads to the other key.
  expect([amounts([]), amounts([0, -1]), amounts('5')]).toEqual([usual, usual, usual])
  expect(amounts(null)).toEqual([99])
  // Here 2 is taken even as a text, while 0, 4 and 'x' give 3.
  expect(['2', 0, 4, 'x'].map((maxBonusRules) => options({ maxBonusRules }).maxBonusRuleCount)).toEqual([
    2, 3, 3, 3,
  ])
  const gifts = (reach: number, bonusGiftCounts?: readonly number[]) =>
    options({ bonusGiftCounts }).bonusGiftCountsForReach(reach)
  // A gift must stay below the reach: 3 allows 1 and 2, and 1 allows nothing. With a reach of 4
  // neither 5 nor 6 fits, so a single gift is left.
  expect([gifts(3), gifts(1), gifts(4, [5, 6])]).toEqual([[1, 2], [], [1]])
})

test('promotions keep what can be given, and send "none" by name', () => {
  // Only the last rule survives: the first gives as much as it asks for, the second has no reach
  // and 'x' is no rule.
  const promotion = CompanionSkillPromotionDraft.fromJson({
    firstOrderDiscountAmount: -3,
    bonusRules: [{ reachCount: 3, giftCount: 3 }, { giftCount: 1 }, 'x', { reachCount: '5', giftCount: 2 }],
  })
  const bonusRules = [{ reachCount: 5, giftCount: 2 }]
  // No discount is sent as null, so the key stays in the request.
  expect(promotion.toSubmitJson()).toEqual({ firstOrderDiscountAmount: null, bonusRules })
  const discounted = promotion.copyWith({ firstOrderDiscountAmount: 20 })
  expect(discounted.copyWith({ bonusRules: [] }).toSubmitJson()).toEqual({
    firstOrderDiscountAmount: 20,
    bonusRules: [],
  })
  // The clear flag wins over an amount passed along with it, and the bonus rules are untouched.
  const cleared = discounted.copyWith({ clearFirstOrderDiscount: true, firstOrderDiscountAmount: 30 })
  expect(cleared.firstOrderDiscountAmount).toBeUndefined()
  expect(cleared.bonusRules).toEqual([new CompanionSkillBonusRuleDraft(bonusRules[0]!)])
})

test('the pages of a skill take what their opener made for them, and no link', () => {
  const ids = { companionSkillId: 'draft-canyon', catalogSkillId: 'canyon' }
  const draft = detail({ id: ids.companionSkillId, catalogSkillId: ids.catalogSkillId })
  const args = CompanionSkillDetailArgs.draft(draft)
  // The very same object comes back, not a copy.
  expect(CompanionSkillDetailArgs.tryParse(args)).toBe(args)
  // In turn: a plain object with the right ids, nothing at all, a blank catalogue id, and a draft
  // of 'canyon' under the id 'party'.
  const refused = [
    ids,
    undefined,
    new CompanionSkillDetailArgs({ ...ids, catalogSkillId: ' ' }),
    new CompanionSkillDetailArgs({ ...ids, catalogSkillId: 'party', draftDetail: draft }),
  ]
  expect(refused.map((each) => CompanionSkillDetailArgs.tryParse(each))).toEqual(refused.map(() => undefined))
  // The ids are fine, but the arguments belong to another page's class.
  expect(CompanionSkillServiceSettingArgs.tryParse(args)).toBeUndefined()
})

test('the line under a skill tells what it sells, or what is being reviewed', () => {
  // The 'x' is no skill and is skipped, so each call gives one line.
  const line = (skill: object) =>
    CompanionManageOverviewResp.fromJson({ skills: [skill, 'x'] }).skills.map(
      ({ managementSummaryText }) => managementSummaryText,
    )
  const sold = { minUnitPrice: 30, minUnitTemplateName: '局', serviceItemCount: 2 }
  const pending = { contentReviewStatus: 'PENDING_APPROVAL' }
  expect(line(sold)).toEqual(['30钻/局 · 2项服务'])
  // Without a price the skill counts as having no service, although the count says 2.
  expect(line({ ...sold, minUnitPrice: 0 })).toEqual(['未设置服务'])
  // During the review a blank description is passed over for the level name. Without either, the
  // number of services is told, and failing that a general sentence.
  expect(line({ ...pending, skillLevelName: '大师', description: ' ' })).toEqual(['大师'])
  expect(line({ ...pending, serviceItemCount: 3 })).toEqual(['已提交3项服务，等待审核'])
  expect(line(pending)).toEqual(['资料已提交审核，等待审核结果'])
})

test('only a whole service can be sold', () => {
  const item = CompanionSkillServiceItemDraft.fromJson({
    id: 'local-1',
    name: ' 上分 ',
    skillPriceOptionId: 'a',
    unitPrice: 9,
    unitTemplateId: 'round',
  })
  expect(item.isValid).toBe(true)
  // Texts are sent trimmed and a "local-" id goes out as it is. The names for display and the sort
  // order stay behind.
  expect(item.toSubmitJson()).toEqual({
    id: 'local-1',
    name: '上分',
    description: '',
    skillPriceOptionId: 'a',
    unitPrice: 9,
    unitTemplateId: 'round',
  })
  for (const change of [{ name: ' ' }, { skillPriceOptionId: '' }, { unitTemplateId: '' }, { unitPrice: 0 }])
    expect(item.copyWith(change).isValid).toBe(false)
})
