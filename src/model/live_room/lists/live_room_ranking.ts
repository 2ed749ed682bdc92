/*
 * Reads one room's ranking from the back end and reshapes it into the board that the home
 * leaderboards also use. The records take care of missing names and of frames sent under several
 * keys; toBoard then renames the fields and turns the score into text.
 */
import { by, child, int, jsonRecord, records, text } from '../../../lib_base/util/json_record'
import { readText } from '../../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import type { LeaderboardCategoryType, LeaderboardPeriod } from '../../home/leaderboard_enums'
import type { LeaderboardBoard } from '../../home/leaderboard_models'
import { avatarColorFor, LeaderboardRuleDialogResp } from '../../home/leaderboard_resps'

/**
 * Both frame fields of an item read these same keys, one for a URL to show and one for the whole
 * snapshot.
 */
const frameKeys = ['avatarFrame', 'avatarFrameSnapshot', 'avatarFrameUrl', 'avatar_frame']

export class LiveRoomRankingItemResp extends jsonRecord({
  userId: text(),
  nickname: text().or('未知用户'),
  avatar: text().optional,
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, ...frameKeys),
  avatarFrame: by(AvatarFrameSnapshot.fromDynamic, ...frameKeys),
  score: int(),
  rank: int(),
}) {}

const avatarColors = ['#ffb9c6', '#ffd6a5', '#a8e6cf', '#c7b9ff', '#b4c7e5']

/**
 * Only the value is upper-cased, so the name passed in must already be in capitals, or nothing
 * matches.
 */
const is = (value: unknown, name: string) => readText(value).toUpperCase() === name

/** A board of one room. Its second period is the month. */
export class LiveRoomRankingApiResp extends jsonRecord({
  type: by(
    (value): LeaderboardCategoryType => (is(value, 'CONTRIBUTION') ? 'contribution' : 'charm'),
    'type',
  ),
  period: by((value): LeaderboardPeriod => (is(value, 'MONTH') ? 'weekly' : 'daily')),
  items: records(LiveRoomRankingItemResp),
  ruleDialog: child(LeaderboardRuleDialogResp),
}) {
  /** The answer doesn't tell the user's own place. */
  toBoard(): LeaderboardBoard {
    // What remains in item, rank and avatarFrameUrl, passes through under its own name. An empty
    // list still gives a board that is ready.
    const entries = this.items.map(({ userId, nickname, avatar, avatarFrame, score, ...item }) => ({
      ...item,
      name: nickname,
      avatarColor: avatarColorFor(userId, item.rank, avatarColors),
      avatarUrl: avatar ?? '',
      avatarFrameSnapshot: avatarFrame,
      scoreText: String(score),
    }))
    return { entries, status: 'ready' }
  }
}
