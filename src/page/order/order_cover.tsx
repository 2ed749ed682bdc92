import { LoadAssetImage } from '../../lib_base/widgets/basic/load_image'
import { HomeNetworkImage } from '../common/images/home_network_image'
import css from './order_cover.module.css'

interface OrderCoverProps {
  readonly avatarUrl: string
  readonly skillIconUrl: string
  readonly dataKey?: string
}

/** Whom an order is about, and what they play. */
export const OrderCover = ({ avatarUrl, skillIconUrl, dataKey }: OrderCoverProps) => (
  <div class={css.cover} data-key={dataKey}>
    {avatarUrl ? (
      <HomeNetworkImage url={avatarUrl} width={80} height={80} borderRadius={10} placeholderStyle="avatar" />
    ) : (
      <LoadAssetImage
        url="assets/order/center/default_companion_avatar.webp"
        width={80}
        height={80}
        borderRadius={10}
      />
    )}
    <div class={css.skill}>
      <HomeNetworkImage
        url={skillIconUrl}
        width={26}
        height={26}
        circular
        placeholderStyle="poster"
        placeholderForBlank
      />
    </div>
  </div>
)
