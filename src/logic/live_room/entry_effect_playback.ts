import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import type { LiveRoomEffectOverlayItem } from '../../model/media/live_room_effect_overlay_item'
import {
  LiveRoomEffectPlaybackManager,
  type LiveRoomEffectPlaybackOptions,
} from '../common/effects/live_room_effect_playback_manager'

/** Shows who enters: a banner for its time, and a mount to its end. It is over once both are. */
export class EntryEffectPlayback extends Lifetime {
  @reactive accessor isShown = false
  readonly mount: LiveRoomEffectPlaybackManager
  #isMountDone: boolean
  #isTimeOver = false

  constructor(
    private readonly item: LiveRoomEffectOverlayItem,
    private readonly options: LiveRoomEffectPlaybackOptions,
  ) {
    super(options.clock)
    this.#isMountDone = !item.mountResource.isValid
    const onCompleted = () => {
      this.#isMountDone = true
      this.#endIfOver()
    }
    this.mount = this.own(new LiveRoomEffectPlaybackManager({ ...options, onCompleted }))
  }

  /** The effect can be seen from now on. When that comes too late, it ends at once. */
  start(): void {
    const { item } = this
    if (this.isShown) return
    if (item.isExpiredAt(this.clock.now())) {
      this.options.onCompleted(item.id)
      return
    }
    this.isShown = true
    this.after(item.displayDurationMs, () => {
      this.#isTimeOver = true
      this.#endIfOver()
    })
    this.mount.playItem(item)
  }

  #endIfOver(): void {
    if (this.#isTimeOver && this.#isMountDone) this.options.onCompleted(this.item.id)
  }
}
