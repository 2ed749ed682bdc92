import { asMap, readText } from '../../lib_base/util/record_reader'
import type { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'
import { LeaderboardCategoryType, type LeaderboardPeriod } from './leaderboard_enums'

// What a board shows

/** "settling" while the back end still counts. */
export type LeaderboardContentStatus = 'ready' | 'settling'

export interface LeaderboardPerson {
  readonly name: string
  /** Fills the place of a missing picture; a CSS colour. */
  readonly avatarColor: string
  readonly avatarUrl: string
  readonly avatarFrameUrl: string
  readonly avatarFrameSnapshot?: AvatarFrameSnapshot
}

export interface LeaderboardEntry extends LeaderboardPerson {
  /** 1 for the first. */
  readonly rank: number
  readonly scoreText: string
  /** What stands below the name: the first's score, the others' way to the one above. */
  readonly gapText?: string
}

/** Where the signed-in user stands. */
export interface LeaderboardSelfRank extends LeaderboardPerson {
  /** "12", "20+" or "暂未上榜". */
  readonly rankLabel: string
  readonly distanceText: string
}

/** One period of a board. */
export interface LeaderboardBoard {
  readonly entries: readonly LeaderboardEntry[]
  readonly selfRank?: LeaderboardSelfRank
  readonly status: LeaderboardContentStatus
}

/** A line of the rules; the middle one of three parts is highlighted. */
export type LeaderboardRule = readonly [text: string, highlighted?: string, rest?: string]

export interface LeaderboardRuleDialogData {
  readonly title: string
  readonly sections: readonly { readonly title: string; readonly items: readonly LeaderboardRule[] }[]
  readonly confirmLabel: string
  /** Looks like the boards of the app, or like those of a voice room. */
  readonly style: 'standard' | 'liveRoom'
}

/** A board with both of its periods. */
export interface LeaderboardCategoryContent extends Readonly<Record<LeaderboardPeriod, LeaderboardBoard>> {
  readonly type: LeaderboardCategoryType
  readonly ruleDialog: LeaderboardRuleDialogData
}

// What the page is opened with

export interface LeaderboardRouteArgs {
  /** The boards of the whole app, or of one voice room. */
  readonly preset: 'home' | 'liveRoom'
  readonly initialCategoryType?: LeaderboardCategoryType
  /** What the two periods are called. */
  readonly primaryPeriodLabel: string
  readonly secondaryPeriodLabel: string
  /** What is known of the boards before the back end is asked; boards of the app that are given aren't asked for. */
  readonly categories?: readonly LeaderboardCategoryContent[]
  readonly liveRoomId: string
}

export const LeaderboardRouteArgs = {
  fromRaw(args: unknown): LeaderboardRouteArgs {
    const map = asMap(args)
    const type = readText(map.initialCategoryType)
    return {
      preset: readText(map.preset) === 'liveRoom' ? 'liveRoom' : 'home',
      initialCategoryType: Object.hasOwn(LeaderboardCategoryType, type)
        ? (type as LeaderboardCategoryType)
        : undefined,
      primaryPeriodLabel: readText(map.primaryPeriodLabel, '日榜'),
      secondaryPeriodLabel: readText(map.secondaryPeriodLabel, '周榜'),
      categories: Array.isArray(map.categories)
        ? (map.categories as readonly LeaderboardCategoryContent[])
        : undefined,
      liveRoomId: readText(map.liveRoomId),
    }
  },
}
