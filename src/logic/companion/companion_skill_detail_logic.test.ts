/*
 * Drives the detail logic of one companion skill through a fake HTTP back end, a fake clock and
 * the real navigator, so each expectation covers toasts, the page stack and the requests sent
 * together. Before each test the stack is rebuilt as home plus workbench and the skill's GET is
 * answered with a complete skill. The open helper then puts the detail page on top and hands its
 * route to the logic. Tests that need the loaded skill await settle first, and they change an
 * answer by registering the same method and path again.
 */
import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { CompanionSkillDetailResp } from '../../model/companion/companion_skill_detail_resp'
import { CompanionSkillBonusRuleDraft } from '../../model/companion/companion_skill_promotion_draft'
import { CompanionSkillDetailArgs } from '../../model/companion/companion_skill_route_args'
import { studio } from '../common/voice/fake_studio'
import { CompanionSkillDetailLogic } from './companion_skill_detail_logic'

const skills = '/api/v1/companions/manage/skills'
const service = { id: 'a', name: '上分', skillPriceOptionId: 'p', unitPrice: 9, unitTemplateId: 'round' }
/**
 * A skill that passes the checks made before submitting: a level, a description of 30 characters,
 * a screenshot, an 8-second voice and one complete service. Tests that need a fault take something
 * away from it.
 */
const json = {
  id: '7',
  catalogSkillId: 'canyon',
  skillName: '云峡争锋',
  content: {
    skillLevelId: 'rank-1',
    description: '好'.repeat(30),
    levelScreenshotUrls: ['/level.png'],
    voiceIntroUrl: '/voice.m4a',
    voiceDurationSeconds: 8,
  },
  serviceItems: [service],
}
/**
 * The back end's answer to a submission: the same skill with a review state, and with whatever
 * else the test adds or overrides.
 */
const answer = (contentReviewStatus: string, more: object = {}) => ({ ...json, contentReviewStatus, ...more })

let http: FakeHttp
beforeEach(() => {
  http = new FakeHttp().on(`GET ${skills}/7`, () => json)
  void appNavigator.replaceAll('/home')
  void appNavigator.push('/companion/skill-management')
})

/** The skill's page, opened from the workbench. */
function open(draftDetail?: CompanionSkillDetailResp) {
  // The page has to be on the stack before the logic is built, because the route taken from the
  // top below is the one that submit later goes back from.
  void appNavigator.push('/companion/skill-management/detail')
  const args = draftDetail
    ? CompanionSkillDetailArgs.draft(draftDetail)
    : new CompanionSkillDetailArgs({ companionSkillId: '7', catalogSkillId: 'canyon' })
  const { clock, media, ...room } = studio()
  const route = appNavigator.top!
  const logic = new CompanionSkillDetailLogic(args, route, {
    api: new ApiClient(http),
    clock,
    createMedia: () => media,
  })
  // The route owns the logic, as in the app, so leaving the page also ends the logic.
  route.own(logic)
  logic.open()
  return { logic, room, clock }
}
/**
 * The last part of each path, bottom page first: '/companion/skill-management/detail' becomes
 * 'detail'.
 */
const names = () => appNavigator.routes.map(({ name }) => name.split('/').at(-1))
/**
 * POST requests alone, so loading the skill doesn't count as a submission.
 */
const submitted = () => http.requests.filter(({ method }) => method === 'POST').map(({ url }) => url)

test.each([
  ['NONE', '资料已发布'],
  ['PENDING_APPROVAL', '资料审核中'],
  ['DRAFT', '保存成功'],
])('a skill in state %s after it was saved leads back to the workbench', async (status, text) => {
  const { logic } = open()
  await settle()
  http.on(`POST ${skills}/7/submit`, () => answer(status))
  // The second call starts while the first is still under way and is ignored, hence the single
  // request and the single toast expected below.
  await Promise.all([logic.submit(), logic.submit()])
  expect([toasts, names(), submitted().length]).toEqual([[text], ['home', 'skill-management'], 1])
})

test('a refusal stays, with its reason and what was edited', async () => {
  const { logic } = open()
  await settle()
  http.on(`POST ${skills}/7/submit`, () => answer('REJECTED', { lastReviewRemark: '图片模糊' }))
  await logic.submit()
  expect([toasts.at(-1), logic.skill?.lastReviewRemark]).toEqual(['资料未通过：图片模糊', '图片模糊'])
  // Replaces the REJECTED answer, so the second try fails as a request instead of being refused by
  // a review.
  http.on(`POST ${skills}/7/submit`, () => new ApiResult(500, null, '忙'))
  logic.promotions.setFirstOrderAmount(20)
  await logic.submit()
  expect([toasts.at(-1), logic.isSubmitting]).toEqual(['忙', false])
  // A failed request returns no skill, so the edited one isn't overwritten and the amount of 20
  // survives.
  expect(logic.skill?.promotionConfig.firstOrderDiscountAmount).toBe(20)
  expect(names()).toEqual(['home', 'skill-management', 'detail'])
})

test('a new skill is created once, however often it has to be submitted', async () => {
  // The id 'draft-canyon' never reaches the back end. Creating sends the catalogue id 'canyon',
  // and the fake answers with 'new-canyon'.
  const draft = CompanionSkillDetailResp.fromJson({ ...json, id: 'draft-canyon' })
  const { logic } = open(draft)
  http
    .on(`POST ${skills}`, ({ body }) => ({ id: `new-${body.catalogSkillId}` }))
    .on(`POST ${skills}/new-canyon/submit`, () => new ApiResult(500, null, '忙'))
  // The empty request list shows that a draft is displayed from its arguments, without loading
  // anything.
  expect([logic.title, logic.saveButtonLabel, http.requests]).toEqual(['云峡争锋', '提交审核', []])
  await logic.submit()
  http.on(`POST ${skills}/new-canyon/submit`, () => answer('PENDING_APPROVAL'))
  await logic.submit()
  // Splitting at the common path leaves what follows it: '' is the creation, and the two
  // submissions both use the id it returned. A second '' would mean that the retry had created the
  // skill again.
  expect(submitted().map((url) => url.split(skills)[1])).toEqual([
    '',
    '/new-canyon/submit',
    '/new-canyon/submit',
  ])
  expect([toasts, names()]).toEqual([
    ['忙', '已提交审核'],
    ['home', 'skill-management'],
  ])
})

test('what is missing is asked for before anything is sent', async () => {
  // Holds the answer back until late() is called, so the first submit meets a skill that hasn't
  // loaded.
  const late = http.late(`GET ${skills}/7`, () => json)
  const { logic } = open()
  await logic.submit()
  late()
  await settle()
  const { skill } = logic
  const wrong = skill!.serviceItems.map((item) => item.copyWith({ unitTemplateId: '' }))
  // The changes build on each other. The second puts the valid content back so that the check for
  // services is reached, and the third replaces the emptied list with a service that has no unit.
  for (const change of [
    { content: skill!.content.copyWith({ skillLevelId: '' }) },
    { content: skill!.content, serviceItems: [] },
    { serviceItems: wrong },
  ]) {
    logic.change(change)
    await logic.submit()
  }
  expect(toasts).toEqual([
    '技能详情加载中，请稍后重试',
    '请完善技能等级和介绍',
    '请至少添加一个服务',
    '请完善服务名称、价格和单位',
  ])
  expect(submitted()).toEqual([])
})

test('an edited service keeps its place, a new one comes last, and whoever backs out changes nothing', async () => {
  const { logic } = open()
  await settle()
  const [first] = logic.skill!.serviceItems
  const edit = async (result: unknown) => {
    // Not awaited yet, since it finishes when the page it opened is closed, which the next line
    // does with the result under test.
    const editing = logic.openServiceSetting(first)
    appNavigator.top?.close(result)
    await editing
  }
  // The id 'local-1' is unknown, so this service is appended as number 2. The next edit keeps the
  // id 'a' and therefore replaces number 1 in place.
  await edit(first?.copyWith({ id: 'local-1', name: '教学' }))
  await edit(first?.copyWith({ name: '开黑' }))
  await edit(undefined)
  expect(logic.skill?.serviceItems.map(({ name, sortOrder }) => `${sortOrder} ${name}`)).toEqual([
    '1 开黑',
    '2 教学',
  ])
})

test('promotions keep to what the platform allows', async () => {
  const { logic } = open()
  await settle()
  const { promotions } = logic
  const rule = (reachCount: number, giftCount: number) =>
    new CompanionSkillBonusRuleDraft({ reachCount, giftCount })
  // Clears the toasts first, so undefined means that the change was accepted without a message.
  const told = (change: () => void) => {
    toasts.length = 0
    change()
    return toasts.at(-1)
  }
  // Added as 5, 3, 4 and expected as 3, 4, 5: the rules are kept in order of reachCount, whatever
  // order they come in.
  for (const each of [rule(5, 2), rule(3, 1), rule(4, 1)]) promotions.upsertBonusRule(each)
  const shown = () =>
    logic.skill?.promotionConfig.bonusRules.map(({ reachCount, giftCount }) => [reachCount, giftCount])
  expect(shown()).toEqual([
    [3, 1],
    [4, 1],
    [5, 2],
  ])
  expect(told(() => promotions.upsertBonusRule(rule(6, 1)))).toBe('满赠优惠最多配置3条')
  // The second argument is the position of the rule to replace. Putting 4 at position 0 clashes
  // with the rule at position 1, which already has that threshold.
  expect(told(() => promotions.upsertBonusRule(rule(4, 2), 0))).toBe('满赠优惠门槛不能重复')
  expect(told(() => promotions.upsertBonusRule(rule(5, 5), 2))).toBe('满赠优惠需满足满单数大于赠送数')
  expect(told(() => promotions.upsertBonusRule(rule(9, 1), 0))).toBe('满赠优惠规则不在可选范围内')
  expect(told(() => promotions.setFirstOrderAmount(15))).toBe('首单优惠金额不在可选范围内')
  // Replaces [3, 1] and moves to the end, leaving 4, 5, 7. Position 0 is then the rule for 4,
  // which is the one removed next.
  expect(told(() => promotions.upsertBonusRule(rule(7, 3), 0))).toBeUndefined()
  promotions.removeBonusRule(0)
  promotions.setFirstOrderAmount(20)
  // Without an amount the discount is cleared, so undefined is expected instead of 20.
  promotions.setFirstOrderAmount()
  expect([shown(), logic.skill?.promotionConfig.firstOrderDiscountAmount]).toEqual([
    [
      [5, 2],
      [7, 3],
    ],
    undefined,
  ])
})

test('the voice plays and stops with a tap, and is silent while the introduction is edited', async () => {
  const { logic, clock } = open()
  await settle()
  void logic.playVoiceIntro()
  expect(logic.isVoicePlaying).toBe(true)
  await logic.playVoiceIntro()
  expect(logic.isVoicePlaying).toBe(false)
  void logic.playVoiceIntro()
  // The clip's stored length is 8 seconds, so it ends by itself here, without a tap.
  await clock.pass(8_000)
  expect(logic.isVoicePlaying).toBe(false)
  void logic.playVoiceIntro()
  const editing = logic.openIntroLevelSetting()
  // Checked before the editing page is closed: the sound has to stop as soon as that page is
  // opened.
  expect(logic.isVoicePlaying).toBe(false)
  appNavigator.top?.close(logic.skill?.content.copyWith({ voiceIntroUrl: '' }))
  await editing
  await logic.playVoiceIntro()
  expect(toasts.at(-1)).toEqual('暂未添加语音介绍')
})
