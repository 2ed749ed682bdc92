import { LoadAssetImage } from '../../lib_base/widgets/basic/load_image'
import { HomeNetworkImage } from '../common/images/home_network_image'
import css from './order_cover.module.css'

interface OrderCoverProps {
  readonly avatarUrl: string
  readonly skillIconUrl: string
  /** The parts are the box, the other one's picture, and the skill's icon in its ring. */
  readonly keyOf: (part: 'cover_group' | 'cover' | 'skill_badge' | 'skill_icon') => string
}

/** Whom an order is about, and what they play. */
export const OrderCover = ({ avatarUrl, skillIconUrl, keyOf }: OrderCoverProps) => (
  <div class={css.cover} data-key={keyOf('cover_group')}>
    {avatarUrl ? (
      <HomeNetworkImage
        url={avatarUrl}
        width={80}
        height={80}
        borderRadius={10}
        placeholderStyle="avatar"
        dataKey={keyOf('cover')}
      />
    ) : (
      <LoadAssetImage
        url="assets/order/center/default_companion_avatar.webp"
        width={80}
        height={80}
        borderRadius={10}
        dataKey={keyOf('cover')}
      />
    )}
    <div class={css.skill} data-key={keyOf('skill_badge')}>
      <HomeNetworkImage
        url={skillIconUrl}
        width={26}
        height={26}
        circular
        placeholderStyle="poster"
        placeholderForBlank
        dataKey={keyOf('skill_icon')}
      />
    </div>
  </div>
)
