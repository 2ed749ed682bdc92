/*
 * Lets moderators see who is waiting for a seat and decide on them. Approving or rejecting first
 * checks the user's rights, then hands an edit and a command to `RoomActions`, which shows the
 * edit at once and undoes it on a refusal. The waiting list comes from the session snapshot each
 * time; only the record of who has been looked at is kept here. Start and end of a decision are
 * logged under one trace id, which also goes with the command.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { emptySeat } from '../../../model/live_room/room/live_room_entry_preview'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import type { LiveRoomMicApplicant } from '../../../model/live_room/session/live_room_realtime_records'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import { nextMicros } from '../../../platform/clock/clock'
import type { LiveRoomApplicants, LiveRoomRights } from '../live_room'
import type { LiveRoomContext } from '../live_room_context'
import { resolveLiveRoomMicApplicantActionErrorMessage } from '../live_room_refusals'
import type { RoomActions } from './room_actions'
import { editRoom, type Undo } from './room_edit'

/**
 * What differs between approving and rejecting; `#review` does the rest for both.
 */
interface Review {
  readonly applicant: LiveRoomMicApplicant
  readonly phase: 'approving' | 'rejecting'
  /**
   * Goes into the log only.
   */
  readonly about: string
  /**
   * Handed to the function that words a refusal, along with what the back end said.
   */
  readonly failure: string
  readonly edit: () => Undo | undefined
  readonly command: (traceId: string) => Promise<LiveRoomSessionState>
}

/** Those who ask for a seat, as moderators see them. */
export class RoomApplicants implements LiveRoomApplicants {
  /**
   * Holds identities and is replaced by a new set, not added to in place, so that the reactive
   * field sees an assignment.
   */
  @reactive private accessor viewed: ReadonlySet<string> = new Set()

  constructor(
    private readonly room: LiveRoomContext,
    private readonly rights: Pick<LiveRoomRights, 'canViewMicApplicants'>,
    private readonly actions: Pick<RoomActions, 'run' | 'isRunning'>,
  ) {}

  get pending(): readonly LiveRoomMicApplicant[] {
    const timeOf = ({ appliedAtMillis }: LiveRoomMicApplicant) =>
      appliedAtMillis > 0 ? appliedAtMillis : Infinity
    const pending = this.room.state.snapshot?.pendingMicApplicants ?? []
    return pending.toSorted((one, other) => timeOf(one) - timeOf(other) || 0)
  }

  hasViewed({ identity }: LiveRoomMicApplicant): boolean {
    return this.viewed.has(identity)
  }

  markViewed(): void {
    const unread = this.pending.filter((applicant) => !this.hasViewed(applicant))
    // Nothing unread means no assignment, which spares observers a change without content.
    if (unread.length === 0) return
    this.viewed = new Set([...this.viewed, ...unread.map(({ identity }) => identity)])
  }

  isReviewing(applicant: LiveRoomMicApplicant): boolean {
    return this.actions.isRunning(keyOf(applicant))
  }

  /**
   * The wished seat if it is idle, otherwise the first idle one, and undefined when the room is
   * full. Outside a voice room there are no seats to check, so the wish is passed on as it is.
   */
  suggestedSeatIndex({ requestedSeatIndex }: LiveRoomMicApplicant): number | undefined {
    const { currentAudioRoom } = this.room
    if (!currentAudioRoom) return requestedSeatIndex
    const idle = currentAudioRoom.seats.filter(({ status }) => status === 'idle')
    return (idle.find(({ seatIndex }) => seatIndex === requestedSeatIndex) ?? idle[0])?.seatIndex
  }

  /**
   * `seatIndex` is the moderator's pick and may be missing. A pick that isn't idle gives way to
   * the suggestion: with seat 1 taken and seat 4 wished for and free, a pick of 1 becomes 4.
   */
  async approve(applicant: LiveRoomMicApplicant, seatIndex?: number): Promise<boolean> {
    if (!this.#mayReview()) return false
    const isIdle = (seat: LiveRoomSeatData) => seat.seatIndex === seatIndex && seat.status === 'idle'
    const { currentAudioRoom, session } = this.room
    // Looks at guest seats only, so the host's seat can't be picked in a voice room. Without a
    // voice room the pick is kept unchecked.
    const isFree = !currentAudioRoom || currentAudioRoom.seats.some(isIdle)
    const targetIndex = (isFree ? seatIndex : undefined) ?? this.suggestedSeatIndex(applicant)
    if (targetIndex === undefined) {
      AppToast.show('当前麦位已满，请稍后再试')
      return false
    }
    return this.#review({
      applicant,
      phase: 'approving',
      about: `seatIndex=${targetIndex}`,
      failure: '抱Ta上麦失败，请稍后重试',
      edit: () => this.#seat(applicant, targetIndex),
      // Sends the index settled above, not the pick, so that the command and the edit mean the
      // same seat.
      command: (traceId) => session.commands.approveMicApply(applicant, traceId, targetIndex),
    })
  }

  async reject(applicant: LiveRoomMicApplicant, reason: string): Promise<boolean> {
    if (!this.#mayReview()) return false
    return this.#review({
      applicant,
      phase: 'rejecting',
      about: 'seatIndex=-1',
      failure: '拒绝上麦申请失败，请稍后重试',
      edit: () =>
        editRoom(this.room, (_, snapshot) => {
          const pendingMicApplicants = without(applicant, snapshot)
          // The applicant has already left the list, so there is nothing to show or undo. The
          // command is still sent.
          if (pendingMicApplicants.length === snapshot.pendingMicApplicants.length) return undefined
          // Only when the user is turning down their own request does their own status change as
          // well.
          const isSelf = isOwn(applicant, snapshot)
          return { pendingMicApplicants, selfMicApplyStatus: isSelf ? 'REJECTED' : undefined }
        }),
      command: (traceId) => this.room.session.commands.rejectMicApply(applicant, traceId, reason),
    })
  }

  /**
   * True when the refresh left no error message. It is false once the room is no longer active,
   * and then nothing is logged either.
   */
  async refreshRoom(reason: string): Promise<boolean> {
    const { room } = this
    const { lastErrorMessage } = await room.session.refreshSnapshot()
    if (!room.isActive) return false
    if (lastErrorMessage !== '') logger.error(`语音厅刷新当前房态失败: reason=${reason.trim()}`)
    return lastErrorMessage.trim() === ''
  }

  /**
   * Tells the user when the right is missing, so callers need only stop.
   */
  #mayReview(): boolean {
    const { canViewMicApplicants } = this.rights
    if (!canViewMicApplicants) AppToast.show('暂无操作权限')
    return canViewMicApplicants
  }

  /**
   * `run` gives false for a refusal, for a decision on the same applicant already under way, and
   * when the user has left the room meanwhile.
   */
  async #review({ applicant, phase, about, failure, edit, command }: Review): Promise<boolean> {
    const { userId, applyId } = applicant
    const traceId = `live_room_mic_review_${phase}_${nextMicros()}`
    const all = `traceId=${traceId} roomId=${this.room.state.roomId} applicantUserId=${userId} applyId=${applyId} ${about}`
    logger.info(`语音厅主持待审动作开始: ${all}`)
    const success = await this.actions.run({
      key: keyOf(applicant),
      edit,
      command: () => command(traceId),
      fallback: '当前环境未开启主持人管理链路',
      wordsFor: (refusal) => resolveLiveRoomMicApplicantActionErrorMessage(refusal, failure),
    })
    logger.info(`语音厅主持待审动作结束: ${all} success=${success}`)
    return success
  }

  /**
   * Checks again that the seat is idle, at the time of the edit. If it isn't, nothing is shown and
   * the applicant stays in the list, but the command still goes out.
   */
  #seat(applicant: LiveRoomMicApplicant, seatIndex: number): Undo | undefined {
    return editRoom(this.room, (room, snapshot) => {
      const isTarget = (seat: LiveRoomSeatData) => seat.seatIndex === seatIndex && seat.status === 'idle'
      if (!seatsOf(room).some(isTarget)) return undefined
      // When the applicant is the user, their own seat and status change too. An audience member
      // becomes a speaker, while a higher role such as admin stays.
      const { selfRole } = snapshot
      return {
        room: room.changeSeats((seat) => (isTarget(seat) ? takenBy(applicant, seat) : seat)),
        pendingMicApplicants: without(applicant, snapshot),
        ...(isOwn(applicant, snapshot) && {
          selfSeatIndex: seatIndex,
          selfMicApplyStatus: 'APPROVED',
          selfRole: selfRole === 'audience' ? 'speaker' : selfRole,
        }),
      }
    })
  }
}

/**
 * Approving and rejecting share this key, so an applicant can't be approved and rejected at the
 * same time.
 */
const keyOf = ({ identity }: LiveRoomMicApplicant) => `review:${identity}`

const without = (applicant: LiveRoomMicApplicant, { pendingMicApplicants }: LiveRoomSessionSnapshot) =>
  pendingMicApplicants.filter((other) => !other.isSameAs(applicant))

/**
 * An empty session id is nobody's, so it doesn't match an applicant whose id is empty too.
 */
const isOwn = ({ userId }: LiveRoomMicApplicant, { selfUserId }: LiveRoomSessionSnapshot) =>
  selfUserId.trim() !== '' && selfUserId.trim() === userId.trim()

/**
 * Starts from an empty seat, so nothing of the seat's former state slips through. Only its place,
 * heat and decoration are carried over; the person's details come from the applicant.
 */
const takenBy = (applicant: LiveRoomMicApplicant, seat: LiveRoomSeatData): LiveRoomSeatData => ({
  ...emptySeat,
  seatId: seat.seatId,
  seatIndex: seat.seatIndex,
  heatText: seat.heatText,
  isHost: seat.isHost,
  showMoonDecoration: seat.showMoonDecoration,
  status: 'occupied',
  userId: applicant.userId,
  displayName: applicant.displayName,
  avatar: applicant.avatar,
  avatarFrameUrl: applicant.avatarFrameUrl,
  avatarFrame: applicant.avatarFrame,
  gender: applicant.gender,
})
