import { logger } from '../../../lib_base/log/x_log'
import { oneLine } from '../../../lib_base/util/characters'
import type { LiveRoomChatroomEvent } from '../../../model/live_room/events/live_room_chatroom_event'
import { LiveRoomEffectResource } from '../../../model/media/live_room_effect'
import { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import { type Clock, systemClock } from '../../../platform/clock/clock'
import {
  type LiveRoomEffectQueueConfig,
  LiveRoomEffectQueueController,
} from '../../common/effects/live_room_effect_queue'
import type { LiveRoomEffects, LiveRoomExit } from '../live_room'
import type { LiveRoomContext, LiveRoomEventFollower, LiveRoomStateFollower } from '../live_room_context'
import { RecentKeys } from './recent_keys'

export const liveRoomEffectQueueConfig: LiveRoomEffectQueueConfig = {
  prepareTimeoutMs: 2_000,
  itemLifetimeMs: 10_000,
  mostWaiting: 12,
}

/** What plays over the room, one at a time: gifts that fill the screen, and who enters in style. */
export class RoomEffects implements LiveRoomEffects, LiveRoomEventFollower, LiveRoomStateFollower {
  readonly #queue: LiveRoomEffectQueueController
  readonly #played = new RecentKeys(128)
  /** Who has entered while the sound was being prepared: both at once would stutter. */
  #entries: readonly LiveRoomEffectOverlayItem[] = []

  constructor(
    private readonly room: LiveRoomContext,
    private readonly exit: Pick<LiveRoomExit, 'keepAliveForMinimize'>,
    private readonly clock: Pick<Clock, 'now'> = systemClock,
  ) {
    this.#queue = new LiveRoomEffectQueueController(liveRoomEffectQueueConfig, clock)
  }

  get active(): LiveRoomEffectOverlayItem | undefined {
    return this.#queue.active
  }

  complete(itemId: string): void {
    this.#queue.completeActive(itemId)
  }

  stop(): void {
    this.#entries = []
    this.#queue.stop()
  }

  /** Nothing of one room plays over another, or an hour later. */
  onRoomLeft(): void {
    this.stop()
  }

  /** Once, however often the room hears of it, and never late. The item's time is the server's. */
  play(item: LiveRoomEffectOverlayItem, source: 'local_gift' | 'chatroom_gift' | 'join_room'): void {
    if (!item.isValid || this.exit.keepAliveForMinimize) return
    const roomNow = this.room.roomNow()
    const age = Math.max(0, roomNow - (item.createdAtMillis || roomNow))
    if (age >= liveRoomEffectQueueConfig.itemLifetimeMs || !this.#played.add(item.id)) return
    // Whoever plays it goes by the phone's clock.
    const createdAtMillis = this.clock.now() - age
    const expiresAtMillis = createdAtMillis + liveRoomEffectQueueConfig.itemLifetimeMs
    const result = this.#queue.enqueue(item.copyWith({ createdAtMillis, expiresAtMillis }))
    const { pendingCount, overflowDroppedCount } = this.#queue
    const counts = `pending=${pendingCount} overflowDropped=${overflowDroppedCount}`
    logger.info(
      `语音房动效入队: source=${source} result=${result} itemId=${item.id} kind=${item.kind} ${counts}`,
    )
  }

  onEvent(event: LiveRoomChatroomEvent): void {
    if (event.type !== 'joinRoom' || !event.effectBundle.hasEntryBundle) return
    this.#entries = [...this.#entries, entryOf(event, this.room.roomNow())]
    if (this.#entries.length > liveRoomEffectQueueConfig.mostWaiting) {
      logger.warning(`语音房RTC预热暂存动效过载淘汰: itemId=${this.#entries[0]?.id}`)
      this.#entries = this.#entries.slice(1)
    }
    this.afterRoom()
  }

  afterRoom(): void {
    if (this.#entries.length === 0 || this.room.state.rtcPhase === 'preparing') return
    const entries = this.#entries
    this.#entries = []
    for (const item of entries) this.play(item, 'join_room')
  }
}

function entryOf(event: LiveRoomChatroomEvent, now: number): LiveRoomEffectOverlayItem {
  const { eventId, actorUserId, targetUserId } = event
  const { entryBannerResource, entryBannerTextColor, mountResource } = event.effectBundle
  const createdAtMillis = event.createdAtMillis || now
  return new LiveRoomEffectOverlayItem({
    id: `entry:${eventId || `${actorUserId || targetUserId}:${createdAtMillis}`}`,
    kind: 'entryBundle',
    entryBannerResource,
    welcomeText: welcomeText(event),
    entryBannerTextColor,
    mountResource,
    animationResource: LiveRoomEffectResource.empty,
    createdAtMillis,
    expiresAtMillis: 0,
  })
}

const waysIn = ['进入房间', '进入语音房', '来到房间', '加入房间', '进房间']

function welcomeText({ highlightText, message }: LiveRoomChatroomEvent): string {
  const name = oneLine(highlightText) || welcomedIn(oneLine(message))
  return name === '' ? '欢迎贵宾闪亮登场' : `欢迎 ${name} 闪亮登场`
}

function welcomedIn(message: string): string {
  if (!message.startsWith('欢迎')) return ''
  const way = waysIn.find((words) => message.includes(words)) ?? ''
  return message.slice(2, way === '' ? undefined : message.indexOf(way)).trim()
}
