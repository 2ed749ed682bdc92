/*
 * Takes the user to a seat and off it, and tells what the button for it reads meanwhile. A tap is
 * turned into one of four commands by the session's state, while a chosen seat leads to its
 * command directly. Every command goes through the same run, which records the action, waits for
 * the answer and releases the button after a shortest time. The label and the tap check read that
 * record, but only while its room is still the one in the state.
 */
import { computed } from '@preact/signals'
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { Attempts } from '../../../lib_base/util/attempts'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import { type Clock, nextMicros } from '../../../platform/clock/clock'
import { askBeforeLeaving } from '../../../platform/host/app_host'
import type { LiveRoomMic } from '../live_room'
import type { LiveRoomContext } from '../live_room_context'

const busyLabels = {
  applying: '申请中...',
  canceling: '取消中...',
  upSeating: '上麦中...',
  downSeating: '下麦中...',
} as const
type Phase = keyof typeof busyLabels

/** An answer that comes faster would only make the button flicker. */
const shortestMs = 280

interface MicAction {
  readonly roomId: string
  readonly phase: Phase
  /** When the session last heard of the room before the action. */
  readonly syncedAt: number
  /** The action has only just begun. */
  readonly isFresh: boolean
}

/** The user's own way to a seat and off it. */
export class RoomMic extends Lifetime implements LiveRoomMic {
  /**
   * May still hold an action from a room that was left, so readers go through #action.
   */
  @reactive private accessor latest: MicAction | undefined
  readonly #actions = new Attempts(this)

  constructor(
    private readonly room: LiveRoomContext,
    clock?: Clock,
  ) {
    super(clock)
    // Narrowed to a boolean, so the effect reruns when the user sits down or gets up and not with
    // each change of the state.
    const isSeated = computed(() => room.session.state.snapshot?.selfSeatIndex !== undefined)
    this.effect(() => (isSeated.value ? askBeforeLeaving() : undefined))
  }

  get #isInCurrentRoom(): boolean {
    // The session's state and the room on the screen can name different rooms, as during a move;
    // no tap is taken then.
    return this.room.state.roomId === this.room.currentRoom.summary.roomId
  }

  /** What goes on in a room that the user has left keeps nobody from a seat in the next. */
  get #action(): MicAction | undefined {
    return this.latest?.roomId === this.room.state.roomId ? this.latest : undefined
  }

  get canHandleApplyMic(): boolean {
    const { state } = this.room
    if (this.#action || !this.#isInCurrentRoom) return false
    const isSeated = state.snapshot?.selfSeatIndex !== undefined
    // A pending application counts as well, because the same button withdraws it.
    return state.micApplyState === 'pendingApproval' || state.canApplyMic || state.canDirectUpMic || isSeated
  }

  get applyMicLabel(): string {
    const { state, currentAudioRoom } = this.room
    const action = this.#action
    const label = currentAudioRoom?.bottomActions.applyMicLabel.trim() || '申请上麦'
    if (!state.snapshot || !this.#isInCurrentRoom) return label
    // The busy label stays for the shortest time, and after that until the session syncs again.
    // With syncedAt 5 and a last sync of 5 it still reads busy; at 9 the state below speaks, even
    // if the command hasn't returned.
    if (action && (action.isFresh || action.syncedAt === state.lastSyncedAtMillis)) {
      return busyLabels[action.phase]
    }
    const isSeated = state.snapshot?.selfSeatIndex !== undefined
    switch (state.micApplyState) {
      case 'requestingPermission':
        return '授权中...'
      case 'pendingApproval':
        return '取消申请'
      case 'approved':
        return '下麦'
      case 'idle':
        // Somebody can be seated without having applied, so the seat counts before the rights to
        // one.
        if (isSeated) return '下麦'
        if (state.canDirectUpMic) return '上麦'
        return state.canApplyMic ? '申请上麦' : label
      // Left are the ends of an application other than approval, such as rejected or canceled,
      // after which the user may try again.
      default:
        return state.canDirectUpMic ? '上麦' : '重新申请'
    }
  }

  async handleApplyMicTap(): Promise<void> {
    const { state, session, currentAudioRoom } = this.room
    if (!currentAudioRoom || !this.canHandleApplyMic) return
    const { commands } = session
    const { snapshot } = state
    const seatIndex = snapshot?.selfSeatIndex
    // The order decides: an open application is withdrawn first, a seat is left next, and only
    // then is a new one sought, directly where the user may and by applying otherwise.
    if (state.micApplyState === 'pendingApproval') {
      await this.#run('canceling', (traceId) => commands.cancelMicApply(traceId))
    } else if (seatIndex !== undefined) {
      const seat = { seatIndex, userId: snapshot?.selfUserId ?? '' }
      await this.#run('downSeating', (traceId) => commands.downSeat(seat, traceId, '用户主动下麦'))
    } else if (state.canDirectUpMic) {
      const seat = this.#defaultSeat
      if (seat) await this.upSeatSelf(seat.seatIndex)
      else AppToast.show('当前麦位已满，请稍后再试')
    } else await this.#run('applying', (traceId) => commands.applyMic(traceId))
  }

  get #defaultSeat(): LiveRoomSeatData | undefined {
    const { currentAudioRoom, state } = this.room
    if (!currentAudioRoom) return undefined
    const { hostSeat, seats } = currentAudioRoom
    // Only a host may be given the host seat, and it is tried before the others.
    const own = state.snapshot?.selfRole === 'host' ? [hostSeat, ...seats] : seats
    return own.find(({ status }) => status === 'idle')
  }

  applyMicToSeat({ seatIndex, isHost }: LiveRoomSeatData): Promise<boolean> {
    const { commands } = this.room.session
    // The host seat is applied for without a number.
    return this.#run('applying', (traceId) => commands.applyMic(traceId, isHost ? undefined : seatIndex))
  }

  upSeatSelf(seatIndex: number): Promise<boolean> {
    return this.#run('upSeating', (traceId) => this.room.session.commands.upSeat(traceId, seatIndex))
  }

  /**
   * True means that the answer had no error text and that the session has synced since the start.
   * Errors thrown by the command reach the caller.
   */
  async #run(phase: Phase, command: (traceId: string) => Promise<LiveRoomSessionState>): Promise<boolean> {
    const { room } = this
    const attempt = this.#actions.begin()
    // Held from before the wait, so the answer is judged by the visit in which the action began.
    const { stay } = room.session
    const { roomId, lastSyncedAtMillis: syncedAt } = room.state
    const traceId = `live_room_mic_${phase}_${nextMicros(this.clock)}`
    const about = `traceId=${traceId} phase=${phase} roomId=${roomId}`
    logger.info(`语音厅本人麦位动作开始: ${about}`)
    this.latest = { roomId, phase, syncedAt, isFresh: true }
    // Started before the command, so both run side by side: an answer after 50 ms frees the button
    // at 280, one after 2000 ms at once.
    const shown = new Promise<void>((done) => this.after(shortestMs, done))
    void shown.then(() => {
      // A newer action may have replaced this one, and its record must not lose its fresh mark
      // early.
      if (attempt.isCurrent && this.latest) this.latest = { ...this.latest, isFresh: false }
    })
    try {
      const { lastErrorMessage, lastSyncedAtMillis } = await command(traceId)
      // The user has gone elsewhere: the answer isn't told and counts as no success, whatever it
      // says.
      if (!room.isActive || !stay.isCurrent) return false
      logger.info(`语音厅本人麦位动作结束: ${about} hasError=${lastErrorMessage !== ''}`)
      AppToast.show(lastErrorMessage)
      // An unchanged sync time means that the session has heard nothing new, so even an answer
      // without an error isn't taken as done.
      return lastErrorMessage.trim() === '' && lastSyncedAtMillis !== syncedAt
    } finally {
      // In finally, so the button is freed after an error or an early return too. It isn't
      // awaited: the caller may have the result before the button is free.
      void shown.then(() => {
        if (attempt.isCurrent) this.latest = undefined
      })
    }
  }
}
