import { record } from '../../lib_base/util/record'
import {
  asMap,
  byText,
  type JsonMap,
  pick,
  readInt,
  readText,
  readTruth,
  requireList,
  strictTruth,
} from '../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'
import { ChatBubbleSnapshot } from '../decoration/chat_bubble_snapshot'
import { Gender, readGender, readUserRole, UserRole } from '../user/user_enums'

interface ImChatProfileFields {
  readonly userId: string
  readonly nickname: string
  readonly avatar: string
  /** The frame's image address. */
  readonly avatarFrame: string
  readonly avatarFrameSnapshot?: AvatarFrameSnapshot
  readonly chatBubble?: ChatBubbleSnapshot
  readonly gender: Gender
  readonly roles: ReadonlySet<UserRole>
  readonly isCompanion: boolean
  /** False for a stand-in, which is asked for again. */
  readonly available: boolean
}

/** Throws for something other than a list. */
export const readChatRoles = (value: unknown): ReadonlySet<UserRole> =>
  new Set(requireList(value).map(readUserRole))

/** Whom one chats with. */
export class ImChatProfile extends record<ImChatProfileFields>() {
  /** Throws when the roles are something other than a list. */
  static fromJson(json: JsonMap): ImChatProfile {
    const roles = readChatRoles(json.roles)
    return new ImChatProfile({
      userId: readText(pick(json, 'uid', 'userId')),
      nickname: readText(json.nickname),
      avatar: readText(json.avatar),
      avatarFrame: AvatarFrameSnapshot.readDisplayUrl(json.avatarFrame),
      avatarFrameSnapshot: AvatarFrameSnapshot.fromDynamic(json.avatarFrame),
      chatBubble: ChatBubbleSnapshot.fromDynamic(json.chatBubble),
      gender: readGender(json.gender),
      roles,
      isCompanion: roles.has('companion') || readTruth(json.isCompanion, false, byText(strictTruth)),
      available: !('available' in json) || readTruth(json.available, false, byText(strictTruth)),
    })
  }

  /** For someone of whom nothing but the id is known. */
  static standIn(userId: string): ImChatProfile {
    return new ImChatProfile({
      userId,
      nickname: userId,
      avatar: '',
      avatarFrame: '',
      gender: 'unknown',
      roles: new Set(),
      isCompanion: false,
      available: false,
    })
  }

  get displayName(): string {
    return this.nickname.trim() || this.userId.trim() || '未知用户'
  }

  toJson(): JsonMap {
    return {
      userId: this.userId,
      nickname: this.nickname,
      avatar: this.avatar,
      avatarFrame: this.avatarFrame,
      avatarFrameSnapshot: this.avatarFrameSnapshot?.toJson() ?? null,
      chatBubble: this.chatBubble?.toJson() ?? null,
      gender: Gender[this.gender],
      roles: [...this.roles].map((role) => UserRole[role]),
      isCompanion: this.isCompanion,
      available: this.available,
    }
  }
}

interface ImChatProfileCacheFields {
  readonly profile: ImChatProfile
  /** When it came from the back end, in epoch milliseconds. */
  readonly updatedAtMillis: number
}

/** A profile as it is stored on the device. */
export class ImChatProfileCacheSnapshot extends record<ImChatProfileCacheFields>() {
  static fromJson(json: JsonMap): ImChatProfileCacheSnapshot {
    return new ImChatProfileCacheSnapshot({
      profile: ImChatProfile.fromJson(asMap(json.profile)),
      updatedAtMillis: readInt(json.updatedAtMillis),
    })
  }

  toJson(): JsonMap {
    return { profile: this.profile.toJson(), updatedAtMillis: this.updatedAtMillis }
  }
}
