import { isHttp } from '../../../lib_base/image/image_utils'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import type { AvatarFrameSnapshot } from '../../../model/decoration/avatar_frame_snapshot'
import {
  type AdaptiveAvatarScene,
  AdaptiveDecoratedAvatar,
} from '../../common/avatar/adaptive_decorated_avatar'
import type { HomeImagePlaceholderStyle } from '../../common/images/home_image_placeholder_style'
import { HomeNetworkImage } from '../../common/images/home_network_image'

interface LiveRoomImageProps {
  readonly source: string
  readonly placeholderStyle: HomeImagePlaceholderStyle
  readonly placeholderLabel?: string
}

/** The app's own pictures that a room may name. Its data comes from other people, so no others are shown. */
const ownPicture = /^assets\/(home\/party|live_room)\/[\w/]+\.webp$/

/** The address of a picture that a room names, or ''. */
export function roomPictureUrl(source: string): string {
  const url = source.trim()
  return isHttp(url) || ownPicture.test(url) ? url : ''
}

/** Fills its box with a room's or a person's picture. */
export function LiveRoomImage({ source, ...placeholder }: LiveRoomImageProps) {
  const url = roomPictureUrl(source)
  const fallback = (address: string) => (
    <HomeNetworkImage {...placeholder} url={address} width="100%" height="100%" placeholderForBlank />
  )
  if (url === '' || isHttp(url)) return fallback(url)
  return <LoadAssetImage url={url} width="100%" height="100%" fit="cover" errorBuilder={() => fallback('')} />
}

interface LiveRoomAvatarProps {
  readonly size: number
  readonly avatar: string
  readonly avatarFrameUrl?: string
  readonly avatarFrame?: AvatarFrameSnapshot
  readonly name: string
  readonly scene: AdaptiveAvatarScene
}

export const LiveRoomAvatar = ({
  size,
  avatar,
  avatarFrameUrl,
  avatarFrame,
  name,
  scene,
}: LiveRoomAvatarProps) => (
  <AdaptiveDecoratedAvatar
    scene={scene}
    size={size}
    avatarUrl={avatar}
    avatarFrameUrl={avatarFrameUrl}
    frameSnapshot={avatarFrame}
    name={name}
    initialBackgroundColor="#e6ebf0"
    initialTextColor="#17181a"
    initialFontScale={0.38}
  />
)
