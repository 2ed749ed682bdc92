import { reactive } from '../../../lib_base/controller/reactive'
import type { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import { type Clock, systemClock } from '../../../platform/clock/clock'

export interface LiveRoomEffectQueueConfig {
  /** How long an effect may take to start. */
  readonly prepareTimeoutMs: number
  /** How long an effect may wait that has no time limit of its own. */
  readonly itemLifetimeMs: number
  /** The oldest makes room for one more. */
  readonly mostWaiting: number
}

export type LiveRoomEffectQueueEnqueueResult =
  | 'started'
  | 'queued'
  | 'queuedAfterDroppingOverflow'
  | 'droppedDuplicate'
  | 'droppedExpired'
  | 'droppedInvalid'

/** Says which effect plays now and which come next. Whoever plays it says when it has ended. */
export class LiveRoomEffectQueueController {
  @reactive accessor active: LiveRoomEffectOverlayItem | undefined
  /** How many had to make room so far. */
  overflowDroppedCount = 0
  #waiting: readonly LiveRoomEffectOverlayItem[] = []
  /** What the user asked for comes first, and never expires. */
  #askedFor: readonly LiveRoomEffectOverlayItem[] = []

  constructor(
    private readonly config: LiveRoomEffectQueueConfig,
    private readonly clock: Pick<Clock, 'now'> = systemClock,
  ) {}

  get pendingCount(): number {
    return this.#next.length
  }

  get #next(): readonly LiveRoomEffectOverlayItem[] {
    return [...this.#askedFor, ...this.#waiting]
  }

  enqueue(item: LiveRoomEffectOverlayItem, { isAskedFor = false } = {}): LiveRoomEffectQueueEnqueueResult {
    if (!item.isValid) return 'droppedInvalid'
    const dated = isAskedFor || item.expiresAtMillis > 0 ? item : this.#withLifetime(item)
    if (this.#isExpired(dated)) return 'droppedExpired'
    const id = item.id.trim()
    if (id !== '' && [this.active, ...this.#next].some((known) => known?.id.trim() === id))
      return 'droppedDuplicate'
    if (!this.active) {
      this.active = dated
      return 'started'
    }
    if (isAskedFor) this.#askedFor = [...this.#askedFor, dated]
    else this.#waiting = [...this.#waiting, dated]
    if (this.#waiting.length <= this.config.mostWaiting) return 'queued'
    this.#waiting = this.#waiting.slice(1)
    this.overflowDroppedCount++
    return 'queuedAfterDroppingOverflow'
  }

  /** The effect has ended, and the next one starts. False when another one plays by now; '' ends any. */
  completeActive(id: string): boolean {
    const { active } = this
    if (!active || (id.trim() !== '' && id.trim() !== active.id.trim())) return false
    const next = this.#next.find((item) => !this.#isExpired(item))
    const isLeft = (item: LiveRoomEffectOverlayItem) => item !== next && !this.#isExpired(item)
    this.#askedFor = this.#askedFor.filter(isLeft)
    this.#waiting = this.#waiting.filter(isLeft)
    this.active = next
    return true
  }

  stop(): void {
    this.#askedFor = []
    this.#waiting = []
    this.active = undefined
  }

  #withLifetime(item: LiveRoomEffectOverlayItem): LiveRoomEffectOverlayItem {
    const now = this.clock.now()
    const createdAtMillis = item.createdAtMillis > 0 ? item.createdAtMillis : now
    return item.copyWith({ createdAtMillis, expiresAtMillis: now + this.config.itemLifetimeMs })
  }

  #isExpired(item: LiveRoomEffectOverlayItem): boolean {
    return item.isExpiredAt(this.clock.now())
  }
}
