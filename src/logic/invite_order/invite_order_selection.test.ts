/*
 * Checks how the ids of a route become a selection, which gap is reported first and which names
 * reach the snapshot. All cases use the same two skills, one with two levels and one without
 * options.
 */
import { expect, test } from 'vitest'
import { InviteOrderSkillOption } from '../../model/invite_order/invite_order_publish_models'
import { completeSelection, restoreSelection, snapshotOf } from './invite_order_selection'

const service = (levelTwoId: string, ...priceOptions: object[]) => ({
  levelTwoId,
  levelTwoName: levelTwoId,
  priceOptions,
})
/**
 * The default comes second, so that simply taking the first would be noticed.
 */
const prices = [{ id: 'cheap' }, { id: 'usual', isDefault: true }]
const skills = [
  {
    skillId: 'canyon',
    skillName: '云峡',
    skillDisplayName: '云峡争锋',
    levelOneLabel: '段位',
    levelOneOptions: [
      { levelOneId: 'gold', levelOneName: '黄金', levelTwoOptions: [service('fun', { id: 'only' })] },
      { levelOneId: 'master', levelTwoOptions: [service('win', ...prices), service('free')] },
    ],
  },
  { skillId: 'chat', levelTwoLabel: '服务' },
].map((json) => InviteOrderSkillOption.fromJson(json))

/**
 * Missing parts are dropped, so a skill alone reads 'canyon' without trailing commas.
 */
const idsOf = ({ skill, levelOne, levelTwo, priceOption }: ReturnType<typeof restoreSelection>) =>
  [skill?.skillId, levelOne?.levelOneId, levelTwo?.levelTwoId, priceOption?.id].filter(Boolean).join()

// Without a level one it is found through the level two: 'win' leads to 'master'. An id that
// doesn't fit ends the selection there, as 'fun' does under 'master'.
test.each([
  [undefined, undefined, 'win', ''],
  ['gone', 'gold', 'fun', ''],
  ['canyon', undefined, undefined, 'canyon'],
  ['canyon', undefined, 'win', 'canyon,master,win,usual'],
  ['canyon', 'gold', 'fun', 'canyon,gold,fun,only'],
  ['canyon', 'master', 'free', 'canyon,master,free'],
  ['canyon', 'master', undefined, 'canyon,master'],
  ['canyon', 'master', 'fun', 'canyon,master'],
  ['canyon', 'gone', 'fun', 'canyon'],
])('a page opened with %s, %s and %s begins with "%s"', (skill, levelOne, levelTwo, chosen) => {
  const args = { initialSkillId: skill, initialLevelOneId: levelOne, initialLevelTwoId: levelTwo }
  expect(idsOf(restoreSelection(skills, args))).toBe(chosen)
})

// 'chat' has no level ones, so its level two is asked for at once; 'free' has no prices, so only
// the price is missing.
test.each([
  [undefined, undefined, '请选择你感兴趣的技能'],
  ['canyon', undefined, '请选择段位'],
  ['chat', undefined, '请选择服务'],
  ['canyon', 'free', '请选择约单出价'],
])('with %s and %s the next thing is: %s', (initialSkillId, initialLevelTwoId, message) => {
  const selection = restoreSelection(skills, { initialSkillId, initialLevelTwoId })
  expect(() => completeSelection(selection)).toThrow(message)
})

test('what was chosen has its names on the next page, too', () => {
  // Only the level two is given; 'gold' and its name have to come from the search.
  const selection = restoreSelection(skills, { initialSkillId: 'canyon', initialLevelTwoId: 'fun' })
  expect(snapshotOf(selection)).toMatchObject({
    skillId: 'canyon',
    displayName: '云峡争锋',
    levelOneName: '黄金',
    levelTwoId: 'fun',
    priceOption: { id: 'only' },
  })
})
