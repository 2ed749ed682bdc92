import type { LiveRoomSeatData } from '../room/live_room_records'
import type { LiveRoomParticipantRole } from './live_room_participant_role'

/** Who may do what in a voice room, by their own role there. Nobody has one before the room is entered. */
export class LiveRoomPermissionPolicy {
  constructor(readonly role?: LiveRoomParticipantRole) {}

  get isRoomModerator(): boolean {
    return this.role === 'host' || this.role === 'admin' || this.role === 'reception'
  }

  get canManageRoomSettings(): boolean {
    return this.role === 'host' || this.role === 'admin'
  }

  canOperateTargetSeat(seat: LiveRoomSeatData, isSelf: boolean): boolean {
    return this.isRoomModerator && !seat.isHost && !isSelf
  }

  canInviteUserToSeat(seat: LiveRoomSeatData): boolean {
    return this.isRoomModerator && seat.status === 'idle' && !seat.isHost
  }

  /** Only the host takes the host's seat. */
  canDirectSelfUpToSeat(seat: LiveRoomSeatData, canDirectUpMic: boolean): boolean {
    if (!canDirectUpMic || seat.status !== 'idle' || !this.isRoomModerator) return false
    return this.role === 'host' || !seat.isHost
  }
}
