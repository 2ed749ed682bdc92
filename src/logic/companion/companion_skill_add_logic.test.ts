import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import type { CompanionSkillDetailArgs } from '../../model/companion/companion_skill_route_args'
import { CompanionSkillAddLogic } from './companion_skill_add_logic'

const addable = '/api/v1/companions/manage/addable-skills'
const template = '/api/v1/companions/manage/skills/template'
const groups = '/api/v1/categories/skill-groups'
const option = (id: string, more: object = {}) => ({ id, skillName: `技能${id}`, iconUrl: `/${id}`, ...more })
const inGroup = (id: string, more: object = {}) => ({ id, name: `第${id}`, iconUrl: '/old', ...more })

let http: FakeHttp
beforeEach(() => {
  http = new FakeHttp()
    .on(`GET ${addable}`, () => [option('1'), option('2', { iconUrl: ' ' }), option('3')])
    .on(`GET ${groups}`, () => [
      { id: 'games', name: '游戏', skills: [inGroup('1'), inGroup('9')] },
      { id: 'none', name: '没有', skills: [inGroup('8')] },
      { id: 'talk', name: '聊天', skills: [inGroup('2', { keywords: ['ASMR'] })] },
    ])
    .on(`GET ${template}`, () => ({ skillLevelOptions: [{ id: 'a' }] }))
  void appNavigator.replaceAll('/home')
  void appNavigator.push('/companion/skill-management/add-skill')
})

async function open(): Promise<CompanionSkillAddLogic> {
  const route = appNavigator.top!
  const logic = route.own(new CompanionSkillAddLogic(route, { api: new ApiClient(http) }))
  logic.open()
  await settle()
  return logic
}
const shown = ({ visibleGroups }: CompanionSkillAddLogic) =>
  visibleGroups.map(({ name, skills }) => [name, ...skills.map(({ name, iconUrl }) => name + iconUrl)].join())

test('only what can be added is shown, in the groups of the catalogue or, without them, in one', async () => {
  expect(shown(await open())).toEqual(['游戏,第1/1', '聊天,第2/old'])
  for (const answer of [[], new ApiResult(500, null, '忙')]) {
    http.on(`GET ${groups}`, () => answer)
    expect(shown(await open())).toEqual(['全部技能,技能1/1,技能2,技能3/3'])
  }
  http.on(`GET ${addable}`, () => [])
  expect((await open()).isEmpty).toBe(true)
  http.on(`GET ${addable}`, () => new ApiResult(500, null, '忙'))
  expect((await open()).viewStateError?.message).toBe('忙')
})

test('one skill is chosen at a time, and none that a search has hidden', async () => {
  const logic = await open()
  logic.selectSkill('1')
  logic.selectSkill('2')
  logic.keyword.text = ' asmr '
  expect([shown(logic).length, logic.selectedSkillId]).toEqual([1, '2'])
  logic.keyword.text = '第1'
  logic.keyword.text = ''
  expect(logic.selectedSkillId).toBe('')
  logic.selectSkill('1')
  logic.selectSkill('1')
  await logic.submitSelection()
  expect(toasts).toEqual(['请选择要申请的技能'])
})

test('the chosen skill opens as a draft, named by whoever knows its name', async () => {
  const logic = await open()
  logic.selectSkill('1')
  void logic.submitSelection()
  await settle()
  const { draftDetail } = appNavigator.top!.args as CompanionSkillDetailArgs
  expect(draftDetail).toMatchObject({
    id: 'draft-1',
    catalogSkillId: '1',
    skillName: '技能1',
    iconUrl: '/1',
    contentReviewStatus: 'draft',
    skillLevelOptions: [{ id: 'a' }],
  })
  // The skill was begun on its page, so it can't be added again.
  http.on(`GET ${addable}`, () => [option('2')])
  appNavigator.back()
  await settle()
  expect([shown(logic), logic.selectedSkillId, logic.isCreating]).toEqual([['聊天,第2/2'], '', false])
})

test.each([
  ['has left the page', () => appNavigator.back(), {}, []],
  ['has left before it fails', () => appNavigator.back(), new ApiResult(5, null, '忙'), ['忙']],
  ['answers a call', () => void appNavigator.push('/call/session'), {}, []],
  ['waits for what can’t be had', () => {}, new ApiResult(5, null, '忙'), ['忙']],
])('who %s isn’t taken anywhere', async (_, meanwhile, answer, told) => {
  const logic = await open()
  logic.selectSkill('1')
  const arrive = http.late(`GET ${template}`, () => answer)
  void logic.submitSelection()
  meanwhile()
  const { top } = appNavigator
  arrive()
  await settle()
  expect([appNavigator.top === top, logic.isCreating, toasts]).toEqual([true, false, told])
})
