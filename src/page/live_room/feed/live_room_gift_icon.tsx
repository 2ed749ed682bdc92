/*
 * Draws a gift's picture inside a span that the caller styles. A general gift icon takes its place
 * in two cases: at once when the icon gives no URL, and through `errorBuilder` when the picture
 * fails to load.
 */
import { LoadAssetImage, LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { roomPictureUrl } from '../pieces/live_room_image'

interface LiveRoomGiftIconProps {
  readonly icon: string
  readonly class?: string
  readonly keyOf: (part: 'gift_icon' | 'gift_icon_source') => string
}

const anyGift = 'assets/live_room/icons/audio_room_heat_gift_icon.webp'

/** A gift's picture, in the frame and size of its class. */
export function LiveRoomGiftIcon({ icon, class: look, keyOf }: LiveRoomGiftIconProps) {
  // Both pictures fill the span, so the fallback keeps the same size.
  const size = { width: '100%', height: '100%' }
  return (
    <span class={look} data-key={keyOf('gift_icon')}>
      <LoadImage
        {...size}
        url={roomPictureUrl(icon) || anyGift}
        fit="contain"
        errorBuilder={() => <LoadAssetImage {...size} url={anyGift} />}
        dataKey={keyOf('gift_icon_source')}
      />
    </span>
  )
}
