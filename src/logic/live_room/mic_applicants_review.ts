/*
 * Takes a moderator through the pending seat requests: approve into an idle seat, reject with a
 * reason, or sweep out the late ones. The room's applicants object holds the list and carries out
 * the requests, while the class here adds the dialogs, the toasts and the marks of who is busy.
 * Dialogs and requests take time, so liveness is looked at again after them before anything more
 * is shown. An approval that loses its seat to somebody else gets one second round after a
 * refresh.
 */
import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { isLiveRoomMicApplicantAwaitingTimeoutSync } from '../../model/live_room/people/live_room_mic_applicant_texts'
import type { LiveRoomSeatData } from '../../model/live_room/room/live_room_records'
import type { LiveRoomMicApplicant } from '../../model/live_room/session/live_room_realtime_records'
import type { Clock } from '../../platform/clock/clock'
import type { LiveRoom } from './live_room'
import { isLiveRoomSeatConflictMessage } from './live_room_refusals'

export interface SeatOffer {
  readonly applicantName: string
  readonly seats: readonly LiveRoomSeatData[]
  readonly initialSeatIndex?: number
}

export interface MicApplicantsReviewParts {
  readonly room: Pick<LiveRoom, 'applicants' | 'currentAudioRoom' | 'state' | 'roomNow'>
  /** The seat for which somebody is looked for. */
  readonly preferredSeatIndex?: number
  /** Both give nothing when the user changes their mind. */
  readonly chooseSeat: (offer: SeatOffer) => Promise<number | undefined>
  /**
   * A reason of nothing but spaces counts as backing out too, since reject trims it and stops when
   * nothing is left.
   */
  readonly askReason: () => Promise<string | undefined>
  readonly clock?: Clock
}

/** A moderator goes through those who wait for a seat. One decision at a time. */
export class MicApplicantsReview extends Lifetime {
  @reactive private accessor tick = 0
  /** For whom the back end is being asked. */
  @reactive private accessor acting: LiveRoomMicApplicant | undefined
  /** For whom a seat is being looked for. */
  @reactive private accessor choosing: LiveRoomMicApplicant | undefined
  @reactive private accessor clearing: readonly LiveRoomMicApplicant[] = []
  @reactive accessor isRefreshing = false
  readonly #parts: MicApplicantsReviewParts

  constructor({ clock, ...parts }: MicApplicantsReviewParts) {
    super(clock)
    this.#parts = parts
    const { applicants } = parts.room
    // Runs at once, and again whenever reactive state read by markViewed changes.
    this.effect(() => applicants.markViewed())
    this.every(1_000, () => {
      // With nobody waiting the tick stands still, so an empty list causes no updates.
      if (this.pending.length > 0) this.tick++
    })
  }

  get pending(): readonly LiveRoomMicApplicant[] {
    return this.#parts.room.applicants.pending
  }

  /** Changes once a second. */
  get now(): number {
    // Reading tick subscribes whoever reads now. Lateness is thus worked out afresh each second,
    // though the list itself hasn't changed.
    void this.tick
    return this.#parts.room.roomNow()
  }

  get isClearing(): boolean {
    return this.clearing.length > 0
  }

  get #late(): readonly LiveRoomMicApplicant[] {
    const { now } = this
    return this.pending.filter((applicant) => isLiveRoomMicApplicantAwaitingTimeoutSync(applicant, now))
  }

  get hasLate(): boolean {
    return this.#late.length > 0
  }

  isBusy(applicant: LiveRoomMicApplicant): boolean {
    // Compared with isSameAs rather than by reference, because a refresh may put a new record for
    // the same person into the list.
    const own = [this.acting, this.choosing, ...this.clearing]
    return (
      own.some((other) => other?.isSameAs(applicant)) || this.#parts.room.applicants.isReviewing(applicant)
    )
  }

  async approve(applicant: LiveRoomMicApplicant): Promise<void> {
    if (this.acting || this.choosing) return
    const seatIndex = await this.#chooseSeat(applicant)
    // Ends here when no seat was chosen or the approval went through. A false from #approve means
    // a refusal or that this object is gone, which the next lines tell apart.
    if (seatIndex === undefined || (await this.#approve(applicant, seatIndex))) return
    const { room } = this.#parts
    const isTaken = isLiveRoomSeatConflictMessage(room.state.lastErrorMessage)
    if (!isTaken || this.acting || this.choosing || !this.isAlive) return
    // Marks the applicant as busy during the refresh and holds off another approve until the seats
    // are up to date.
    this.choosing = applicant
    await room.applicants.refreshRoom('mic_seat_conflict_retry')
    this.choosing = undefined
    // The refresh may show that the applicant has withdrawn or been dealt with elsewhere; then
    // there is nobody left to seat.
    if (!this.isAlive || !this.#isPending(applicant)) return
    // The lost seat is left out even if the refreshed room still calls it idle. A second conflict
    // isn't retried.
    const otherIndex = await this.#chooseSeat(applicant, seatIndex)
    if (otherIndex !== undefined) await this.#approve(applicant, otherIndex)
  }

  async reject(applicant: LiveRoomMicApplicant): Promise<void> {
    if (this.acting) return
    const reason = (await this.#parts.askReason())?.trim()
    // Another decision may have begun while the dialog was open, so acting is checked a second
    // time.
    if (!reason || !this.isAlive || this.acting) return
    const isDone = await this.#act(applicant, (applicants) => applicants.reject(applicant, reason))
    if (isDone) AppToast.show('已拒绝上麦申请')
  }

  async clearLate(): Promise<void> {
    if (this.isClearing || this.isRefreshing) return
    const late = this.#late
    if (late.length === 0) return AppToast.show('暂无过期申请')
    // The late ones are fixed at the start: those who become late during the sweep wait for the
    // next one. A non-empty list is also what isClearing goes by.
    this.clearing = late
    let [cleared, failed] = [0, 0]
    for (const applicant of late) {
      // Whoever has left the list meanwhile is skipped and counts neither way. Of three late ones,
      // with one gone, one rejected and one refused, the toast reports 1 cleared and 1 failed.
      if (!this.#isPending(applicant)) continue
      const isDone = await this.#parts.room.applicants.reject(applicant, '申请已超时')
      if (!this.isAlive) return
      if (isDone) cleared++
      else failed++
    }
    this.clearing = []
    AppToast.show(failed > 0 ? `已清理${cleared}个，${failed}个清理失败` : `已清理${cleared}个过期申请`)
  }

  async refreshLate(): Promise<void> {
    if (this.isClearing || this.isRefreshing) return
    const { room } = this.#parts
    this.isRefreshing = true
    const isDone = await room.applicants.refreshRoom('mic_apply_timeout_sync')
    if (!this.isAlive) return
    this.isRefreshing = false
    // The room's own error message comes first; the fixed text stands in when that is blank.
    AppToast.show(isDone ? '已刷新申请状态' : room.state.lastErrorMessage.trim() || '刷新申请状态失败')
  }

  #isPending(applicant: LiveRoomMicApplicant): boolean {
    return this.pending.some((other) => other.isSameAs(applicant))
  }

  async #approve(applicant: LiveRoomMicApplicant, seatIndex: number): Promise<boolean> {
    const isDone = await this.#act(applicant, (applicants) => applicants.approve(applicant, seatIndex))
    if (isDone) AppToast.show('已抱Ta上麦')
    return isDone
  }

  /** True when it's done and the user still looks on. */
  async #act(
    applicant: LiveRoomMicApplicant,
    run: (applicants: LiveRoom['applicants']) => Promise<boolean>,
  ): Promise<boolean> {
    this.acting = applicant
    const isDone = await run(this.#parts.room.applicants)
    this.acting = undefined
    return isDone && this.isAlive
  }

  async #chooseSeat(applicant: LiveRoomMicApplicant, excluded?: number): Promise<number | undefined> {
    const { room, preferredSeatIndex, chooseSeat } = this.#parts
    // Seat 0 is a valid preference, which ?? keeps and || would drop.
    const initialSeatIndex = preferredSeatIndex ?? room.applicants.suggestedSeatIndex(applicant)
    // With seats 3 and 1 idle, 2 taken and 3 excluded, only seat 1 is offered. Without an audio
    // room the list is empty and the user gets the toast below.
    const seats = (room.currentAudioRoom?.seats ?? [])
      .filter(({ status, seatIndex }) => status === 'idle' && seatIndex !== excluded)
      .toSorted((one, other) => one.seatIndex - other.seatIndex)
    if (seats.length === 0) {
      const isOnlyOneTaken = excluded !== undefined
      AppToast.show(isOnlyOneTaken ? '该麦位已被占用，暂无其他空麦位' : '当前麦位已满，请稍后再试')
      return undefined
    }
    this.choosing = applicant
    const seatIndex = await chooseSeat({ applicantName: applicant.displayName, seats, initialSeatIndex })
    this.choosing = undefined
    // A choice made after this object has ended is dropped, so no request follows from it.
    return this.isAlive ? seatIndex : undefined
  }
}
