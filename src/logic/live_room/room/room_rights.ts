import { LiveRoomPermissionPolicy } from '../../../model/live_room/people/live_room_permission_policy'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { isTaken } from '../../../model/live_room/room/live_room_seats'
import type { LiveRoomRights } from '../live_room'
import type { LiveRoomContext } from '../live_room_context'

/** What the user may do in the room that they are in. The back end has the last word. */
export class RoomRights implements LiveRoomRights {
  constructor(private readonly room: LiveRoomContext) {}

  get #snapshot() {
    return this.room.state.snapshot
  }
  get #policy(): LiveRoomPermissionPolicy {
    return new LiveRoomPermissionPolicy(this.#snapshot?.selfRole)
  }

  get isCurrentUserModerator(): boolean {
    return this.#policy.isRoomModerator
  }
  get isCurrentUserHostRole(): boolean {
    return this.#snapshot?.selfRole === 'host'
  }
  get isCurrentUserReceptionRole(): boolean {
    return this.#snapshot?.selfRole === 'reception'
  }
  get isCurrentUserOnMic(): boolean {
    return this.#snapshot?.selfSeatIndex !== undefined
  }
  get canViewMicApplicants(): boolean {
    return this.#policy.isRoomModerator
  }
  get canOpenModeratorPanel(): boolean {
    return this.canViewMicApplicants && this.room.currentRoom.summary.roomId === this.room.state.roomId
  }
  get canManageRoomRoles(): boolean {
    return this.#policy.canManageRoomSettings
  }
  get canManageRoomSettings(): boolean {
    return this.#policy.canManageRoomSettings
  }

  isSelfSeat({ seatIndex, userId }: LiveRoomSeatData): boolean {
    const snapshot = this.#snapshot
    if (!snapshot) return false
    const selfUserId = snapshot.selfUserId.trim()
    return seatIndex === snapshot.selfSeatIndex || (selfUserId !== '' && selfUserId === userId.trim())
  }

  isRoomOwnerUserId(userId: string): boolean {
    const host = this.room.currentAudioRoom?.hostSeat
    return userId.trim() !== '' && host?.isHost === true && host.userId.trim() === userId.trim()
  }

  canOperateTargetSeat(seat: LiveRoomSeatData): boolean {
    return this.#policy.canOperateTargetSeat(seat, this.isSelfSeat(seat))
  }

  canOperateTargetRoomUser(userId: string): boolean {
    const id = userId.trim()
    const isSelf = id === this.#snapshot?.selfUserId.trim()
    return id !== '' && this.isCurrentUserModerator && !isSelf && !this.isRoomOwnerUserId(id)
  }

  canInviteUserToSeat(seat: LiveRoomSeatData): boolean {
    return this.#policy.canInviteUserToSeat(seat)
  }

  canDirectSelfUpToSeat(seat: LiveRoomSeatData): boolean {
    return this.#policy.canDirectSelfUpToSeat(seat, this.room.state.canDirectUpMic)
  }

  canToggleSeatMute(seat: LiveRoomSeatData): boolean {
    return this.isCurrentUserModerator && isTaken(seat)
  }
}
