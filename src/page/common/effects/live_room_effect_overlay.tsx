import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { LiveRoomEffectPlaybackManager } from '../../../logic/common/effects/live_room_effect_playback_manager'
import type { LiveRoomEffectQueueConfig } from '../../../logic/common/effects/live_room_effect_queue'
import type { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import { followSight } from '../../../platform/motion/follow_sight'
import css from './live_room_effect_overlay.module.css'
import { LiveRoomManagedEffectPlaybackSurface } from './live_room_managed_effect_playback_surface'

interface LiveRoomEffectOverlayProps {
  /** What a queue has made current. An item with the same id isn't played anew. */
  readonly item: LiveRoomEffectOverlayItem | undefined
  readonly config: Pick<LiveRoomEffectQueueConfig, 'prepareTimeoutMs'>
  readonly onCompleted: (itemId: string) => void
  /** Draws who enters a voice room, and reports the end by itself. */
  readonly renderEntry?: (item: LiveRoomEffectOverlayItem) => ComponentChild
  readonly dataKey: string
}

/** Plays a queue's current effect over a page, which stays usable below it. */
export function LiveRoomEffectOverlay(props: LiveRoomEffectOverlayProps) {
  const { item, config, onCompleted, renderEntry, dataKey } = props
  const [manager] = useState(
    () => new LiveRoomEffectPlaybackManager({ prepareTimeoutMs: config.prepareTimeoutMs, onCompleted }),
  )
  useLayoutEffect(() => () => manager.close(), [manager])
  const gift = item?.isValid && item.kind === 'giftFullScreen' ? item : undefined
  const box = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (!gift || !box.current) return manager.stop()
    // Under another page, or in a window that nobody sees, the gift's effect waits to begin.
    return followSight(box.current, (isSeen) => {
      if (isSeen && manager.state?.itemId !== gift.id) manager.playItem(gift)
    })
  }, [manager, gift?.id])
  if (!item?.isValid) return null
  return (
    <div ref={box} class={css.overlay} data-key={dataKey}>
      {gift ? <LiveRoomManagedEffectPlaybackSurface manager={manager} /> : renderEntry?.(item)}
    </div>
  )
}
