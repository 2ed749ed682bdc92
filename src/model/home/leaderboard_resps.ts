import { asRecords, by, child, int, jsonRecord, text, texts } from '../../lib_base/util/json_record'
import { firstText, readMember, readText } from '../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'
import type { UserResp } from '../user/user_resp'
import { LeaderboardCategoryType, type LeaderboardPeriod } from './leaderboard_enums'
import type {
  LeaderboardBoard,
  LeaderboardContentStatus,
  LeaderboardEntry,
  LeaderboardRuleDialogData,
  LeaderboardSelfRank,
} from './leaderboard_models'

/** What the back end tells of one period of one board. */
export interface RemoteLeaderboard {
  readonly type: LeaderboardCategoryType
  readonly period: LeaderboardPeriod
  readonly ruleDialog?: LeaderboardRuleDialogResp
  toBoard(user: UserResp): LeaderboardBoard
}

const isText = (value: unknown, text: string) => readText(value).toUpperCase() === text

const frameKeys = ['avatarFrame', 'avatarFrameSnapshot', 'avatarFrameUrl', 'avatar_frame'] as const
const frame = {
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, ...frameKeys),
  avatarFrameSnapshot: by(AvatarFrameSnapshot.fromDynamic, ...frameKeys),
}

class RuleSectionResp extends jsonRecord({ title: text(), items: texts() }) {}

export class LeaderboardRuleDialogResp extends jsonRecord({
  title: text(),
  confirmLabel: text(),
  sections: by(asRecords(RuleSectionResp)),
}) {
  /** The given rules, unless the back end has sent some. */
  toDialogData(fallback: LeaderboardRuleDialogData): LeaderboardRuleDialogData {
    const sections = this.sections.filter(({ title, items }) => title !== '' && items.length > 0)
    if (sections.length === 0) return fallback
    return {
      ...fallback,
      title: this.title || fallback.title,
      confirmLabel: this.confirmLabel || '我知道了',
      sections: sections.map(({ title, items }) => ({ title, items: items.map((item) => [item] as const) })),
    }
  }
}

class HomeLeaderboardItemResp extends jsonRecord({
  userId: text(),
  rank: int(),
  nickname: text().or('未知用户'),
  avatar: text(),
  ...frame,
  score: int(),
  gapToPrevious: int(),
}) {
  toEntry(): LeaderboardEntry {
    const { userId, rank, nickname, avatar, score, gapToPrevious } = this
    const scoreText = `${formatScore(score)}积分`
    return {
      rank,
      name: nickname,
      avatarColor: avatarColorFor(userId, rank),
      avatarUrl: avatar,
      avatarFrameUrl: this.avatarFrameUrl,
      avatarFrameSnapshot: this.avatarFrameSnapshot,
      scoreText,
      gapText: rank === 1 ? scoreText : `距前一名 ${formatScore(gapToPrevious)}积分`,
    }
  }
}

class HomeLeaderboardSelfRankResp extends jsonRecord({
  rank: int(),
  rankLabel: text().or('暂未上榜'),
  score: int(),
  gapToTop20: int(),
  nickname: text('nickname', 'nickName', 'name'),
  avatar: text('avatar', 'avatarUrl'),
  ...frame,
}) {
  toSelfRank(user: UserResp): LeaderboardSelfRank {
    const { rank, rankLabel, score, gapToTop20, avatarFrameUrl } = this
    return {
      rankLabel,
      name: firstText(this.nickname, user.displayName, '我'),
      avatarColor: avatarColorFor('self', rank),
      avatarUrl: firstText(this.avatar, user.avatar),
      avatarFrameUrl: firstText(avatarFrameUrl, user.avatarFrame),
      avatarFrameSnapshot: this.avatarFrameSnapshot ?? user.avatarFrameSnapshot,
      distanceText: gapToTop20 > 0 ? `距离上榜差${formatScore(gapToTop20)}积分` : `${formatScore(score)}积分`,
    }
  }
}

export class HomeLeaderboardApiResp
  extends jsonRecord({
    type: by((value) => readMember(value, LeaderboardCategoryType, 'order'), 'type'),
    period: by((value): LeaderboardPeriod => (isText(value, 'WEEK') ? 'weekly' : 'daily')),
    status: by((value): LeaderboardContentStatus => (isText(value, 'SETTLING') ? 'settling' : 'ready')),
    items: by(asRecords(HomeLeaderboardItemResp)),
    selfRank: child(HomeLeaderboardSelfRankResp),
    ruleDialog: child(LeaderboardRuleDialogResp),
  })
  implements RemoteLeaderboard
{
  toBoard(user: UserResp): LeaderboardBoard {
    const entries = this.items.map((item) => item.toEntry())
    return { entries, selfRank: this.selfRank?.toSelfRank(user), status: this.status }
  }
}

/** 9999 as it is, 12345 as "1.2w". */
export function formatScore(score: number): string {
  const size = Math.abs(score)
  return size < 10_000 ? String(score) : `${(Math.sign(score) * Math.round(size / 1000)) / 10}w`
}

const avatarColors = ['#b4c7e5', '#ffb9c6', '#a8e6cf', '#ffd6a5', '#c7b9ff']

/** Each person keeps their colour. */
export function avatarColorFor(seed: string, rank: number, colors = avatarColors): string {
  const sum = seed.split('').reduce((total, unit) => total + unit.charCodeAt(0), rank)
  return colors[Math.abs(sum) % colors.length] ?? ''
}
