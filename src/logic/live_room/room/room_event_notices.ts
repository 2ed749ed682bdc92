import { oneLine } from '../../../lib_base/util/characters'
import { pick, readText } from '../../../lib_base/util/record_reader'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomChatroomEvent } from '../../../model/live_room/events/live_room_chatroom_event'
import type { LiveRoomChatroomEventType } from '../../../model/live_room/events/live_room_chatroom_event_type'
import type { LiveRoomMicApplicant } from '../../../model/live_room/session/live_room_realtime_records'
import type {
  LiveRoomMicApplyState,
  LiveRoomSessionState,
} from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomRights } from '../live_room'
import type { LiveRoomContext, LiveRoomEventFollower } from '../live_room_context'
import type { RoomFeed } from './room_feed'

const outcomes: Partial<Record<LiveRoomChatroomEventType, LiveRoomMicApplyState>> = {
  approveApply: 'approved',
  rejectApply: 'rejected',
  applyTimeout: 'expired',
  cancelApply: 'canceled',
}
const specificWords = ['已被拒绝', '已通过', '已取消', '已超时', '已撤销']
const applySuffix = '申请上麦'

/**
 * Tells of a room's events, in the feed and in toasts. The snapshot that follows shows the same changes: it asks here
 * what has been told.
 */
export class RoomEventNotices implements LiveRoomEventFollower {
  /** Who has been told of as an applicant: by application, by user, or only by name. */
  readonly #applicants = new Set<string>()
  /** The applications that have been told of, by their event or by whoever shows the snapshot. */
  readonly #toldApplications = new Set<string>()
  readonly #ownOutcomes = new Set<string>()

  constructor(
    private readonly room: LiveRoomContext,
    private readonly feed: Pick<RoomFeed, 'addNotice' | 'addAnnouncement'>,
    private readonly rights: Pick<LiveRoomRights, 'canViewMicApplicants'>,
  ) {}

  onEvent(event: LiveRoomChatroomEvent): void {
    const { type, eventId, message, applyId } = event
    // The snapshot may have come first.
    if (type === 'applyMic' && this.#toldApplications.has(this.#keyOf(applyId))) return
    const announcement = newAnnouncement(event, this.room.currentRoom.announcement)
    if (announcement !== '') this.feed.addAnnouncement(eventId, announcement)
    if (type === 'applyMic') this.#rememberApplicant(event)
    const outcome = this.#ownOutcomeOf(event)
    // When the event has no words of its own, the snapshot tells better how the application ended.
    if (outcome && !isSpecific(message)) return
    // Taking a seat after an application has been told as its approval.
    const isTold = announcement !== '' || outcome === 'approved' || (type === 'micUp' && applyId !== '')
    if (event.shouldAppendSystemMessage && !isTold) {
      const { highlightText } = event
      this.feed.addNotice({ text: message, highlightText, key: eventId, mayRepeat: true })
    }
    if (outcome || this.#concernsModerators(type)) AppToast.show(message)
    if (outcome) this.#ownOutcomes.add(`${this.room.state.roomId}:${outcome}`)
  }

  /** True once for each end of the user's own application that was told. */
  hasToldOutcome({ roomId, micApplyState }: LiveRoomSessionState): boolean {
    return this.#ownOutcomes.delete(`${roomId}:${micApplyState}`)
  }

  /** When it answers false, whoever asks has to tell of the applicant. */
  hasToldApplicant({ applyId, userId, displayName, identity }: LiveRoomMicApplicant): boolean {
    const key = this.#keyOf(identity)
    if (this.#toldApplications.has(key)) return true
    this.#toldApplications.add(key)
    const names = [`apply:${applyId.trim()}`, `user:${userId.trim()}`, `name:${displayName}`]
    // Forgets all of them, or a namesake would go untold later.
    return names.filter((name) => this.#applicants.delete(name)).length > 0
  }

  #keyOf = (application: string) => `${this.room.state.roomId}:${application}`

  #rememberApplicant({ applyId, targetUserId, actorUserId, message }: LiveRoomChatroomEvent): void {
    const userId = targetUserId || actorUserId
    if (applyId !== '') this.#applicants.add(`apply:${applyId}`)
    else if (userId !== '') this.#applicants.add(`user:${userId}`)
    const name = message.endsWith(applySuffix) ? message.slice(0, -applySuffix.length).trim() : ''
    if (name !== '') this.#applicants.add(`name:${name}`)
  }

  /** What has become of the application that the user is waiting for. */
  #ownOutcomeOf({
    type,
    targetUserId,
    actorUserId,
  }: LiveRoomChatroomEvent): LiveRoomMicApplyState | undefined {
    const { micApplyState, snapshot } = this.room.state
    const selfUserId = snapshot?.selfUserId.trim() ?? ''
    if (micApplyState !== 'pendingApproval' || selfUserId === '') return undefined
    const isByApplicant = type === 'cancelApply' || type === 'applyTimeout'
    const isOwn = targetUserId === selfUserId || (isByApplicant && actorUserId === selfUserId)
    return isOwn ? outcomes[type] : undefined
  }

  #concernsModerators(type: LiveRoomChatroomEventType): boolean {
    const isForThem = type === 'applyMic' || type === 'cancelApply' || type === 'applyTimeout'
    return isForThem && this.rights.canViewMicApplicants
  }
}

const isSpecific = (message: string): boolean =>
  !message.includes('已处理') && specificWords.some((words) => message.includes(words))

/** '' when the settings that changed are others. */
function newAnnouncement({ type, payload }: LiveRoomChatroomEvent, shown: string): string {
  if (type !== 'updateSettings') return ''
  const announcement = readText(pick(payload, 'announcement', 'roomAnnouncement', 'notice'))
  const changed = pick(payload, 'changedFields', 'changed_fields', 'changedFieldNames', 'changed_field_names')
  const isNew =
    changed === undefined
      ? oneLine(announcement) !== oneLine(shown)
      : namesOf(changed).some((name) => ['announcement', 'roomannouncement', 'notice'].includes(name))
  return isNew ? announcement : ''
}

/** However they are listed and spelt. */
function namesOf(fields: unknown): readonly string[] {
  const names = typeof fields === 'string' ? fields.split(/[,，\s]+/) : Array.isArray(fields) ? fields : []
  return names.map((name) =>
    readText(name)
      .replace(/[[\]"'_\-\s]/g, '')
      .toLowerCase(),
  )
}
