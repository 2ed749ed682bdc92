/*
 * Builds a room's two leaderboards from what the client already holds. Charm comes from the heat
 * of the occupied seats, contribution from the gift lines in the message feed. Both are reduced to
 * scored people, sorted, and only then given ranks and colors by rankOnBoard, which relies on that
 * order. The preview avatars use the same charm order, so they agree with the board.
 */
import { oneLine } from '../../../lib_base/util/characters'
import { emptyLeaderboard, leaderboardNames } from '../../home/leaderboard_boards'
import type {
  LeaderboardCategoryContent,
  LeaderboardEntry,
  LeaderboardPerson,
  LeaderboardRouteArgs,
  LeaderboardSelfRank,
} from '../../home/leaderboard_models'
import type { LiveRoomMessageItem } from '../room/live_room_records'
import { nameOnSeat, seatsOf } from '../room/live_room_seats'
import type { LiveRoomViewData } from '../room/live_room_view_data'

type LiveRoomBoardType = 'charm' | 'contribution'

/**
 * Given out by place and started over when they run out: with five colors, the sixth person gets
 * the first again.
 */
const colors: Readonly<Record<LiveRoomBoardType, readonly string[]>> = {
  charm: ['#ffaeda', '#ffd0ea', '#ffc2d6', '#e7b6ff', '#ffd8b2'],
  contribution: ['#ffb57b', '#ffcc9f', '#ffdeb7', '#ffc9a5', '#ffe6cf'],
}

/** A room's own boards: filled at once with what its screen tells, until the back end has counted. */
export const buildLiveRoomLeaderboardRouteArgs = (room: LiveRoomViewData): LeaderboardRouteArgs => ({
  preset: 'liveRoom',
  initialCategoryType: 'charm',
  primaryPeriodLabel: '日榜',
  secondaryPeriodLabel: '月榜',
  categories: [boardOf('charm', charmOf(room)), boardOf('contribution', contributionsOf(room))],
  liveRoomId: room.summary.roomId,
})

/** The avatars of those who are ahead in charm, as far as they have one. */
export const resolveLiveRoomLeaderboardPreviewAvatarSources = (room: LiveRoomViewData): readonly string[] =>
  charmOf(room)
    .map(({ avatarUrl }) => avatarUrl)
    .filter((url) => url !== '')
    .slice(0, 3)

/**
 * The same board stands under daily and weekly, as the seats and the feed aren't split by period.
 */
function boardOf(type: LiveRoomBoardType, people: readonly Scored[]): LeaderboardCategoryContent {
  const selfRank = selfRankOn(type, people.length > 0)
  const board = { entries: rankOnBoard(type, people), selfRank, status: 'ready' } as const
  // The empty leaderboard comes first in the spread, so that the filled boards replace its own.
  return { ...emptyLeaderboard(type, 'liveRoom'), daily: board, weekly: board }
}

/** Until the back end has counted, nobody knows one's own place. */
const selfRankOn = (type: LiveRoomBoardType, hasEntries: boolean): LeaderboardSelfRank => ({
  rankLabel: hasEntries ? '未上榜' : '--',
  name: '我',
  avatarColor: '#91d7b1',
  avatarUrl: '',
  avatarFrameUrl: '',
  distanceText: hasEntries ? `当前房间${leaderboardNames[type]}实时更新中` : '暂无榜单数据',
})

/**
 * The color is left out because it depends on the place, which is known only after sorting.
 */
interface Scored extends Omit<LeaderboardPerson, 'avatarColor'> {
  readonly score: number
}

/** Entries for people who stand in their order already. */
export const rankOnBoard = (
  type: LiveRoomBoardType,
  people: readonly Scored[],
): readonly LeaderboardEntry[] =>
  people.map(({ score, ...person }, at) => ({
    ...person,
    rank: at + 1,
    avatarColor: colors[type][at % colors[type].length] ?? '',
    scoreText: String(score),
  }))

/** Those on the seats, by their heat. */
const charmOf = (room: LiveRoomViewData): readonly Scored[] =>
  seatsOf(room)
    .filter((seat) => seat.status === 'occupied' && nameOnSeat(seat) !== '')
    .map((seat) => ({
      name: seat.displayName.trim(),
      avatarUrl: seat.avatar.trim(),
      avatarFrameUrl: seat.avatarFrameUrl.trim(),
      avatarFrameSnapshot: seat.avatarFrame,
      seatIndex: seat.seatIndex,
      score: heatOf(seat.heatText),
    }))
    .filter(({ score }) => score >= 1)
    .sort((a, b) => b.score - a.score || a.seatIndex - b.seatIndex)
    .map(({ seatIndex, ...person }) => person)

/** Who has given most, as far as the public screen still tells. */
function contributionsOf({ messageFeed }: LiveRoomViewData): readonly Scored[] {
  // One entry per giver, by user id or, without one, by name. Lines of one person that have the id
  // only sometimes therefore count as two givers.
  const givers = new Map<string, Scored>()
  for (const line of messageFeed) {
    if (line.kind !== 'gift') continue
    const name = giverOf(line)
    // Givers with neither id nor name all share the entry "神秘用户".
    const key = line.senderUserId.trim() || name
    // Name and pictures stay as the giver's first gift line told them; later lines only add to the
    // score.
    const known = givers.get(key) ?? {
      name,
      avatarUrl: line.senderAvatar.trim(),
      avatarFrameUrl: line.senderAvatarFrameUrl.trim(),
      avatarFrameSnapshot: line.senderAvatarFrame,
      score: 0,
    }
    givers.set(key, { ...known, score: known.score + quantityOf(line) })
  }
  // Scores below 1 are left out, and equal scores are ordered by comparing the names as plain
  // strings, independent of the locale.
  return [...givers.values()]
    .filter(({ score }) => score >= 1)
    .sort((a, b) => b.score - a.score || (a.name < b.name ? -1 : 1))
}

/**
 * The blank before "送给" is required, so "送给大家的惊喜" names nobody.
 */
const giverOf = ({ senderNickname, text }: LiveRoomMessageItem): string =>
  senderNickname.trim() || (/^(.+?) 送给/.exec(oneLine(text))?.[1] ?? '神秘用户')

/**
 * Reads the number after a final ×; a line without one counts as a single gift.
 */
const quantityOf = ({ text }: LiveRoomMessageItem): number =>
  Number(/× ?(\d+)$/.exec(oneLine(text))?.[1] ?? 1)

/**
 * The keys are lower case because heatOf lowers the text before it looks here.
 */
const units: Readonly<Record<string, number>> = { w: 10_000, k: 1_000 }

/** 13000 for "1.3w", 0 for what is no number. */
function heatOf(text: string): number {
  // Without its commas "12,000" passes the check for plain digits below.
  const heat = text.trim().toLowerCase().replaceAll(',', '')
  const unit = units[heat.slice(-1)]
  // "1.3w" is 1.3 times 10000. Rounding removes what floating point may leave behind, and a number
  // that can't be read gives NaN, which becomes 0.
  if (unit) return Math.round(Number(heat.slice(0, -1)) * unit) || 0
  // Without a unit only whole numbers count: "12.5" and "--" give 0, which keeps their seats off
  // the charm board.
  return /^\d+$/.test(heat) ? Number(heat) : 0
}
