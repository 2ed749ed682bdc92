import type { AppBannerItem } from '../../model/system/app_banner'
import { isSupportedAppActionLink } from '../../routers/app_action_link'
import { openAppActionLink } from '../../routers/app_link_navigation'
import { DottedCarousel } from '../common/carousel/dotted_carousel'
import { HomeNetworkImage } from '../common/images/home_network_image'
import css from './conversation_banners.module.css'

interface ConversationBannersProps {
  readonly banners: readonly AppBannerItem[]
  readonly mayTurn: () => boolean
}

/** What the back end advertises, above the conversations. */
export const ConversationBannersView = ({ banners, mayTurn }: ConversationBannersProps) =>
  banners.length === 0 ? null : (
    <div class={css.section} data-key="conversation_list_banner">
      {banners.length === 1 ? (
        <ConversationListBannerCard banner={banners[0]!} index={0} />
      ) : (
        <DottedCarousel
          key={banners.map(({ id }) => id).join('|')}
          dataKey={`conversation_list_banner_swiper_${banners.map(({ id }) => id).join('|')}`}
          dotKey="conversation_list_banner_indicator"
          mayTurn={mayTurn}
          slides={banners.map((banner, index) => (
            <ConversationListBannerCard key={banner.id} banner={banner} index={index} />
          ))}
        />
      )}
    </div>
  )

interface ConversationListBannerCardProps {
  readonly banner: AppBannerItem
  readonly index: number
}

/** A banner that leads nowhere in this version of the app is only a picture. */
function ConversationListBannerCard({ banner, index }: ConversationListBannerCardProps) {
  const { imageUrl, injectAppTokenCookie, linkUrl } = banner
  const title = banner.title.trim()
  const open = () => void openAppActionLink(linkUrl, { title: title || undefined, injectAppTokenCookie })
  const picture = (
    <>
      <HomeNetworkImage
        url={imageUrl}
        height="100%"
        semanticLabel={title || '聊天 banner'}
        placeholderStyle="promo"
        placeholderLabel="聊天活动"
        errorKeySuffix="conversation_list_banner"
      />
      {title && <b class={css.title}>{title}</b>}
    </>
  )
  const look = {
    class: css.card,
    'data-key': `conversation_list_banner_image${index > 0 ? `_${index}` : ''}`,
  }
  return isSupportedAppActionLink(linkUrl) ? (
    <button type="button" {...look} data-ink="" onClick={() => open()}>
      {picture}
    </button>
  ) : (
    <div {...look}>{picture}</div>
  )
}
