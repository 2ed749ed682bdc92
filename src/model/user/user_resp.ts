/*
 * Holds the signed-in user as one immutable record, read from JSON whose keys may be in camel or
 * snake case. Reading fills the gaps with defaults, so the getters can work without checking for
 * missing texts, lists or reviews. The getters derive login state, the name to show and pending
 * reviews from the stored fields. Changes go through copyWith, which returns another record, and
 * toJson writes enumerations by their wire values so that fromJson can read the result again.
 */
import { asRecord } from '../../lib_base/util/json_record'
import { record } from '../../lib_base/util/record'
import {
  type JsonMap,
  pick,
  readInt,
  readOptionalTime,
  readRecord,
  readText,
  readTextList,
  readTruth,
} from '../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'
import { ChatBubbleSnapshot } from '../decoration/chat_bubble_snapshot'
import { BanInfo } from './ban_info'
import { CompanionSummaryResp } from './companion_summary_resp'
import {
  Gender,
  LoginType,
  readGender,
  readLoginType,
  readUserIdentity,
  readUserRole,
  UserIdentity,
  UserRole,
} from './user_enums'
import { UserProfileReviewResp } from './user_profile_review_resp'

export interface UserFields {
  /** The session's token. */
  readonly token: string
  /**
   * Always text: a numeric 1234 from the back end is read as '1234'.
   */
  readonly userId: string
  readonly imToken: string
  readonly diamonds: number
  readonly vipLevel: number
  readonly nickname: string
  readonly avatar: string
  /** The address of the frame around the avatar. */
  readonly avatarFrame: string
  /**
   * Read from the same JSON value as avatarFrame, but kept apart from it afterwards.
   */
  readonly avatarFrameSnapshot?: AvatarFrameSnapshot
  readonly chatBubbleSnapshot?: ChatBubbleSnapshot
  readonly mobile: string
  readonly loginType: LoginType
  readonly newUser: boolean
  /**
   * True when the answer says nothing or sends a blank, so a user counts as incomplete until the
   * back end says otherwise.
   */
  readonly needCompleteProfile: boolean
  /**
   * What the user may act as, while currentIdentity is what the user acts as now. Empty when the
   * back end names no role.
   */
  readonly roles: ReadonlySet<UserRole>
  readonly currentIdentity: UserIdentity
  /** The back end said who the user acts as. A missing identity reads as player, so this tells them apart. */
  readonly hasCurrentIdentityField: boolean
  /**
   * Undefined unless the back end sends an object; JSON packed into a string isn't unpacked.
   */
  readonly banInfo?: BanInfo
  readonly gender: Gender
  readonly birthDate: string
  readonly introduction: string
  readonly photos: readonly string[]
  readonly voiceSignatureUrl: string
  readonly city: string
  readonly createTime: string
  readonly interestSkillIds: readonly string[]
  readonly wechatUnionId: string
  readonly qqOpenId: string
  readonly douyinOpenId: string
  readonly appleUserId: string
  readonly realNameStatus: boolean
  /** The digest of the youth-mode password; blank while youth mode is off. */
  readonly youthModePassword: string
  readonly companionSummary?: CompanionSummaryResp
  /**
   * Present even when the back end sends no reviews, so the getters can reach into it without a
   * check.
   */
  readonly profileReview: UserProfileReviewResp
  /** Where the record comes from. */
  readonly source: string
  /** Epoch milliseconds. */
  readonly expireAt?: number
}

/** What `copyWith` changes. A part that is to be none has a flag of its own, which wins over a new value. */
export type UserChanges = Partial<Omit<UserFields, 'vipLevel'>> & {
  /**
   * Clears the snapshot alone; the address in avatarFrame stays unless it is changed too.
   */
  readonly clearAvatarFrameSnapshot?: boolean
  readonly clearChatBubbleSnapshot?: boolean
  readonly clearCompanionSummary?: boolean
}

/**
 * Tried in this order, and the first key with a value wins, even a blank one. This has to be set
 * before the class, because the static anonymous user calls fromJson while the class is still
 * being defined.
 */
const frameKeys = [
  'avatarFrame',
  'avatar_frame',
  'avatarFrameSnapshot',
  'avatar_frame_snapshot',
  'avatarFrameUrl',
  'avatar_frame_url',
]

/** The signed-in user: session, account, profile and the state of its reviews. */
export class UserResp extends record<UserFields>() {
  /** Stands for nobody being signed in. */
  static readonly anonymous = UserResp.fromJson({ source: 'local:anonymous' })

  /**
   * Works on any map, even an empty one: each field has a default or may be undefined. An
   * unreadable expireAt such as 'abc' becomes undefined rather than an error.
   */
  static fromJson(json: JsonMap): UserResp {
    // Picked once, so that the address and the snapshot can't come from two different keys.
    const frame = pick(json, ...frameKeys)
    return new UserResp({
      token: readText(json.token),
      userId: readText(pick(json, 'userId', 'user_id', 'id')),
      imToken: readText(pick(json, 'imToken', 'im_token')),
      diamonds: readInt(json.diamonds),
      vipLevel: readInt(pick(json, 'vipLevel', 'vip_level')),
      nickname: readText(json.nickname),
      avatar: readText(json.avatar),
      avatarFrame: AvatarFrameSnapshot.readDisplayUrl(frame),
      avatarFrameSnapshot: AvatarFrameSnapshot.fromDynamic(frame),
      chatBubbleSnapshot: ChatBubbleSnapshot.fromDynamic(
        pick(json, 'chatBubble', 'chat_bubble', 'chatBubbleSnapshot', 'chat_bubble_snapshot'),
      ),
      mobile: readText(json.mobile),
      loginType: readLoginType(pick(json, 'loginType', 'login_type', 'loginMethod')),
      newUser: readTruth(pick(json, 'newUser', 'new_user')),
      needCompleteProfile: readTruth(pick(json, 'needCompleteProfile', 'need_complete_profile'), true),
      roles: readRoles(json.roles),
      currentIdentity: readUserIdentity(pick(json, 'currentIdentity', 'current_identity')),
      hasCurrentIdentityField: readHasIdentity(json),
      banInfo: readRecord(pick(json, 'banInfo', 'ban_info'), asRecord(BanInfo)),
      gender: readGender(pick(json, 'gender', 'sex')),
      birthDate: readText(pick(json, 'birthDate', 'birth_date')),
      introduction: readText(json.introduction),
      photos: readTextList(json.photos),
      voiceSignatureUrl: readText(pick(json, 'voiceSignatureUrl', 'voice_signature_url')),
      city: readText(json.city),
      createTime: readText(pick(json, 'createTime', 'create_time')),
      interestSkillIds: readTextList(json.interestSkillIds),
      wechatUnionId: readText(pick(json, 'wechatUnionId', 'wechat_union_id')),
      qqOpenId: readText(pick(json, 'qqOpenId', 'qq_open_id')),
      douyinOpenId: readText(pick(json, 'douyinOpenId', 'douyin_open_id')),
      appleUserId: readText(pick(json, 'appleUserId', 'apple_user_id')),
      realNameStatus: readTruth(pick(json, 'realNameStatus', 'real_name_status')),
      youthModePassword: readText(pick(json, 'youthModePassword', 'youth_mode_password')),
      companionSummary: readRecord(
        pick(json, 'companionSummary', 'companion_summary'),
        asRecord(CompanionSummaryResp),
      ),
      profileReview: UserProfileReviewResp.fromJson(pick(json, 'profileReview', 'profile_review')),
      source: readText(json.source, 'local:unknown'),
      expireAt: readOptionalTime(pick(json, 'expireAt', 'expire_at')),
    })
  }

  override copyWith(changes: UserChanges): this {
    // The flags are taken out first, since they aren't fields of the record and mustn't reach it.
    const { clearAvatarFrameSnapshot, clearChatBubbleSnapshot, clearCompanionSummary, ...fields } = changes
    // Undefined among the fields means unchanged here. A part without a flag, such as banInfo,
    // therefore can't be emptied this way.
    const copy = super.copyWith(fields)
    if (!clearAvatarFrameSnapshot && !clearChatBubbleSnapshot && !clearCompanionSummary) return copy
    // Built anew because the inherited copy would ignore an undefined value. The flags are spread
    // last, so they beat a new value given in the same call. A flag that is false or absent
    // spreads nothing.
    return new UserResp({
      ...copy,
      ...(clearAvatarFrameSnapshot && { avatarFrameSnapshot: undefined }),
      ...(clearChatBubbleSnapshot && { chatBubbleSnapshot: undefined }),
      ...(clearCompanionSummary && { companionSummary: undefined }),
    }) as this
  }

  /**
   * Needs both: a token without a user id, or the reverse, counts as signed out. The anonymous
   * user has neither.
   */
  get isLogin(): boolean {
    return this.token.trim() !== '' && this.userId.trim() !== ''
  }

  /** Undefined while neither a nickname nor a number is known. */
  get knownName(): string | undefined {
    // Blank names are skipped but the found one isn't trimmed: nickname '  ' with mobile '138'
    // gives '138', while ' a ' comes back with its spaces.
    return [this.nickname, this.mobile].find((name) => name.trim() !== '')
  }

  get displayName(): string {
    return this.knownName ?? '未登录'
  }

  /** The user has given one, though others may not see it before its review is over. */
  get hasAvatar(): boolean {
    return this.avatar.trim() !== '' || this.isAvatarReviewPending
  }
  /**
   * Can be true while the nickname is blank, if its review is pending. In that case displayName
   * still falls back to the number.
   */
  get hasNickname(): boolean {
    return this.nickname.trim() !== '' || this.isNicknameReviewPending
  }

  /**
   * Asks for the role, not for the present identity, so it stays true while a companion acts as
   * player.
   */
  get isCompanion(): boolean {
    return this.roles.has('companion')
  }

  /**
   * All three must hold. The identity alone isn't enough: 'COMPANION' sent with
   * hasCurrentIdentityField 'no' hides the panel, and so does a missing summary.
   */
  get shouldShowCompanionProfilePanel(): boolean {
    return (
      this.hasCurrentIdentityField &&
      this.currentIdentity === 'companion' &&
      (this.companionSummary?.canSwitchPanel ?? false)
    )
  }

  get hasPendingProfileReview(): boolean {
    return this.profileReview.hasPending
  }
  get isNicknameReviewPending(): boolean {
    return this.profileReview.nickname.isPending
  }
  get isAvatarReviewPending(): boolean {
    return this.profileReview.avatar.isPending
  }
  get isPhotoReviewPending(): boolean {
    return this.profileReview.photo.isPending
  }
  get isIntroductionReviewPending(): boolean {
    return this.profileReview.introduction.isPending
  }
  get isVoiceSignatureReviewPending(): boolean {
    return this.profileReview.voiceSignature.isPending
  }

  /**
   * Absent parts are written as null, which fromJson passes over and reads as undefined again.
   * Roles are spread into an array because a Set would turn into an empty object in JSON. The time
   * is written as ISO text, and toISOString throws on an invalid number, so expireAt must be
   * undefined or a valid time.
   */
  toJson() {
    return {
      token: this.token,
      userId: this.userId,
      imToken: this.imToken,
      diamonds: this.diamonds,
      vipLevel: this.vipLevel,
      nickname: this.nickname,
      avatar: this.avatar,
      avatarFrame: this.avatarFrame,
      avatarFrameSnapshot: this.avatarFrameSnapshot?.toJson() ?? null,
      chatBubble: this.chatBubbleSnapshot?.toJson() ?? null,
      mobile: this.mobile,
      loginType: LoginType[this.loginType],
      newUser: this.newUser,
      needCompleteProfile: this.needCompleteProfile,
      roles: [...this.roles].map((role) => UserRole[role]),
      currentIdentity: UserIdentity[this.currentIdentity],
      hasCurrentIdentityField: this.hasCurrentIdentityField,
      banInfo: this.banInfo?.toJson() ?? null,
      gender: Gender[this.gender],
      birthDate: this.birthDate,
      introduction: this.introduction,
      photos: this.photos,
      voiceSignatureUrl: this.voiceSignatureUrl,
      city: this.city,
      createTime: this.createTime,
      interestSkillIds: this.interestSkillIds,
      wechatUnionId: this.wechatUnionId,
      qqOpenId: this.qqOpenId,
      douyinOpenId: this.douyinOpenId,
      appleUserId: this.appleUserId,
      realNameStatus: this.realNameStatus,
      youthModePassword: this.youthModePassword,
      companionSummary: this.companionSummary?.toJson() ?? null,
      profileReview: this.profileReview.toJson(),
      source: this.source,
      expireAt: this.expireAt === undefined ? null : new Date(this.expireAt).toISOString(),
    }
  }
}

/**
 * Has to stay a function declaration, as must readHasIdentity: the anonymous user needs both
 * before execution gets down here.
 */
function readRoles(value: unknown): ReadonlySet<UserRole> {
  // The Set drops repeats. Unknown roles aren't dropped but read as player, so ['COMPANION',
  // 'other'] gives companion and player.
  if (Array.isArray(value)) return new Set(value.map((role) => readUserRole(role)))
  // A single role may come as plain text. A blank text or another kind of value, such as 5, gives
  // no roles.
  return new Set(typeof value === 'string' && value.trim() !== '' ? [readUserRole(value)] : [])
}

function readHasIdentity(json: JsonMap): boolean {
  const said = pick(json, 'hasCurrentIdentityField', 'has_current_identity_field')
  // An explicit answer wins. Without one, the mere presence of the key counts, even with null as
  // its value, which is why this looks with 'in' instead of picking a value.
  return said === undefined ? 'currentIdentity' in json || 'current_identity' in json : readTruth(said)
}
