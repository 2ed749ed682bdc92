import { by, jsonRecord, text } from '../../lib_base/util/json_record'
import { readOptionalInt, readOptionalTime } from '../../lib_base/util/record_reader'
import { readGender } from '../user/user_enums'

/** Somebody whom the user has blocked. */
export class BlacklistUser extends jsonRecord({
  userId: text('userId', 'targetUserId', 'target_user_id'),
  nickname: text('nickname', 'name'),
  avatar: text('avatar', 'avatarUrl', 'avatar_url'),
  gender: by(readGender),
  /** Epoch milliseconds. */
  blockedAt: by(readBlockedAt, 'blockedAt', 'blocked_at'),
}) {
  get id(): string {
    return this.userId
  }

  get displayName(): string {
    return this.nickname || `用户 ${this.userId}`
  }
}

/** A text, or seconds or milliseconds since the epoch. */
function readBlockedAt(value: unknown): number | undefined {
  const time = typeof value === 'string' ? readOptionalTime(value) : undefined
  if (time !== undefined) return time
  const count = readOptionalInt(value) ?? 0
  if (count < 1) return undefined
  return count > 999_999_999_999 ? count : count * 1000
}
