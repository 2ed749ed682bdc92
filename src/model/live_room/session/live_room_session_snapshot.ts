/*
 * Reads the back end's loosely named JSON into one snapshot of a session and makes changed copies
 * of it. The room is mapped first, because its id stands in for missing chatroom and channel ids
 * and its type decides whether sound is on by default. A local room takes the same path with an
 * empty object and so gets the same defaults. Later changes go through copyWith, which needs a
 * flag of its own to take the user's seat away.
 */
import { record } from '../../../lib_base/util/record'
import {
  type JsonMap,
  pick,
  readInt,
  readOptionalInt,
  readRecords,
  readText,
  readTruth,
  yesNoTruth,
} from '../../../lib_base/util/record_reader'
import { type LiveRoomParticipantRole, readSnapshotRole } from '../people/live_room_participant_role'
import { isTaken, seatsOf } from '../room/live_room_seats'
import type { LiveRoomType } from '../room/live_room_type'
import type { LiveRoomViewData } from '../room/live_room_view_data'
import { LiveRoomViewStateMapper } from '../room/live_room_view_state_mapper'
import { LiveRoomMicApplicant } from './live_room_realtime_records'

interface LiveRoomSessionSnapshotFields {
  readonly room: LiveRoomViewData
  readonly chatroomId: string
  readonly rtcRoomId: string
  readonly selfUserId: string
  readonly imUserId: string
  readonly rtcUserId: string
  readonly rtcProvider: string
  readonly agoraAppId: string
  readonly agoraChannelId: string
  /** 0 when there is none. */
  readonly agoraUid: number
  readonly agoraRtcToken: string
  /** Epoch milliseconds; 0 when it isn't known. */
  readonly agoraTokenExpiresAtMillis: number
  readonly selfRole: LiveRoomParticipantRole
  /** There only while the user holds a seat. */
  readonly selfSeatIndex?: number
  readonly selfMicApplyStatus: string
  readonly selfMicApplyReason: string
  readonly selfMicApplyNotice: string
  readonly pendingMicApplicants: readonly LiveRoomMicApplicant[]
  readonly enableChatroomSync: boolean
  readonly enableRtcSync: boolean
  readonly chatroomCreated: boolean
  readonly messageFeedLimit: number
  /** In milliseconds; without any, nothing beats. */
  readonly heartbeatInterval: number
  /** New at each opening of the room. */
  readonly sessionId: string
  /**
   * Text and not a number, since a change known only to this phone puts a mark in it. Compare it
   * with isOlderRevision: as plain strings, '10' would come before '9'.
   */
  readonly sessionRevision: string
  /**
   * The revision as of which the back end has told what the user is, with their seat and their application. Entries of
   * the chatroom tell only of the room.
   */
  readonly selfRevision: string
}

/**
 * The omitted fields are settled when the snapshot is read, and callers can't change them
 * afterwards. The flag is no field but an order to copyWith.
 */
export type LiveRoomSessionSnapshotChanges = Partial<
  Omit<
    LiveRoomSessionSnapshotFields,
    'imUserId' | 'enableChatroomSync' | 'enableRtcSync' | 'chatroomCreated' | 'messageFeedLimit'
  >
> & { readonly clearSelfSeatIndex?: boolean }

/** One user's session in one room, as the back end sees it. */
export class LiveRoomSessionSnapshot extends record<LiveRoomSessionSnapshotFields>() {
  static fromJson(
    json: JsonMap,
    fallbackRoomId: string,
    fallbackType: LiveRoomType,
  ): LiveRoomSessionSnapshot {
    // Without a room under one of these keys, the whole object is read as the room. An id inside
    // the room wins over fallbackRoomId: { room: { roomId: 'inner' } } gives 'inner'.
    const room = LiveRoomViewStateMapper.map(
      pick(json, 'view', 'roomView', 'roomSnapshot', 'room') ?? json,
      readText(pick(json, 'roomId', 'id'), fallbackRoomId),
      fallbackType,
    )
    const { roomId } = room.summary
    // The first key that is present decides, even when its text is blank: chatroomId ' ' beside
    // chatRoomId 'c' gives '', and the room's id is used instead of 'c'. That is why the fallbacks
    // below use || on the text.
    const texts = (...keys: readonly string[]) => readText(pick(json, ...keys))
    const sessionRevision = texts('sessionRevision', 'revision', 'version')
    // The 15 stands in for a missing value only; a given 0 stays 0 and turns the heartbeat off.
    const beatSeconds = readInt(pick(json, 'heartbeatIntervalSeconds', 'heartbeatSeconds'), 15)
    // One message tells of both the room and the user, so both revisions start out equal and drift
    // apart only through later merges. The feed limit is kept from 1 to 1,000,000: 0 becomes 1,
    // and a missing one becomes 50.
    return new LiveRoomSessionSnapshot({
      room,
      chatroomId: texts('chatroomId', 'chatRoomId') || roomId,
      rtcRoomId: texts('rtcRoomId') || roomId,
      selfUserId: texts('selfUserId', 'userId', 'uid'),
      imUserId: texts('imUserId', 'selfUserId'),
      rtcUserId: texts('rtcUserId'),
      rtcProvider: texts('rtcProvider') || 'AGORA',
      agoraAppId: texts('agoraAppId'),
      agoraChannelId: texts('agoraChannelId') || roomId,
      agoraUid: readInt(json.agoraUid),
      agoraRtcToken: texts('agoraRtcToken'),
      agoraTokenExpiresAtMillis: readInt(json.agoraTokenExpiresAtMillis),
      selfRole: readSnapshotRole(pick(json, 'selfRole', 'role', 'userRole')),
      selfSeatIndex: readOptionalInt(pick(json, 'selfSeatIndex', 'seatIndex', 'micSeatIndex')),
      selfMicApplyStatus: texts('selfMicApplyStatus', 'micApplyStatus'),
      selfMicApplyReason: texts(
        'selfMicApplyReason',
        'micApplyReason',
        'selfMicApplyRemark',
        'micApplyRemark',
        'rejectReason',
        'rejectRemark',
        'reviewRemark',
        'reason',
      ),
      selfMicApplyNotice: texts(
        'selfMicApplyNotice',
        'micApplyNotice',
        'selfMicApplyMessage',
        'micApplyMessage',
        'applyMicNotice',
      ),
      pendingMicApplicants: readRecords(pick(json, 'pendingMicApplicants', 'micApplicants'), (applicant) =>
        LiveRoomMicApplicant.fromJson(applicant),
      ),
      enableChatroomSync: readTruth(pick(json, 'enableChatroomSync', 'chatroomEnabled'), true, yesNoTruth),
      enableRtcSync: readTruth(pick(json, 'enableRtcSync', 'rtcEnabled'), hasSound(room), yesNoTruth),
      chatroomCreated: readTruth(json.chatroomCreated, false, yesNoTruth),
      messageFeedLimit: Math.min(Math.max(readInt(json.messageFeedLimit, 50), 1), 1_000_000),
      heartbeatInterval: beatSeconds * 1000,
      sessionId: texts('sessionId', 'liveSessionId'),
      sessionRevision,
      selfRevision: sessionRevision,
    })
  }

  /** For a room that has no back end behind it. */
  static fromLocalRoom(room: LiveRoomViewData): LiveRoomSessionSnapshot {
    const { roomId, preferredType } = room.summary
    // Reading an empty object fills in the defaults from the id and type, and the real room is put
    // in afterwards. The revision stays empty, so no reply counts as older than this snapshot.
    return LiveRoomSessionSnapshot.fromJson({}, roomId, preferredType).copyWith({ room })
  }

  override copyWith({ clearSelfSeatIndex, ...changes }: LiveRoomSessionSnapshotChanges): this {
    const copy = super.copyWith(changes)
    if (!clearSelfSeatIndex) return copy
    // Built anew so that the seat is surely gone, even if the same changes name one:
    // clearSelfSeatIndex with selfSeatIndex 2 ends without a seat.
    return new LiveRoomSessionSnapshot({ ...copy, selfSeatIndex: undefined }) as this
  }

  /** The room shows the user on another seat than they know of: only a reply of the back end tells them. */
  get isSelfSeatUnknown(): boolean {
    const seats = seatsOf(this.room)
    // Without seats or a user id there is nothing to compare, so no mismatch is reported.
    if (seats.length === 0 || this.selfUserId === '') return false
    const own = seats.find((seat) => isTaken(seat) && seat.userId === this.selfUserId)
    // A user found on no seat gives undefined, which matches a snapshot without a seat. Seat 3 in
    // the room against 5 here is a mismatch, and so is no seat in the room against 5.
    return own?.seatIndex !== this.selfSeatIndex
  }

  get roomId(): string {
    return this.room.summary.roomId
  }
}

const hasSound = (room: LiveRoomViewData) => room.typeSpec.mediaMode !== 'unsupported'
