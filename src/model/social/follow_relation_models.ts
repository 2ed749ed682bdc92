import { minuteText } from '../../lib_base/util/date_time'
import { int, jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import { byText, strictTruth } from '../../lib_base/util/record_reader'
import { moment, socialPage, socialUser } from './social_records'

/** Somebody whom the user follows, or who follows the user. */
export class FollowRelationItem extends jsonRecord({
  recordId: text('id', 'recordId'),
  user: socialUser,
  followedAt: moment('followedAt'),
  /** The user follows them. */
  following: truthBy(byText(strictTruth)),
  canFollow: truthBy(byText(strictTruth)).or(true),
}) {
  get id(): string {
    const { userId, nickname } = this.user
    return this.recordId || userId || `${nickname}_${this.followedAt ?? 0}`
  }

  /** "2026-01-31 08:05" */
  get followedAtText(): string {
    return this.followedAt === undefined ? '--' : minuteText({ ms: this.followedAt, hasZone: false })
  }
}

export class FollowRelationPageResp extends socialPage(FollowRelationItem) {}

/** How many the user follows, and how many follow the user. */
export class FollowRelationSummaryResp extends jsonRecord({ followingTotal: int(), followerTotal: int() }) {}
