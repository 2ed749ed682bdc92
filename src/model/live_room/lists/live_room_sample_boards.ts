/*
 * Builds fixed charm and contribution boards for a voice room without asking the back end. Each
 * category starts as an empty leaderboard, whose daily and weekly boards are then replaced by
 * sample rows that have gone through rankOnBoard.
 */
import { emptyLeaderboard } from '../../home/leaderboard_boards'
import type { LeaderboardBoard, LeaderboardCategoryContent } from '../../home/leaderboard_models'
import { rankOnBoard } from './live_room_leaderboard'

/** The five who are ahead, by day and by month. */
const samples = {
  charm: {
    daily: [
      ['甜心能量站', 30948948],
      ['星光小兔', 29876410],
      ['晚安电台', 28465032],
      ['奶油声线', 19635018],
      ['气氛组队长', 17420886],
    ],
    weekly: [
      ['心动制造机', 62894562],
      ['月光情书', 60830215],
      ['玫瑰派送员', 57920881],
      ['直播间门面', 43265403],
      ['心动狙击手', 38610429],
    ],
  },
  contribution: {
    daily: [
      ['云朵队长', 30588776],
      ['热心补位王', 30276418],
      ['深夜守房人', 26481290],
      ['高能气氛组', 17300520],
      ['银河投喂官', 12664883],
    ],
    weekly: [
      ['本月应援王', 62450831],
      ['陪伴计划员', 59032764],
      ['夜航补给站', 55148310],
      ['心动赞助商', 44782043],
      ['守护灯塔', 40164329],
    ],
  },
} as const

/**
 * Taken from the keys of the samples, so a category without rows can't be asked for.
 */
type SampleType = keyof typeof samples

/** What the boards of a voice room look like, where there is no room to ask. */
export const sampleLiveRoomBoards = (): readonly LeaderboardCategoryContent[] =>
  (['charm', 'contribution'] as const).map((type) => ({
    ...emptyLeaderboard(type, 'liveRoom'),
    daily: sampleOf(type, 'daily'),
    weekly: sampleOf(type, 'weekly'),
  }))

/**
 * The weekly period holds the month's rows here, as it does for a room's real ranking.
 */
function sampleOf(type: SampleType, period: 'daily' | 'weekly'): LeaderboardBoard {
  // Each pair becomes a named person with blank picture URLs, the form handed to rankOnBoard.
  const people = samples[type][period].map(([name, score]) => ({
    name,
    score,
    avatarUrl: '',
    avatarFrameUrl: '',
  }))
  return { entries: rankOnBoard(type, people), status: 'ready' }
}
