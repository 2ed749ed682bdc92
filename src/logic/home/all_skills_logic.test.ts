/*
 * Tests AllSkillsLogic with a mocked service and a UserManager made anew for each test. The
 * catalogue has canyon and party in one group and fourteen numbered skills in another, enough to
 * pass the limit of twelve. The user starts with party, gone and canyon; gone is in no group, so
 * it drops out once the catalogue is loaded.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { settle } from '../../lib_base/testing/fake_clock'
import { toasts } from '../../lib_base/testing/toasts'
import { UserManager } from '../../manager/user/user_manager'
import { SkillGroupOption } from '../../model/companion/skill_catalogue'
import { UserResp } from '../../model/user/user_resp'
import type { AllSkillsApiService } from '../../service/home/all_skills_api_service'
import { AllSkillsLogic } from './all_skills_logic'

const group = (id: string, ...skills: readonly object[]) =>
  SkillGroupOption.fromJson({ id, name: id, skills })
const numbers = Array.from({ length: 14 }, (_, at) => ({ id: String(at), name: `第${at}` }))
const catalogue = [
  group('games', { id: 'canyon', name: 'Canyon', keywords: ['上分'] }, { id: 'party', name: '派对' }),
  group('many', ...numbers),
]

const service = {
  fetchSkillGroups: vi.fn<AllSkillsApiService['fetchSkillGroups']>(),
  updateCommonSkills: vi.fn<AllSkillsApiService['updateCommonSkills']>(),
}
let users: UserManager
beforeEach(() => {
  // This also removes answers set before, so the catalogue has to be given again below.
  vi.resetAllMocks()
  service.fetchSkillGroups.mockResolvedValue(catalogue)
  users = new UserManager()
  users.user = UserResp.fromJson({ userId: 'u', token: 't', interestSkillIds: ['party', 'gone', 'canyon'] })
})

async function open(): Promise<AllSkillsLogic> {
  const logic = new AllSkillsLogic({ service, users })
  logic.open()
  await settle()
  return logic
}
const idsOf = ({ commonSkills }: AllSkillsLogic) => commonSkills.map(({ id }) => id)
const find = (id: string) => catalogue.flatMap(({ skills }) => skills).find((skill) => skill.id === id)!

test('skills are found by their names and by other words, whatever the case', async () => {
  const logic = await open()
  const found = (keyword: string) => {
    logic.keyword.text = keyword
    return logic.visibleGroups.map(({ id, skills }) => `${id} ${skills.length}`)
  }
  // The numbered names run from 第0 to 第13, so 第1 finds five: itself and 第10 to 第13. 上分 is only a
  // keyword of canyon, not part of its name.
  expect([found(' cany '), found('上分'), found('第1'), found('x')]).toEqual([
    ['games 1'],
    ['games 1'],
    ['many 5'],
    [],
  ])
})

test('twelve are the most; what was chosen stays when it can’t be stored', async () => {
  const logic = await open()
  expect(idsOf(logic)).toEqual(['party', 'canyon'])
  logic.enterEditMode()
  // Two are chosen already, so 0 to 9 fill the list to twelve and 10 to 13 are refused.
  for (const { id } of numbers) logic.tapSkill(find(id))
  expect(logic.commonSkills).toHaveLength(12)
  expect(toasts).toContain('最多添加12个常用技能')
  // Taking party away makes room for 13, which goes to the end, while canyon moves up to the
  // front.
  for (const id of ['party', '13']) logic.tapSkill(find(id))
  expect([idsOf(logic)[0], idsOf(logic)[11]]).toEqual(['canyon', '13'])

  service.updateCommonSkills.mockRejectedValueOnce(new Error('忙'))
  await logic.saveSelection()
  expect([logic.isEditing, logic.commonSkills.length]).toEqual([true, 12])
  // The answer decides, not the draft: twelve ids are sent, and only the one that comes back is
  // kept.
  service.updateCommonSkills.mockResolvedValueOnce(UserResp.fromJson({ interestSkillIds: ['canyon'] }))
  await logic.saveSelection()
  expect([logic.isEditing, idsOf(logic)]).toEqual([false, ['canyon']])
  // The answer carries no token, so merging it must leave the old one in place.
  expect([users.token, users.user.interestSkillIds]).toEqual(['t', ['canyon']])
  logic.enterEditMode()
  logic.tapSkill(find('party'))
  logic.cancelEditMode()
  expect(idsOf(logic)).toEqual(['canyon'])
})

test('an empty catalogue takes nothing away from what the user likes', async () => {
  service.fetchSkillGroups.mockResolvedValueOnce([])
  const logic = await open()
  expect(logic.isEmpty).toBe(true)
  logic.enterEditMode()
  service.updateCommonSkills.mockResolvedValueOnce(users.user)
  await logic.saveSelection()
  // The id gone is sent as well, since an empty catalogue can't show that it is unknown.
  expect(service.updateCommonSkills).toHaveBeenCalledWith({ interestSkillIds: ['party', 'gone', 'canyon'] })
})
