/*
 * Drives the search page against a fake back end and a history kept in memory. Each test opens the
 * page through start, lets the pending work settle, and then reads the panel, the lists and the
 * number of requests. The request counts matter as much as the contents, because they show when
 * the page loads something anew and when it uses what it has.
 */
import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { SpSearchHistoryStore } from '../../manager/search/sp_search_history_store'
import { SearchRouteArgs } from '../../model/search/search_route_args'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { SearchPageLogic } from './search_page_logic'

const usersPath = 'GET /api/v1/search/users'
const groupsPath = 'GET /api/v1/categories/skill-groups'
const feedPath = 'GET /api/v1/home/hot-feed'
const companion = (userId: string) => ({ type: 'COMPANION', data: { userId } })

let http: FakeHttp
let historyStore: SpSearchHistoryStore
beforeEach(() => {
  historyStore = new SpSearchHistoryStore(memoryPreferences())
  // The answers hold entries that must not show up: a user with a blank id, a feed item that is no
  // companion, and companion 8 a second time. The group named 聊 has no skill of that name, which
  // shows that a search goes by the skills and not by the name of their group.
  http = new FakeHttp()
    .on(usersPath, () => ({ records: [{ userId: '1' }, { userId: ' ' }], total: 1 }))
    .on(groupsPath, () => [
      { id: 'games', name: '聊', skills: [{ id: 'canyon', name: '峡谷', keywords: ['MOBA'] }] },
      { id: 'voice', name: '声音', skills: [{ id: 'talk', name: '聊天' }] },
    ])
    .on(feedPath, () => ({
      items: [companion('8'), { type: 'DYNAMIC' }, companion('9'), companion('8')],
    }))
})

async function start(initialKeyword = ''): Promise<SearchPageLogic> {
  const logic = new SearchPageLogic(SearchRouteArgs.tryParse({ initialKeyword }), {
    api: new ApiClient(http),
    users: { userId: '7' },
    historyStore,
  })
  // Opening starts the first search or the recommendations; settling lets their answers arrive
  // before a test looks.
  logic.open()
  await settle()
  return logic
}
/**
 * The query is cut off before comparing, so that requests for different keywords or pages count as
 * the same path.
 */
const asked = (path: string) => http.requests.filter(({ url }) => path.endsWith(url.split('?')[0]!)).length
const ids = (people: readonly { readonly userId: string }[] = []) => people.map(({ userId }) => userId).join()
const skillsOf = ({ results }: SearchPageLogic) =>
  results?.skillGroups.flatMap(({ skills }) => skills.map(({ id }) => id)).join()

test('it begins with recommendations, goes on to results, and back to the keywords of before', async () => {
  const logic = await start()
  expect([logic.panel, ids(logic.recommendedUsers)]).toEqual(['recommendation', '8,9'])
  logic.keyword.text = ' moba '
  await settle()
  // Typing has sent nothing, and the panel stays as it was until the search is submitted.
  expect([logic.panel, asked(usersPath)]).toEqual(['recommendation', 0])
  logic.submitSearch()
  await settle()
  // The keyword is trimmed in the field as well, and moba finds the skill whose keyword is MOBA.
  expect([logic.panel, logic.keyword.text, skillsOf(logic)]).toEqual(['result', 'moba', 'canyon'])
  expect(ids(logic.results?.users.items)).toBe('1')
  logic.submitSearch('聊')
  await settle()
  // The second search filters the catalogue that is already loaded, so the groups were asked for
  // once.
  expect([skillsOf(logic), asked(groupsPath)]).toEqual(['talk', 1])
  logic.keyword.text = ' '
  // Emptying the field leaves the results at once, without settling. The history has the newest
  // keyword first.
  expect([logic.panel, logic.history]).toEqual(['history', ['聊', 'moba']])
  // Going from results to history asks for no recommendations; only the recommendation panel or an
  // empty result does.
  expect(asked(feedPath)).toBe(1)
  logic.clearHistory()
  await settle()
  // With the history gone the recommendation panel returns, and that loads the feed a second time.
  expect([logic.panel, historyStore.loadHistory('7'), asked(feedPath)]).toEqual(['recommendation', [], 2])
})

test('a keyword that the page was opened with is searched for, but not remembered', async () => {
  const logic = await start('峡谷')
  expect([logic.panel, skillsOf(logic), logic.history]).toEqual(['result', 'canyon', []])
})

test('where nobody is found there are companions to look at', async () => {
  http.on(usersPath, () => ({ records: null, items: [], total: 0 }))
  const logic = await start('谁')
  // The results panel is showing from the start, so these companions were asked for by the empty
  // result and not by the recommendation panel.
  expect([logic.results?.users.state, ids(logic.recommendedUsers)]).toEqual(['empty', '8,9'])
})

test('a page after the last one ends the list, whatever the total says', async () => {
  http.on(usersPath, () => ({ records: [{ userId: '1' }], total: 9 }))
  const { users } = (await start('a')).results!
  // One user is held and the total claims nine, so the total alone would promise more pages; the
  // empty page has to end the list.
  http.on(usersPath, () => ({ records: [], page: 2, total: 9 }))
  expect([await users.loadMore(), await users.loadMore(), ids(users.items)]).toEqual([
    'noMore',
    'noMore',
    '1',
  ])
  expect(http.requests.at(-1)?.url).toContain('page=2')
})

test('an answer to an older keyword changes nothing', async () => {
  const logic = await start()
  // Holds back the answer to the old keyword until arrive is called, which happens after the new
  // search has its result.
  const arrive = http.late(usersPath, () => ({ records: [{ userId: 'old' }], total: 1 }))
  logic.submitSearch('old')
  await settle()
  http.on(usersPath, () => ({ records: [{ userId: '1' }], total: 1 }))
  logic.submitSearch('new')
  await settle()
  arrive()
  await settle()
  expect(ids(logic.results?.users.items)).toBe('1')
})

test('skills and people that couldn’t be asked for say so, and can be asked for again', async () => {
  http.on(usersPath, () => new ApiResult(500)).on(groupsPath, () => new ApiResult(500))
  const logic = await start('峡谷')
  expect([logic.skillGroups.state, logic.results?.users.viewStateError?.message]).toEqual([
    'error',
    '搜索用户失败',
  ])
  // Only the groups recover. Switching to the tab loads the catalogue again, and the results that
  // are already there pick it up without a new search.
  http.on(groupsPath, () => [{ id: 'games', skills: [{ id: 'canyon', name: '峡谷' }] }])
  await logic.switchTab('skills')
  expect(skillsOf(logic)).toBe('canyon')
})
