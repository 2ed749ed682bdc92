/*
 * Opens `SkillCompanionListLogic` on a stubbed `fetchPage` with three pages, each holding one
 * companion named after the filter and page, plus 'both', who is on every page. The ids shown thus
 * tell which filter and pages were loaded, and whether duplicates were dropped. Tests replace
 * single calls by the `Once` mocks, after which the normal answers resume.
 */
import { expect, test, vi } from 'vitest'
import { settle } from '../../lib_base/testing/fake_clock'
import { toasts } from '../../lib_base/testing/toasts'
import { SkillCompanionListPageResp } from '../../model/skill_companion/skill_companion_list_models'
import type { SkillCompanionListPageReq } from '../../service/skill_companion/skill_companion_api_service'
import { blockChanges } from '../../service/social/block_changes'
import { SkillCompanionListLogic } from './skill_companion_list_logic'

const answer = ({ filter, page }: SkillCompanionListPageReq) =>
  SkillCompanionListPageResp.fromDynamic({
    companions: {
      list: [{ userId: `${filter.gender}${page}` }, { userId: 'both' }],
      page,
      hasMore: page < 3,
    },
    voiceRooms: [{ id: `room of ${page}` }],
  })

async function open(skillId = 'canyon') {
  const fetchPage = vi.fn(async (request: SkillCompanionListPageReq) => answer(request))
  const logic = new SkillCompanionListLogic({ skillId, skillName: '', source: 'home' }, { fetchPage })
  logic.open()
  await settle()
  const shown = () => logic.list.items.map(({ userId }) => userId)
  return { logic, fetchPage, shown }
}

test('more companions join the list, once each, and the rooms stay', async () => {
  const { logic, shown } = await open()
  await logic.list.loadMore()
  // Page 2 brings 'all2' and 'both' again, and the repeated one is dropped. Its room is ignored
  // too, since only a first page replaces the rooms.
  expect([shown(), logic.voiceRooms[0]?.roomId]).toEqual([['all1', 'both', 'all2'], 'room of 1'])
})

test('whom the user blocks on their page is gone from the list below', async () => {
  const { shown } = await open()
  blockChanges.emit({ userId: 'both', isBlocked: true })
  expect(shown()).toEqual(['all1'])
})

test('another filter begins anew, and a next page of the old one that is still to come is dropped', async () => {
  const { logic, fetchPage, shown } = await open()
  let arrive = () => {}
  // Holds back page 2 of the old filter until `arrive` is called, by which time the new filter's
  // first page is in.
  fetchPage.mockImplementationOnce(async (request) => {
    await new Promise<void>((done) => {
      arrive = done
    })
    return answer(request)
  })
  const more = logic.list.loadMore()
  await logic.applyFilter({ sort: 'lowPriceFirst', gender: 'female' })
  arrive()
  await more
  expect(shown()).toEqual(['female1', 'both'])
  await logic.list.loadMore()
  // Page 2 again, not 3: the dropped page hasn't moved the new list on.
  expect(fetchPage.mock.lastCall?.[0]).toMatchObject({ page: 2, filter: logic.filter })
  const calls = fetchPage.mock.calls.length
  // An equal filter in a new object counts as the same, so nothing is fetched.
  await logic.applyFilter({ ...logic.filter })
  expect(fetchPage).toHaveBeenCalledTimes(calls)
})

test('a filter that can’t be applied leaves the list and the old filter', async () => {
  const { logic, fetchPage, shown } = await open()
  fetchPage.mockRejectedValueOnce(new Error('人太多了'))
  await logic.applyFilter({ sort: 'onlineFirst', gender: 'male' })
  expect([shown(), logic.filter.gender, logic.list.state]).toEqual([['all1', 'both'], 'all', 'idle'])
  expect(toasts).toContain('人太多了')
  // Shows that the refused filter is forgotten. Had it stayed wanted, this refresh would have
  // asked for 'male'.
  await logic.list.refresh()
  expect(fetchPage.mock.lastCall?.[0].filter.gender).toBe('all')
})

test('without a skill nothing is asked for', async () => {
  const { logic, fetchPage } = await open('')
  expect([logic.title, logic.list.viewStateError?.message]).toEqual(['技能陪玩', '技能参数缺失'])
  expect(fetchPage).not.toHaveBeenCalled()
})
