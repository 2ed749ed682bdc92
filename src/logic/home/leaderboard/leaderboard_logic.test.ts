import { expect, test, vi } from 'vitest'
import { settle } from '../../../lib_base/testing/fake_clock'
import { emptyLeaderboard } from '../../../model/home/leaderboard_boards'
import type { LeaderboardCategoryType, LeaderboardPeriod } from '../../../model/home/leaderboard_enums'
import { LeaderboardRouteArgs } from '../../../model/home/leaderboard_models'
import { HomeLeaderboardApiResp } from '../../../model/home/leaderboard_resps'
import { LiveRoomRankingApiResp } from '../../../model/live_room/lists/live_room_ranking'
import { UserResp } from '../../../model/user/user_resp'
import { LeaderboardLogic } from './leaderboard_logic'

const users = { user: UserResp.fromJson({ nickname: '安' }) }

async function open(args: object = {}) {
  const fetchBoard = vi.fn(async (type: LeaderboardCategoryType, period: LeaderboardPeriod) =>
    HomeLeaderboardApiResp.fromJson({
      type,
      period: period === 'weekly' ? 'WEEK' : 'DAY',
      items: [{ nickname: `${type} ${period}`, rank: 1 }],
    }),
  )
  const fetchRankings = vi.fn(async (_room: string, type: LeaderboardCategoryType) =>
    LiveRoomRankingApiResp.fromJson({ type, period: 'month', items: [{ score: 9, rank: 1 }] }),
  )
  const logic = new LeaderboardLogic(LeaderboardRouteArgs.fromRaw(args), {
    homeApi: { fetchBoard },
    rooms: { fetchRankings },
    users,
  })
  logic.open()
  await settle()
  const shown = () => {
    const category = logic.categories[logic.selectedIndex]!
    return [logic.stateOf(category), category[logic.selectedPeriod].entries[0]?.name]
  }
  return { logic, fetchBoard, fetchRankings, shown }
}

test('each board is asked for once, when it is first looked at', async () => {
  const { logic, fetchBoard, shown } = await open()
  expect(shown()).toEqual(['idle', 'order daily'])
  logic.switchCategory(3)
  expect(shown()).toEqual(['busy', undefined])
  logic.switchPeriod('weekly')
  await settle()
  expect(shown()).toEqual(['idle', 'charm weekly'])
  for (const index of [9, 0, 3]) logic.switchCategory(index)
  logic.switchPeriod('daily')
  await settle()
  const asked = fetchBoard.mock.calls.map((call) => call.join(' '))
  expect(asked).toEqual(['order daily', 'charm daily', 'charm weekly', 'order weekly'])
})

test('a board that failed can be asked for again, and one that names another fills that', async () => {
  const { logic, fetchBoard, shown } = await open()
  fetchBoard.mockRejectedValueOnce(new Error('忙'))
  logic.switchCategory(1)
  await settle()
  expect(shown()).toEqual(['error', undefined])
  fetchBoard.mockResolvedValueOnce(HomeLeaderboardApiResp.fromJson({ type: 'wealth', items: [{ rank: 1 }] }))
  await logic.loadCurrentLeaderboard()
  expect(shown()).toEqual(['empty', undefined])
  expect(logic.categories[2]?.daily.entries).toHaveLength(1)
})

test('a voice room has boards of its own, and boards that came with the page aren’t asked for', async () => {
  const room = await open({ preset: 'liveRoom', liveRoomId: '7', initialCategoryType: 'contribution' })
  expect(room.fetchRankings).toHaveBeenCalledWith('7', 'contribution', 'daily')
  expect(room.logic.categories[1]?.weekly.entries[0]).toMatchObject({ name: '未知用户', scoreText: '9' })
  const nowhere = await open({ preset: 'liveRoom' })
  expect([nowhere.fetchRankings.mock.calls, nowhere.shown()]).toEqual([[], ['idle', '甜心能量站']])
  const given = await open({ categories: [emptyLeaderboard('charm')] })
  expect([given.fetchBoard.mock.calls, given.shown()]).toEqual([[], ['idle', undefined]])
})
