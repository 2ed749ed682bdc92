import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { px } from '../../../lib_base/ext/px'
import { EntryEffectPlayback } from '../../../logic/live_room/entry_effect_playback'
import { liveRoomEffectQueueConfig } from '../../../logic/live_room/room/room_effects'
import type { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import { followSight } from '../../../platform/motion/follow_sight'
import { LiveRoomManagedEffectPlaybackSurface } from '../../common/effects/live_room_managed_effect_playback_surface'
import { LiveRoomEntryBannerView } from '../../common/live_room/live_room_entry_banner_view'
import { OverMessages } from '../scene/audio_11_seat_room_scene'
import css from './room_effects.module.css'

interface LiveRoomEntryEffectOverlayProps {
  readonly item: LiveRoomEffectOverlayItem
  readonly isOnMic: boolean
  readonly onCompleted: (itemId: string) => void
}

const playerOptions = { prepareTimeoutMs: liveRoomEffectQueueConfig.prepareTimeoutMs }

/** Somebody enters: their mount in the middle of the screen, and their banner over the messages. */
export function LiveRoomEntryEffectOverlay(props: LiveRoomEntryEffectOverlayProps) {
  const { item, isOnMic, onCompleted } = props
  const [playback] = useState(() => new EntryEffectPlayback(item, { ...playerOptions, onCompleted }))
  const box = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    // Under another page, or in a window that nobody sees, the effect waits.
    const stop = box.current && followSight(box.current, (isSeen) => isSeen && playback.start())
    return () => {
      stop?.()
      playback.close()
    }
  }, [playback])
  const { entryBannerResource: banner, mountResource: mount } = item
  // A mount that is a still picture has a size of its own.
  const size = item.waitsForManagedPlaybackCompletion
    ? undefined
    : { width: px(mount.width || 360), height: px(mount.height || 360) }
  return (
    <div ref={box} class={css.entry} data-key="live_room_entry_effect_overlay">
      {playback.isShown && (
        <>
          <div class={css.mount} style={size} data-key="live_room_entry_effect_mount">
            <LiveRoomManagedEffectPlaybackSurface manager={playback.mount} />
          </div>
          {banner.isValid && (
            <OverMessages isOnMic={isOnMic}>
              <div class={css.bannerPlace} data-key="live_room_entry_effect_banner">
                <LiveRoomEntryBannerView
                  resource={banner}
                  title={item.welcomeText}
                  textColor={item.entryBannerTextColor}
                  enableMarquee
                  playerOptions={playerOptions}
                  maxWidth="100cqw, 100cqh * 10 / 3"
                />
              </div>
            </OverMessages>
          )}
        </>
      )}
    </div>
  )
}
