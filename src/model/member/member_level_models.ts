/*
 * Reads the member level page from JSON under camel case or snake case keys, and derives what the
 * page shows. MemberLevelPageResp holds the levels in the order they came; its getters group them,
 * choose the labels above the bar and extract the current number, without changing the record.
 * formatPoints stands apart and takes a plain number.
 */
import { by, from, int, jsonRecord, real, records, text, truthBy } from '../../lib_base/util/json_record'
import { byText, pick, plainTruth, readInt, readMember, readText } from '../../lib_base/util/record_reader'

const MemberLevelStatus = {
  current: 'CURRENT',
  upgradePending: 'UPGRADE_PENDING',
  normal: 'NORMAL',
} as const

/**
 * A blank or missing name is made up from the level number: vipLevel 3 gives "VIP3".
 */
export class MemberLevelItemResp extends jsonRecord({
  levelName: from(
    (json) =>
      readText(pick(json, 'levelName', 'level_name')) || `VIP${readInt(pick(json, 'vipLevel', 'vip_level'))}`,
  ),
  memberType: text('memberType', 'member_type'),
  pointRangeText: text('pointRangeText', 'point_range_text'),
  status: by((value) => readMember(value, MemberLevelStatus, 'normal', { byName: true })),
}) {}

export interface MemberLevelGroup {
  readonly memberType: string
  readonly items: readonly MemberLevelItemResp[]
}

/** All levels, and where among them the user stands. */
export class MemberLevelPageResp extends jsonRecord({
  levels: records(MemberLevelItemResp),
  currentPoints: int('currentPoints', 'current_points'),
  currentMemberType: text('currentMemberType', 'current_member_type'),
  currentLevelName: text('currentLevelName', 'current_level_name'),
  nextLevelName: text('nextLevelName', 'next_level_name'),
  pointsToNextLevel: int('pointsToNextLevel', 'points_to_next_level'),
  highestLevel: truthBy(byText(plainTruth), 'highestLevel', 'highest_level'),
  /** 0.45 fills 45 % of the bar. */
  progressPercent: real('progressPercent', 'progress_percent'),
}) {
  /** Neighbours of one kind together. */
  get groupedLevels(): readonly MemberLevelGroup[] {
    // A, A, B, A gives groups of 2, 1 and 1: a kind that returns later opens a new group, which
    // keeps the order of the levels. The arrays are new on every read, so compare their contents
    // and not their identity.
    const groups: { memberType: string; items: MemberLevelItemResp[] }[] = []
    for (const level of this.levels) {
      const last = groups.at(-1)
      // On the first level there is no last group, and undefined equals no memberType, so a group
      // is opened.
      if (last?.memberType === level.memberType) last.items.push(level)
      else groups.push({ memberType: level.memberType, items: [level] })
    }
    return groups
  }

  /** What stands above the progress bar. */
  get progressLabels(): readonly string[] {
    const own = this.levels.filter(({ memberType }) => memberType === this.currentMemberType)
    // When no level is of the user's kind, the first six levels of whatever kind stand in, so the
    // bar keeps its labels.
    return (own.length > 0 ? own : this.levels.slice(0, 6)).map(({ levelName }) => levelName)
  }

  /** "5" of "VIP5". */
  get currentNumber(): string {
    // Removes the first "VIP" in capitals; a name without it comes back merely trimmed.
    return this.currentLevelName.replace('VIP', '').trim()
  }
}

/** "1,234,567" */
export const formatPoints = (points: number): string => Math.max(0, points).toLocaleString('en-US')
