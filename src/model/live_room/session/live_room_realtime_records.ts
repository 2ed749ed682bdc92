import { by, from, int, jsonRecord, text, truthBy } from '../../../lib_base/util/json_record'
import {
  byText,
  type JsonMap,
  pick,
  readText,
  readTruth,
  yesNoTruth,
} from '../../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import { readGender } from '../../user/user_enums'
import { LiveRoomRoleMember } from '../people/live_room_role_member'
import type { LiveRoomSeatData, LiveRoomSeatStatus } from '../room/live_room_records'

/** Here 1 is true, and any other number isn't. */
const truthRule = byText(yesNoTruth)
const frameKeys = ['avatarFrame', 'avatarFrameSnapshot', 'avatarFrameUrl']

/** What a chatroom entry or a patch tells of the room itself. */
export class LiveRoomRealtimeRoom extends jsonRecord({
  roomId: text(),
  chatroomId: text(),
  rtcRoomId: text(),
  roomName: text().or('语音房'),
  announcement: text(),
  heatText: text().or('0'),
  sessionRevision: text(),
  /** Shown as the featured message. */
  onlineText: text(),
}) {}

const seatStatuses: readonly LiveRoomSeatStatus[] = ['occupied', 'locked', 'muted']

export class LiveRoomRealtimeSeat extends jsonRecord({
  /** 0 is the host's seat. */
  seatIndex: int(),
  status: by(
    (value): LiveRoomSeatStatus =>
      seatStatuses.find((status) => status === readText(value).toLowerCase()) ?? 'idle',
  ),
  rtcUserId: text(),
  userId: text(),
  nickname: text(),
  avatar: text(),
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, ...frameKeys),
  avatarFrame: by(AvatarFrameSnapshot.fromDynamic, ...frameKeys),
  heatText: text(),
  gender: by(readGender, 'gender', 'sex'),
  isHost: truthBy(truthRule),
}) {
  toSeatData(): LiveRoomSeatData {
    const { seatIndex, nickname, isHost, ...seat } = this
    return {
      ...seat,
      seatId: `seat-${seatIndex}`,
      seatIndex,
      displayName: nickname || (isHost ? '主持位' : `${seatIndex}号麦`),
      isHost: isHost || seatIndex === 0,
      showMoonDecoration: false,
      isSpeaking: false,
      isNetworkWeak: false,
    }
  }
}

export class LiveRoomRealtimeMember extends jsonRecord({
  userId: text(),
  nickname: text(),
  avatar: text(),
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, ...frameKeys),
  avatarFrame: by(AvatarFrameSnapshot.fromDynamic, ...frameKeys),
  gender: by(readGender, 'gender', 'sex'),
  removed: from(readRemoved),
}) {
  toRoleMember(): LiveRoomRoleMember {
    const { userId, nickname, avatar, avatarFrameUrl, avatarFrame, gender } = this
    return new LiveRoomRoleMember({
      userId,
      nickname,
      avatarAsset: avatar,
      avatarFrameUrl,
      avatarFrameSnapshot: avatarFrame,
      gender,
    })
  }
}

/** An "inRoom" that says nothing means gone, too. */
function readRemoved(json: JsonMap): boolean {
  if (readTruth(pick(json, 'removed', 'deleted'), false, truthRule)) return true
  return Object.hasOwn(json, 'inRoom') && !readTruth(json.inRoom, false, truthRule)
}

/** Someone who asks for a seat. */
export class LiveRoomMicApplicant extends jsonRecord({
  userId: text('userId', 'uid'),
  nickname: text('nickname', 'displayName', 'name'),
  applyId: text('applyId', 'applicationId', 'requestId', 'id'),
  avatar: text('avatar', 'portrait'),
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, ...frameKeys, 'avatar_frame'),
  avatarFrame: by(AvatarFrameSnapshot.fromDynamic, ...frameKeys, 'avatar_frame'),
  gender: by(readGender, 'gender', 'sex'),
  requestedSeatIndex: int('requestedSeatIndex', 'seatIndex', 'expectSeatIndex').optional,
  /** Epoch milliseconds, like the expiry; 0 when it isn't known. */
  appliedAtMillis: int('appliedAtMillis', 'appliedAt', 'applyTime', 'createdAt'),
  expireAtMillis: int('expireAtMillis', 'expiresAtMillis', 'expireAt', 'expiresAt'),
}) {
  /** Tells this application from others, also those of the same user. */
  get identity(): string {
    const { applyId, userId, appliedAtMillis, requestedSeatIndex = '' } = this
    return applyId.trim() || `${userId.trim()}:${appliedAtMillis}:${requestedSeatIndex}`
  }

  /** Not every source knows the application's id. */
  isSameAs({ applyId, userId }: Pick<LiveRoomMicApplicant, 'applyId' | 'userId'>): boolean {
    const [own, other] = [this.applyId.trim(), applyId.trim()]
    return own !== '' && other !== '' ? own === other : this.userId.trim() === userId.trim()
  }

  get displayName(): string {
    return this.nickname.trim() || '匿名用户'
  }
}

/** The whole of a room as its chatroom's entries tell it. */
export interface LiveRoomRealtimeState {
  readonly room: LiveRoomRealtimeRoom
  readonly seats: readonly LiveRoomRealtimeSeat[]
  readonly members: readonly LiveRoomRealtimeMember[]
  readonly seatRequests: readonly LiveRoomMicApplicant[]
}
