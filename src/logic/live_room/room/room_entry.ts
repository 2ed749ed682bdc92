import { reactive } from '../../../lib_base/controller/reactive'
import type { ViewState, ViewStateError } from '../../../lib_base/controller/view_state'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomEntry } from '../live_room'
import type { LiveRoomContext, LiveRoomStateChange, LiveRoomStateFollower } from '../live_room_context'
import type { RoomPager } from './room_pager'

const terminalWords = ['房间不存在', '已关播', '无权', '限制进入']

/** Trying to enter again wouldn't help. */
export const isTerminalEntryError = (text: string): boolean =>
  terminalWords.some((words) => text.includes(words))

/** How far one has got into the room, and what went wrong on the way. */
export class RoomEntry implements LiveRoomEntry, LiveRoomStateFollower {
  @reactive accessor state: ViewState = 'idle'
  @reactive accessor viewStateError: ViewStateError | undefined
  #toldFailure = ''

  constructor(
    private readonly room: LiveRoomContext,
    private readonly pager: RoomPager,
    readonly retryCurrentRoom: () => Promise<void>,
  ) {}

  fail(message: string): void {
    this.viewStateError = { code: -1, message }
    this.state = 'error'
  }

  afterRoom({ previous, next }: LiveRoomStateChange): void {
    const error = next.lastErrorMessage.trim()
    if (next.snapshot) this.#toldFailure = ''
    else if (error !== '') {
      const failure = `${next.roomId}|${error}`
      const isTold = failure === this.#toldFailure && previous.lastErrorMessage.trim() === error
      this.#toldFailure = failure
      if (!isTold) AppToast.show(error)
      if (isTerminalEntryError(error) || !this.#isPreviewShown(next)) {
        this.fail(error)
        return
      }
    }
    this.viewStateError = undefined
    this.state = 'idle'
  }

  #isPreviewShown({ snapshot }: LiveRoomSessionState): boolean {
    return !snapshot && this.pager.isPreview(this.room.currentRoom.summary.roomId)
  }

  get errorText(): string {
    return this.room.state.lastErrorMessage.trim() || (this.viewStateError?.message ?? '').trim()
  }

  get shouldShowInlineErrorState(): boolean {
    const { state } = this.room
    if (state.snapshot && state.rtcRecoveryState === 'failed') return false
    if (state.lastErrorMessage.trim() === '') return false
    if (this.#isPreviewShown(state)) return true
    return (
      !!state.snapshot &&
      [state.chatroomPhase, state.rtcPhase, state.phase].some((phase) => phase === 'failed')
    )
  }

  /** True also while one still leaves the room before. */
  shouldShowEntryBackgroundOnly(roomId: string): boolean {
    const { state, currentRoom } = this.room
    const id = currentRoom.summary.roomId
    const isEntering = this.pager.isPreview(id) && state.snapshot?.roomId !== id
    return roomId.trim() !== '' && roomId.trim() === id && isEntering && state.lastErrorMessage.trim() === ''
  }
}
