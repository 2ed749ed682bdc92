import type { LeaderboardCategoryType } from './leaderboard_enums'
import type {
  LeaderboardBoard,
  LeaderboardCategoryContent,
  LeaderboardRouteArgs,
  LeaderboardRule,
} from './leaderboard_models'

export const leaderboardNames: Readonly<Record<LeaderboardCategoryType, string>> = {
  order: '接单榜',
  newbie: '新秀榜',
  wealth: '财富榜',
  charm: '魅力榜',
  contribution: '贡献榜',
}

type Rules = readonly (LeaderboardRule | string)[]

const resetsDaily = '每日 0:00:00 清零重新统计'
const updatesDaily: LeaderboardRule = ['每日 ', '0:05:00', ' 榜单更新数据']
const updatesWeekly: LeaderboardRule = ['周一 ', '23:59:59', ' 榜单展示更新数据']
const reward = '奖励：榜一可在装扮商城购买专属头像框'

/** How the app's boards count, by day and by week, until the back end says otherwise. */
const rules: Readonly<Partial<Record<LeaderboardCategoryType, readonly [daily: Rules, weekly: Rules]>>> = {
  order: [
    ['根据当日陪玩师累计完成订单金额进行排名', '每日 0:00:00 至 23:59:59 统计当日数据', updatesDaily, reward],
    [
      '根据当周陪玩师累计完成订单金额进行排名',
      '统计周期：周一 0:00:00 至周日 23:59:59',
      updatesWeekly,
      reward,
    ],
  ],
  newbie: [
    [
      '根据当日新人陪玩师累计完成订单金额进行排名',
      '新人陪玩师定义：截至当日 0:00:00，30 日内入驻的陪玩师',
      '每日 0:00:00 清零重新计算',
      updatesDaily,
      reward,
    ],
    [
      '根据当周新人陪玩师累计完成订单金额进行排名',
      '新人陪玩师定义：截至当周周一 0:00:00，30 日内入驻的陪玩师',
      '周日 0:00:00 清零重新计算',
      updatesWeekly,
      reward,
    ],
  ],
  wealth: [
    ['根据当日收到钻石总额进行排名', '统计范围包含约单、语音房与礼物收入', resetsDaily, updatesDaily, reward],
    [
      '根据当周收到钻石总额进行排名',
      '统计周期为周一 0:00:00 至周日 23:59:59',
      '周一凌晨结算并刷新榜单',
      reward,
    ],
  ],
  charm: [
    ['根据当日收到礼物与互动热度累计魅力值排名', resetsDaily, updatesDaily, reward],
    [
      '根据当周收到礼物与互动热度累计魅力值排名',
      '统计周期为周一 0:00:00 至周日 23:59:59',
      '周一榜单结算并更新周榜数据',
      reward,
    ],
  ],
}

const numbered = (lines: Rules): readonly LeaderboardRule[] =>
  lines.map((line, at) => {
    const [text, ...rest] = typeof line === 'string' ? [line] : line
    return [`${at + 1}、${text}`, ...rest]
  })

const emptyBoard: LeaderboardBoard = { entries: [], status: 'ready' }

/** A board before anything is known of it. Those of voice rooms have the rules that the back end gives them. */
export function emptyLeaderboard(
  type: LeaderboardCategoryType,
  preset: LeaderboardRouteArgs['preset'] = 'home',
): LeaderboardCategoryContent {
  const own = preset === 'home' ? rules[type] : undefined
  const [daily = [], weekly = []] = own ?? []
  const sections = [
    { title: '日榜', items: numbered(daily) },
    { title: '周榜', items: numbered(weekly) },
  ]
  return {
    type,
    daily: emptyBoard,
    weekly: emptyBoard,
    ruleDialog: {
      title: own ? `${leaderboardNames[type]}-榜单规则` : '榜单规则',
      sections: sections.filter(({ items }) => items.length > 0),
      confirmLabel: '我知道了',
      style: preset === 'home' ? 'standard' : 'liveRoom',
    },
  }
}
