/*
 * Compares the session's state before and after a change and tells the news in two steps. Toasts
 * are shown while the change is being handled; the lines for the feed are held back and added once
 * the room has followed. News that the room's events have told already is left out of both.
 */
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomRights } from '../live_room'
import type { LiveRoomContext, LiveRoomStateChange, LiveRoomStateFollower } from '../live_room_context'
import type { RoomApplicants } from './room_applicants'
import type { RoomEventNotices } from './room_event_notices'
import type { RoomFeed, RoomNotice } from './room_feed'

/**
 * States without an entry, such as idle, have no outcome to tell and lead to an empty text.
 */
const outcomes: Partial<Record<LiveRoomSessionState['micApplyState'], string>> = {
  approved: '上麦申请已通过',
  rejected: '上麦申请已被拒绝',
  expired: '上麦申请已超时',
  canceled: '上麦申请已取消',
}

/**
 * Tells what has become of the user's application, and moderators who has come to ask, unless the room's events have
 * told it.
 */
export class RoomMicNotices implements LiveRoomStateFollower {
  /** The lines that wait until their room is on the screen. */
  #lines: readonly RoomNotice[] = []

  constructor(
    private readonly room: LiveRoomContext,
    private readonly rights: Pick<LiveRoomRights, 'isCurrentUserModerator'>,
    private readonly feed: Pick<RoomFeed, 'addNotice'>,
    private readonly told: Pick<RoomEventNotices, 'hasToldOutcome' | 'hasToldApplicant'>,
    private readonly applicants: Pick<RoomApplicants, 'hasViewed'>,
  ) {}

  beforeRoom({ previous, next }: LiveRoomStateChange): undefined {
    // Lines from an earlier change that were never handed over are dropped, so they can't turn up
    // in another room.
    this.#lines = []
    // Across two rooms the states can't be compared: every applicant of the new room would look
    // newly come.
    if (previous.roomId !== next.roomId) return
    if (previous.micApplyState === 'pendingApproval' && !this.told.hasToldOutcome(next)) {
      const text = outcomeOf(next)
      AppToast.show(text)
      this.#lines = [{ text, mayRepeat: true }]
    }
    // The user's own outcome is settled above for everyone; what follows is for moderators.
    // Without an earlier snapshot there is nothing to tell newcomers by.
    if (!previous.snapshot || !next.snapshot || !this.rights.isCurrentUserModerator) return
    // If a was waiting before and a and b are waiting now, only b is news.
    const known = new Set(previous.snapshot.pendingMicApplicants.map(({ identity }) => identity))
    const names = next.snapshot.pendingMicApplicants
      .filter(({ identity }) => !known.has(identity))
      .filter((applicant) => !this.applicants.hasViewed(applicant) && !this.told.hasToldApplicant(applicant))
      .map(({ displayName }) => displayName)
    const lines = names.map((name) => ({ text: `${name} 申请上麦`, highlightText: name, mayRepeat: true }))
    // Appended, so the user's own outcome stays first.
    this.#lines = [...this.#lines, ...lines]
    // Only the toast depends on the room being active; the lines are kept either way. Two
    // newcomers give one toast with their number but a line each.
    if (this.room.isActive)
      AppToast.show(names.length > 1 ? `${names.length} 位用户申请上麦` : (lines[0]?.text ?? ''))
  }

  afterRoom(): void {
    const lines = this.#lines
    // Emptied before the feed is called, so that no line goes out twice.
    this.#lines = []
    for (const line of lines) this.feed.addNotice(line)
  }
}

function outcomeOf({ snapshot, micApplyState }: LiveRoomSessionState): string {
  const outcome = outcomes[micApplyState]
  if (!snapshot || outcome === undefined) return ''
  const notice = snapshot.selfMicApplyNotice.trim()
  // The room's own words replace the standard text altogether, reason included.
  if (notice !== '') return notice
  // A reason is left out for an approval. A rejection with the reason "满员" reads "上麦申请已被拒绝：满员".
  const reason = micApplyState === 'approved' ? '' : snapshot.selfMicApplyReason.trim()
  return reason === '' ? outcome : `${outcome}：${reason}`
}
