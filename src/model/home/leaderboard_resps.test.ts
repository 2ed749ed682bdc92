import { expect, test } from 'vitest'
import { UserResp } from '../user/user_resp'
import { emptyLeaderboard } from './leaderboard_boards'
import { LeaderboardRouteArgs } from './leaderboard_models'
import { formatScore, HomeLeaderboardApiResp, LeaderboardRuleDialogResp } from './leaderboard_resps'

const user = UserResp.fromJson({ nickname: '安', avatar: 'ann.webp' })
const read = (json: object) => HomeLeaderboardApiResp.fromJson(json)

test('scores are told in whole thousands from ten thousand on', () => {
  const scores = [9999, 10_000, 11_500, 12_345, 99_999, -12_000]
  expect(scores.map(formatScore)).toEqual(['9999', '1w', '1.2w', '1.2w', '10w', '-1.2w'])
})

test('a board names each gap, and the user as they are known here', () => {
  const items = [{ rank: 1, score: 20_000 }, { gapToPrevious: '30' }, 'x']
  const { entries, selfRank } = read({ items, selfRank: { gapToTop20: 295_000 } }).toBoard(user)
  expect(entries).toMatchObject([
    { name: '未知用户', gapText: '2w积分' },
    { rank: 0, gapText: '距前一名 30积分' },
  ])
  expect(selfRank).toMatchObject({
    rankLabel: '暂未上榜',
    name: '安',
    avatarUrl: 'ann.webp',
    avatarColor: '#ffb9c6',
    distanceText: '距离上榜差29.5w积分',
  })
  expect(read({ selfRank: { score: 5 } }).toBoard(user).selfRank?.distanceText).toBe('5积分')
  expect(read({ type: 'charm', period: 'month', status: 'settling' }).toBoard(user).status).toBe('settling')
  expect(() => read({ items: {} })).toThrow()
})

test('rules of the back end take the place of the app’s own when they say something', () => {
  const { ruleDialog } = emptyLeaderboard('order')
  const merged = (json: object) => LeaderboardRuleDialogResp.fromJson(json).toDialogData(ruleDialog)
  expect(merged({ title: '新规则', sections: [{ title: '日榜', items: [' '] }, { items: ['一'] }] })).toBe(
    ruleDialog,
  )
  expect(merged({ sections: [{ title: '日榜', items: ['一', ''] }] })).toEqual({
    title: '接单榜-榜单规则',
    confirmLabel: '我知道了',
    style: 'standard',
    sections: [{ title: '日榜', items: [['一']] }],
  })
})

test('the page can be opened by anything', () => {
  const home = { preset: 'home', primaryPeriodLabel: '日榜', secondaryPeriodLabel: '周榜', liveRoomId: '' }
  expect(LeaderboardRouteArgs.fromRaw('x')).toEqual(home)
  expect(LeaderboardRouteArgs.fromRaw({ preset: 'LIVEROOM', initialCategoryType: 'Charm' })).toEqual(home)
  expect(LeaderboardRouteArgs.fromRaw({ initialCategoryType: ' charm ' }).initialCategoryType).toBe('charm')
})
