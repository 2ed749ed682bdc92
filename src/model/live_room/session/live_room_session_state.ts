import { record } from '../../../lib_base/util/record'
import type { LiveRoomRouteArgs } from '../live_room_route_args'
import { LiveRoomPermissionPolicy } from '../people/live_room_permission_policy'
import type { LiveRoomSessionSnapshot } from './live_room_session_snapshot'

export type LiveRoomSessionPhase = 'idle' | 'entering' | 'active' | 'leaving' | 'failed'
export type LiveRoomChatroomPhase = 'idle' | 'joining' | 'joined' | 'failed'
export type LiveRoomRtcPhase = 'idle' | 'preparing' | 'prepared' | 'joined' | 'failed'
export type LiveRoomRtcRecoveryState = 'idle' | 'scheduled' | 'recovering' | 'failed'
export type LiveRoomRtcNetworkQuality = 'unknown' | 'good' | 'weak' | 'poor'
/** Where the user's own wish for a seat stands. */
export type LiveRoomMicApplyState =
  | 'idle'
  | 'requestingPermission'
  | 'pendingApproval'
  | 'approved'
  | 'rejected'
  | 'expired'
  | 'canceled'
  | 'failed'

/** Who waits, or has been let up, doesn't ask again. */
const mayApply: Readonly<Record<LiveRoomMicApplyState, boolean>> = {
  idle: true,
  requestingPermission: true,
  pendingApproval: false,
  approved: false,
  rejected: true,
  expired: true,
  canceled: true,
  failed: true,
}

interface LiveRoomSessionStateFields {
  readonly routeArgs: LiveRoomRouteArgs
  /** Active as soon as a snapshot is bound, even when the chatroom or the sound has failed. */
  readonly phase: LiveRoomSessionPhase
  readonly chatroomPhase: LiveRoomChatroomPhase
  readonly rtcPhase: LiveRoomRtcPhase
  readonly rtcRecoveryState: LiveRoomRtcRecoveryState
  readonly rtcNetworkQuality: LiveRoomRtcNetworkQuality
  readonly micApplyState: LiveRoomMicApplyState
  readonly snapshot?: LiveRoomSessionSnapshot
  /** Who speaks loudest. */
  readonly activeSpeakerRtcUserId: string
  readonly isMicrophonePermissionGranted: boolean
  /** From 0 to 1. */
  readonly rtcPackageLostRate: number
  /** What to tell the user; empty when nothing is wrong. */
  readonly lastErrorMessage: string
  /** Why there is no sound, for as long as there is none. */
  readonly rtcFailure: string
  readonly lastSyncedAtMillis: number
}

export type LiveRoomSessionStateChanges = Partial<Omit<LiveRoomSessionStateFields, 'routeArgs'>> & {
  readonly clearSnapshot?: boolean
}

/** A session with all that surrounds it: the chatroom, the sound, the user's own application. */
export class LiveRoomSessionState extends record<LiveRoomSessionStateFields>() {
  static initial(routeArgs: LiveRoomRouteArgs): LiveRoomSessionState {
    return new LiveRoomSessionState({
      routeArgs,
      phase: 'idle',
      chatroomPhase: 'idle',
      rtcPhase: 'idle',
      rtcRecoveryState: 'idle',
      rtcNetworkQuality: 'unknown',
      micApplyState: 'idle',
      activeSpeakerRtcUserId: '',
      isMicrophonePermissionGranted: false,
      rtcPackageLostRate: 0,
      lastErrorMessage: '',
      rtcFailure: '',
      lastSyncedAtMillis: 0,
    })
  }

  override copyWith({ clearSnapshot, ...changes }: LiveRoomSessionStateChanges): this {
    const copy = super.copyWith(changes)
    return clearSnapshot ? (new LiveRoomSessionState({ ...copy, snapshot: undefined }) as this) : copy
  }

  get roomId(): string {
    return this.snapshot?.roomId ?? this.routeArgs.roomId
  }

  get canApplyMic(): boolean {
    if (!this.snapshot?.room.typeSpec.hasMicQueue || this.snapshot.selfRole !== 'audience') return false
    return mayApply[this.micApplyState]
  }

  /** Who runs the room takes a seat without asking. */
  get canDirectUpMic(): boolean {
    const { snapshot, micApplyState } = this
    return (
      snapshot?.room.typeSpec.hasMicQueue === true &&
      new LiveRoomPermissionPolicy(snapshot.selfRole).isRoomModerator &&
      snapshot.selfSeatIndex === undefined &&
      micApplyState !== 'pendingApproval'
    )
  }
}
