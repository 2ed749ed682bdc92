import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomMicApplicant } from '../../../model/live_room/live_room_realtime_records'
import type { LiveRoomSessionState } from '../../../model/live_room/live_room_session_state'
import type { LiveRoomContext, LiveRoomStateChange, LiveRoomStateFollower } from '../live_room_context'
import type { RoomRights } from './room_rights'

const outcomes: Partial<Record<LiveRoomSessionState['micApplyState'], string>> = {
  approved: '上麦申请已通过',
  rejected: '上麦申请已被拒绝',
  expired: '上麦申请已超时',
  canceled: '上麦申请已取消',
}

const idOf = ({ applyId, userId, appliedAtMillis, requestedSeatIndex }: LiveRoomMicApplicant) =>
  applyId.trim() || `${userId.trim()}:${appliedAtMillis}:${requestedSeatIndex ?? ''}`

/** Tells what has become of the user's application, and moderators who has come to ask. */
export class RoomMicNotices implements LiveRoomStateFollower {
  constructor(
    private readonly room: LiveRoomContext,
    private readonly rights: RoomRights,
  ) {}

  beforeRoom({ previous, next }: LiveRoomStateChange): undefined {
    if (previous.roomId !== next.roomId) return
    if (previous.micApplyState === 'pendingApproval') AppToast.show(outcomeOf(next))
    if (!previous.snapshot || !next.snapshot || !this.rights.isCurrentUserModerator) return
    const known = new Set(previous.snapshot.pendingMicApplicants.map(idOf))
    const [first, ...others] = next.snapshot.pendingMicApplicants.filter(
      (applicant) => !known.has(idOf(applicant)),
    )
    if (!first || !this.room.isActive) return
    if (others.length > 0) AppToast.show(`${others.length + 1} 位用户申请上麦`)
    else AppToast.show(`${first.nickname.trim() || '匿名用户'} 申请上麦`)
  }
}

function outcomeOf({ snapshot, micApplyState }: LiveRoomSessionState): string {
  const outcome = outcomes[micApplyState]
  if (!snapshot || outcome === undefined) return ''
  const notice = snapshot.selfMicApplyNotice.trim()
  if (notice !== '') return notice
  const reason = micApplyState === 'approved' ? '' : snapshot.selfMicApplyReason.trim()
  return reason === '' ? outcome : `${outcome}：${reason}`
}
