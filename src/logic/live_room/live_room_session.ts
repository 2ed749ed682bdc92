import type { EventStream } from '../../lib_base/util/event_stream'
import type { LiveRoomChatroomEvent } from '../../model/live_room/events/live_room_chatroom_event'
import type { LiveRoomViewData } from '../../model/live_room/room/live_room_view_data'
import type {
  LiveRoomGiftSendResp,
  LiveRoomMessageSendResp,
} from '../../model/live_room/session/live_room_replies'
import type { LiveRoomSessionSnapshot } from '../../model/live_room/session/live_room_session_snapshot'
import type { LiveRoomSessionState } from '../../model/live_room/session/live_room_session_state'
import type { LiveRoomTermination } from '../../model/live_room/session/live_room_termination'
import type { LiveRoomGiftSendReq } from '../../service/live_room/live_room_requests'

/**
 * What a room's controller and its roles ask of the session: one voice room at a time, entered, kept alive and left.
 *
 * `state` is the only truth. What an operation answers is `state` as it stands when the operation ends, for reading
 * its `lastErrorMessage`; nobody writes it back. Commands never throw; messages and gifts do.
 */
export interface LiveRoomSession {
  readonly state: LiveRoomSessionState
  /**
   * Each new `state`, once and in order, before whoever changed it goes on. Who speaks and how the line does changes all
   * the time: that, `audio` tells.
   */
  readonly states: EventStream<LiveRoomSessionState>
  /** The back end has ended the stay. */
  readonly terminations: EventStream<LiveRoomTermination>
  /** Another version of the room's floating banner. */
  readonly floatingBannerRefreshSignals: EventStream<string>
  /** What the room's chatroom tells, in the order of arrival, doubles included. */
  readonly realtimeEvents: EventStream<LiveRoomChatroomEvent>

  /** The stay that has begun last. An answer counts only while the stay that it was asked in is current. */
  readonly stay: { readonly isCurrent: boolean }
  bindRoom(room: LiveRoomViewData): Promise<LiveRoomSessionState>
  leaveRoom(): Promise<LiveRoomSessionState>
  /** Leaves, and ends all streams. */
  dispose(): Promise<void>
  syncHeartbeat(): Promise<LiveRoomSessionState>
  /** The sound follows by itself, as it does whenever the state changes. */
  refreshSnapshot(): Promise<LiveRoomSessionState>
  /**
   * Shows at once what the user has done on this device, such as a line in the feed or an emptied seat. The next
   * snapshot of the back end replaces it.
   */
  editSnapshot(edit: (snapshot: LiveRoomSessionSnapshot) => LiveRoomSessionSnapshot): LiveRoomSessionState

  readonly commands: LiveRoomCommands
  readonly audio: LiveRoomSessionAudio
}

type Command = Promise<LiveRoomSessionState>

export interface LiveRoomCommands {
  /** Asks for the microphone first, like `upSeat`. */
  applyMic(clientTraceId: string, expectedSeatIndex?: number): Command
  cancelMicApply(clientTraceId: string): Command
  approveMicApply(applicant: LiveRoomApplication, clientTraceId: string, seatIndex: number): Command
  rejectMicApply(applicant: LiveRoomApplication, clientTraceId: string, remark: string): Command
  upSeat(clientTraceId: string, seatIndex: number): Command
  downSeat(seat: LiveRoomSeatTarget, clientTraceId?: string, reason?: string): Command
  muteSeat(seat: LiveRoomSeatTarget): Command
  unmuteSeat(seat: LiveRoomSeatTarget): Command
  kickUser(targetUserId: string, clientTraceId: string, reason: string): Command
  blacklistUser(targetUserId: string, clientTraceId: string, reason: string): Command
  sendMessage(content: string): Promise<LiveRoomMessageSendResp>
  sendGift(gift: LiveRoomGiftSendReq): Promise<LiveRoomGiftSendResp>
}

/** A `LiveRoomMicApplicant` is one. */
export interface LiveRoomApplication {
  readonly userId: string
  readonly applyId: string
}

/** A `LiveRoomSeatData` is one. */
export interface LiveRoomSeatTarget {
  readonly seatIndex: number
  readonly userId: string
}

export interface LiveRoomSessionAudio {
  /** Who is speaking, by RTC user id. */
  readonly rtcSpeakingChanges: EventStream<ReadonlySet<string>>
  /** Only the connection or its quality has changed. */
  readonly rtcStatusChanges: EventStream<LiveRoomSessionState>
  /**
   * Who takes a seat is heard without this. It is for events that ask for a new right to speak: the user may have lost
   * the seat and got it back before this phone knew.
   */
  ensurePublisherRtcGrantAndSync(): Promise<void>
  recoverRtcAfterAppResumed(): Promise<LiveRoomSessionState>
  retryRtcRecovery(): Promise<LiveRoomSessionState>
  /** By the user, by the room, or because the microphone can't be opened. */
  readonly isSelfMicrophoneMuted: boolean
  /** In every room, until the user turns it off. */
  readonly isSpeakerEnabled: boolean
  /** Each is true when it is so by now. */
  setSpeakerEnabled(enabled: boolean): Promise<boolean>
  setSelfMicrophoneMuted(muted: boolean): Promise<boolean>
  /** The room has decided it; `reason` stands in the log. */
  syncLocalSelfMicrophoneMuted(muted: boolean, reason: string): void
}
