/*
 * Turns gift rows into full-screen effects and passes them to a queue, whose active item the page
 * shows until it reports it through `complete`. New gifts are checked against the rows already
 * played, while a replay skips that check.
 */
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import { LiveRoomEffectOverlayItem } from '../../model/media/live_room_effect_overlay_item'
import { type Clock, nextMicros, systemClock } from '../../platform/clock/clock'
import { LiveRoomEffectQueueController } from '../common/effects/live_room_effect_queue'
import type { ChatGiftEffects } from './chat_detail'
import { findSameMessage } from './chat_message_row'

export const chatGiftEffectConfig = { prepareTimeoutMs: 2000, itemLifetimeMs: 30_000, mostWaiting: 5 }

/** How many gifts are remembered as played. */
const mostRemembered = 120

/** Plays a chat's gifts over it, one at a time: the new ones by themselves, any other when the user asks for it. */
export class ChatGiftEffectPlayer implements ChatGiftEffects {
  readonly #queue: LiveRoomEffectQueueController
  /**
   * Whole rows rather than keys, because `findSameMessage` has to recognise a gift whose local
   * message and back end message differ.
   */
  #played: readonly ImChatMessageVm[] = []

  constructor(private readonly clock: Pick<Clock, 'now'> = systemClock) {
    this.#queue = new LiveRoomEffectQueueController(chatGiftEffectConfig, clock)
  }

  get active(): LiveRoomEffectOverlayItem | undefined {
    return this.#queue.active
  }

  complete(itemId: string): void {
    this.#queue.completeActive(itemId)
  }

  playNew(row: ImChatMessageVm): void {
    if (!row.giftContent?.animationResource.isValid || findSameMessage(this.#played, row)) return
    // Remembered before it is queued, so a gift counts as played whatever the queue makes of it.
    // The 121st pushes out the oldest.
    this.#played = [...this.#played, row].slice(-mostRemembered)
    this.#enqueue(row, `chat_gift:auto:${row.stableKey}`, false)
  }

  replay(row: ImChatMessageVm): void {
    if (!row.giftContent) return
    // A gift without an effect is passed over silently when it is new, but a tap deserves an
    // answer. The microseconds in the id keep two taps on one gift apart.
    if (!row.giftContent.animationResource.isValid) AppToast.show('该礼物暂无特效')
    else this.#enqueue(row, `chat_gift:replay:${row.stableKey}:${nextMicros(this.clock)}`, true)
  }

  close(): void {
    this.#queue.stop()
  }

  #enqueue({ giftContent }: ImChatMessageVm, id: string, isAskedFor: boolean): void {
    if (!giftContent) return
    const item = LiveRoomEffectOverlayItem.giftFullScreen(id, giftContent.animationResource, this.clock.now())
    // The result is only logged; a gift that the queue doesn't take isn't reported to the user.
    const result = this.#queue.enqueue(item, { isAskedFor })
    const about = `itemId=${id} mode=${isAskedFor ? 'replay' : 'auto'} pending=${this.#queue.pendingCount}`
    logger.info(`聊天礼物特效入队: ${about} result=${result}`)
  }
}
