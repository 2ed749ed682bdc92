import { by, from, int, jsonRecord, records, text, truthBy } from '../../../lib_base/util/json_record'
import {
  asMap,
  byText,
  type JsonMap,
  readInt,
  readOptionalInt,
  readRecord,
  readText,
  readTextList,
  requireMap,
  yesNoTruth,
} from '../../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import { ChatBubbleSnapshot } from '../../decoration/chat_bubble_snapshot'
import { EffectResource } from '../../media/effect_resource'
import { LiveRoomEffectResource } from '../../media/live_room_effect'
import { readGender } from '../../user/user_enums'
import { LiveRoomChatroomEvent } from '../events/live_room_chatroom_event'
import { readParticipantRole } from '../people/live_room_participant_role'
import {
  LiveRoomMicApplicant,
  LiveRoomRealtimeMember,
  LiveRoomRealtimeRoom,
  LiveRoomRealtimeSeat,
} from './live_room_realtime_records'

/** Here 1 is true, and any other number isn't. */
const shortTruth = byText(yesNoTruth)
const frameKeys = ['senderAvatarFrame', 'senderAvatarFrameSnapshot', 'senderAvatarFrameUrl', 'avatarFrame']

const roomPatch = by((value) => readRecord(value, (json) => LiveRoomRealtimeRoom.fromJson(json)), 'roomPatch')

export class LiveRoomHeartbeatResp extends jsonRecord({
  /** In milliseconds. */
  heartbeatInterval: by(
    (seconds) => readInt(seconds, 30) * 1000,
    'heartbeatIntervalSeconds',
    'heartbeatSeconds',
  ),
  roomStatus: text(),
  sessionRevision: text(),
  requiresSnapshotRefresh: truthBy(yesNoTruth),
  requiresLeave: truthBy(yesNoTruth),
  terminationReason: text(),
}) {}

/** What opens a room's audio channel. */
export class LiveRoomRtcTokenPayload extends jsonRecord({
  roomId: text('roomId', 'id'),
  rtcProvider: text().or('AGORA'),
  agoraAppId: text(),
  agoraChannelId: text(),
  agoraUid: int(),
  rtcUserId: text(),
  agoraRtcToken: text(),
  /** Epoch milliseconds. */
  agoraTokenExpiresAtMillis: int(),
  publishAudioAllowed: truthBy(yesNoTruth),
}) {
  /** The room that was asked for stands in for what the reply leaves out. */
  static of(json: JsonMap, roomId: string): LiveRoomRtcTokenPayload {
    const payload = LiveRoomRtcTokenPayload.fromJson(json)
    return payload.copyWith({
      roomId: payload.roomId || roomId,
      agoraChannelId: payload.agoraChannelId || roomId,
    })
  }
}

const selfDelta = <T>(key: string, read: (value: unknown) => T) =>
  from((json) => read(asMap(json.selfDelta)[key]))

/** What a mic, seat or user command has changed, and what the user is by now. */
export class LiveRoomCommandResp extends jsonRecord({
  roomId: text(),
  roomPatch,
  requiresSnapshotRefresh: truthBy(shortTruth),
  seatPatch: records(LiveRoomRealtimeSeat),
  memberPatch: records(LiveRoomRealtimeMember),
  /** All who wait, when the reply tells of them at all. */
  pendingMicApplicants: records(LiveRoomMicApplicant, 'micApplyPatch'),
  replacesMicApplicants: from((json) => Object.hasOwn(json, 'micApplyPatch')),
  rtcGrant: from((json) =>
    readRecord(json.rtcGrant, (grant) => LiveRoomRtcTokenPayload.of(grant, readText(json.roomId))),
  ),
  sessionRevision: text(),
  selfRole: selfDelta('role', readParticipantRole),
  selfSeatIndex: selfDelta('seatIndex', readOptionalInt),
  selfUserId: selfDelta('userId', readText),
  selfMicApplyStatus: selfDelta('micApplyStatus', readText),
  selfMicApplyReason: selfDelta('micApplyReason', readText),
  selfMicApplyNotice: selfDelta('micApplyNotice', readText),
}) {
  /** A reply must name its room, or ask for a fresh look at it. */
  static parse(data: unknown): LiveRoomCommandResp {
    const reply = LiveRoomCommandResp.fromJson(requireMap(data))
    const roomId = reply.roomPatch?.roomId || reply.roomId
    if (roomId === '' && !reply.requiresSnapshotRefresh) {
      throw new SyntaxError('语音房命令响应缺少实时房间')
    }
    return reply
  }
}

/** A public message has been said. */
export class LiveRoomMessageSendResp extends jsonRecord({
  eventId: text('eventId', 'id'),
  content: text('content', 'message'),
  senderUserId: text('senderUserId', 'userId'),
  senderNickname: text('senderNickname', 'nickname'),
  senderAvatar: text('senderAvatar', 'avatar'),
  senderAvatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, ...frameKeys),
  senderAvatarFrame: by(AvatarFrameSnapshot.fromDynamic, ...frameKeys),
  senderChatBubble: by(
    ChatBubbleSnapshot.fromDynamic,
    'senderChatBubble',
    'senderChatBubbleSnapshot',
    'chatBubble',
    'chatBubbleSnapshot',
  ),
  senderGender: by(readGender, 'senderGender', 'gender', 'sex'),
  /** Epoch milliseconds. */
  sentAtMillis: int('sentAtMillis', 'createdAtMillis', 'createdAt'),
}) {}

const animationResource = (json: JsonMap) =>
  LiveRoomEffectResource.fromEffectResource(
    EffectResource.fromJson(json.animationResource, { fallbackAnimationUrl: readText(json.animationUrl) }),
  )

export class LiveRoomGiftSendResp extends jsonRecord({
  /** An answer that doesn't tell is no refusal: the gift has been paid for. */
  success: truthBy(shortTruth).or(true),
  recordIds: by(readTextList),
  /** None when the reply doesn't tell: that isn't a balance of 0. */
  remainingDiamonds: int().optional,
  animationResource: from(animationResource),
  animationUrl: from((json) => readText(json.animationUrl, animationResource(json).url)),
  event: by(LiveRoomChatroomEvent.tryParse),
  roomPatch,
  seatPatches: records(LiveRoomRealtimeSeat),
  sessionRevision: text(),
  requiresSnapshotRefresh: truthBy(shortTruth),
  riskTip: text(),
}) {
  get hasLightweightPatch(): boolean {
    return this.roomPatch !== undefined || this.seatPatches.length > 0
  }
}
