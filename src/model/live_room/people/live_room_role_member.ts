/*
 * Reads a room member from JSON that may name the same field in several ways, and writes it back
 * under one fixed set of names. The names that toJson writes are all among those that fromJson
 * looks for.
 */
import { record } from '../../../lib_base/util/record'
import { type JsonMap, pick, readRawText } from '../../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import { Gender, readGender } from '../../user/user_enums'

interface LiveRoomRoleMemberFields {
  readonly userId: string
  readonly nickname: string
  readonly avatarAsset: string
  readonly avatarFrameUrl: string
  readonly avatarFrameSnapshot?: AvatarFrameSnapshot
  readonly gender: Gender
}

/** Someone in a room's list of members, moderators or receptionists. */
export class LiveRoomRoleMember extends record<LiveRoomRoleMemberFields>() {
  static fromJson(json: JsonMap): LiveRoomRoleMember {
    // The frame is picked once, so that the URL and the snapshot come from the same value.
    const frame = pick(json, 'avatarFrame', 'avatarFrameSnapshot', 'avatarFrameUrl', 'avatar_frame')
    return new LiveRoomRoleMember({
      userId: readRawText(pick(json, 'userId', 'uid', 'id')),
      nickname: readRawText(pick(json, 'nickname', 'displayName', 'name', 'userName')),
      avatarAsset: readRawText(pick(json, 'avatarAsset', 'avatar', 'avatarUrl', 'portrait')),
      avatarFrameUrl: AvatarFrameSnapshot.readDisplayUrl(frame),
      avatarFrameSnapshot: AvatarFrameSnapshot.fromDynamic(frame),
      gender: readGender(pick(json, 'gender', 'sex')),
    })
  }

  /**
   * A nickname of blanks alone counts as missing.
   */
  get displayName(): string {
    return this.nickname.trim() || '匿名用户'
  }

  toJson() {
    // Text is trimmed here and not in fromJson. A missing frame is written as null, so the key
    // stays in the JSON, where undefined would be dropped.
    return {
      userId: this.userId.trim(),
      nickname: this.nickname.trim(),
      avatarAsset: this.avatarAsset.trim(),
      avatarFrameUrl: this.avatarFrameUrl.trim(),
      avatarFrameSnapshot: this.avatarFrameSnapshot?.toJson() ?? null,
      gender: Gender[this.gender],
    }
  }
}
