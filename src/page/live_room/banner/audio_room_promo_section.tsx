import type { AppBannerItem } from '../../../model/system/app_banner'
import { LiveRoomImage } from '../pieces/live_room_image'
import type { AudioRoomProps } from '../scene/audio_11_seat_room_scene'
import css from './banner.module.css'
import { openLiveRoomFloatingBannerAction } from './open_live_room_floating_banner_action'

/** What is advertised in the room, beside its messages. */
export function AudioRoomPromoSection({ viewData, room, route }: AudioRoomProps) {
  const banner = room.floatingBanner
  if (!banner?.hasImage) return null
  const look = {
    class: css.promo,
    'data-key': `live_room_promo_card_${viewData.summary.roomId}`,
    'aria-label': banner.title.trim() || '语音房活动',
  }
  return banner.linkUrl.trim() === '' ? (
    <div role="img" {...look}>
      <Picture banner={banner} />
    </div>
  ) : (
    <button type="button" {...look} onClick={() => void openLiveRoomFloatingBannerAction(route, banner)}>
      <Picture banner={banner} />
    </button>
  )
}

const Picture = ({ banner }: { readonly banner: AppBannerItem }) => (
  <LiveRoomImage source={banner.imageUrl} placeholderStyle="promo" />
)
