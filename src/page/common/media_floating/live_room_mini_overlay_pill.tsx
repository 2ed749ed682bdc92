import type { LiveRoomMiniEntryData } from '../../../model/live_room/live_room_route_args'
import css from './media_floating.module.css'
import { MediaFloatingAvatar } from './media_floating_avatar'

interface LiveRoomMiniOverlayPillProps {
  readonly data: LiveRoomMiniEntryData
  readonly onRestore: () => void
  readonly onClose: () => void
}

/** Shows who speaks, else the room itself. */
export function LiveRoomMiniOverlayPill({ data, onRestore, onClose }: LiveRoomMiniOverlayPillProps) {
  const isSpeaking = data.hasActiveSpeaker && data.speakerRtcUserId.trim() !== ''
  return (
    <div class={css.pill} data-key="live_room_mini_overlay">
      <button
        type="button"
        class={css.room}
        data-key="live_room_mini_overlay_button"
        aria-label={`回到语音房 ${data.roomName}`}
        onClick={() => onRestore()}
      >
        <span
          class={css.speaker}
          data-speaking={isSpeaking || undefined}
          data-key="live_room_mini_overlay_speaker_avatar"
        >
          <MediaFloatingAvatar
            imageUrl={isSpeaking ? data.speakerAvatar : data.coverUrl}
            name={isSpeaking ? data.speakerName : data.roomName}
            size={24}
          />
        </span>
        <Waveform isActive={isSpeaking} />
      </button>
      <button
        type="button"
        class={css.close}
        data-key="live_room_mini_overlay_close"
        aria-label="退出语音房"
        onClick={() => onClose()}
      >
        <svg width="18" height="18" viewBox="0 0 18 18" aria-hidden="true">
          <path
            d="m5 5 8 8m0-8-8 8"
            fill="none"
            stroke="currentColor"
            stroke-width="1.8"
            stroke-linecap="round"
          />
        </svg>
      </button>
    </div>
  )
}

const idleHeights = [8, 13, 18, 13, 8]
/** Each bar's place in the wave, as a share of a whole one: 0.82 of 2π. */
const phase = 0.82 / (2 * Math.PI)

const Waveform = ({ isActive }: { isActive: boolean }) => (
  <span
    class={css.wave}
    data-active={isActive || undefined}
    data-key={`live_room_mini_overlay_wave_${isActive ? 'active' : 'idle'}`}
  >
    {idleHeights.map((height, at) => (
      <i key={at} style={{ '--idle': height / 20, '--delay': `${-820 * phase * at}ms` }} />
    ))}
  </span>
)
