import { isHttp } from '../../../lib_base/image/image_utils'
import { LoadAssetImage, LoadImage } from '../../../lib_base/widgets/basic/load_image'

interface LiveRoomGiftIconProps {
  readonly icon: string
  readonly class?: string
  readonly keyOf: (part: 'gift_icon' | 'gift_icon_source') => string
}

/** A gift's picture, in the frame and size of its class. */
export function LiveRoomGiftIcon({ icon, class: look, keyOf }: LiveRoomGiftIconProps) {
  const url = icon.trim()
  const size = { width: '100%', height: '100%' }
  const any = (dataKey?: string) => (
    <LoadAssetImage {...size} url="assets/live_room/icons/audio_room_heat_gift_icon.webp" dataKey={dataKey} />
  )
  const sourceKey = keyOf('gift_icon_source')
  return (
    <span class={look} data-key={keyOf('gift_icon')}>
      {isHttp(url) ? (
        <LoadImage {...size} url={url} fit="contain" errorBuilder={() => any()} dataKey={sourceKey} />
      ) : (
        any(sourceKey)
      )}
    </span>
  )
}
