import { LoadAssetImage, LoadImage } from '../../../lib_base/widgets/basic/load_image'

interface LiveRoomGiftIconProps {
  readonly icon: string
  readonly class?: string
  readonly dataKey: string
}

/** A gift's picture, in the frame and size of its class. */
export function LiveRoomGiftIcon({ icon, class: look, dataKey }: LiveRoomGiftIconProps) {
  const url = icon.trim()
  const any = () => (
    <LoadAssetImage url="assets/live_room/icons/audio_room_heat_gift_icon.webp" width="100%" height="100%" />
  )
  return (
    <span class={look} data-key={dataKey}>
      {/^https?:\/\//i.test(url) ? (
        <LoadImage url={url} width="100%" height="100%" fit="contain" errorBuilder={any} />
      ) : (
        any()
      )}
    </span>
  )
}
