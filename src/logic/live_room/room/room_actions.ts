import { reactive } from '../../../lib_base/controller/reactive'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomContext } from '../live_room_context'
import type { Undo } from './room_edit'

export interface RoomAction {
  /** While an action runs, nobody starts another one with its key. */
  readonly key: string
  /** Shows what the action will change, such as with `editRoom`. */
  readonly edit: () => Undo | undefined
  readonly command: () => Promise<LiveRoomSessionState>
  /** What the user reads without a back end, when there was nothing to change here either. */
  readonly fallback: string
  /** The back end's refusal in the user's words. */
  readonly wordsFor?: (refusal: string) => string
}

/**
 * What moderators do to others: it shows at once, and comes back when the back end refuses. The refusal stays in the
 * session's `lastErrorMessage`.
 */
export class RoomActions {
  @reactive private accessor running: ReadonlySet<string> = new Set()

  constructor(private readonly room: LiveRoomContext) {}

  isRunning(key: string): boolean {
    return this.running.has(this.#here(key))
  }

  /** True when it has been done. */
  async run({ key, edit, command, fallback, wordsFor }: RoomAction): Promise<boolean> {
    const { room } = this
    const keyHere = this.#here(key)
    if (this.running.has(keyHere)) return false
    this.running = new Set([...this.running, keyHere])
    try {
      const { stay } = room.session
      const undo = edit()
      const shown = room.session.state
      const answer = await command()
      if (!room.isActive || !stay.isCurrent) return false
      if (answer === shown) {
        // Without a back end the room is as this phone shows it.
        if (!undo) AppToast.show(fallback)
        return undo !== undefined
      }
      const refusal = answer.lastErrorMessage.trim()
      if (refusal === '') return true
      undo?.()
      AppToast.show(wordsFor?.(refusal) ?? refusal)
      return false
    } finally {
      this.running = new Set([...this.running].filter((other) => other !== keyHere))
    }
  }

  #here = (key: string) => `${this.room.state.roomId}:${key}`
}
