import type { CallMiniOverlayData } from '../../../model/call/call_mini_overlay_data'
import css from './media_floating.module.css'
import { MediaFloatingAvatar } from './media_floating_avatar'

interface CallMiniOverlayCardProps {
  readonly data: CallMiniOverlayData
  readonly onTap: () => void
}

export const CallMiniOverlayCard = ({ data, onTap }: CallMiniOverlayCardProps) => (
  <button type="button" class={css.card} data-key="call_mini_overlay" onClick={() => onTap()}>
    <MediaFloatingAvatar imageUrl={data.avatarUrl} name={data.displayName} size={56} />
    <b class={css.name}>{data.displayName}</b>
    <span class={css.status} data-key="call_mini_overlay_timer">
      {data.statusText.trim() || '通话中...'}
    </span>
  </button>
)
