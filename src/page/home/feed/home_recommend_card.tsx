/*
 * Draws a recommendation according to its `kind` and estimates its height for the grid.
 * HomeRecommendCard hands the card to the component for that kind, and each of these puts its
 * content into a CardSurface, which handles the taps. estimateCardHeight goes through the same
 * kinds, so a new kind needs a case in both, and a change to a card's layout may call for a new
 * estimate.
 */
import type {
  CompanionListingCardData,
  HomeRecommendCardData,
  ImagePostCardData,
  PromoCardData,
  TextPostCardData,
  VoiceRoomCardData,
} from '../../../logic/home/home_recommend_cards'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { LiveRoomTag } from '../../common/live_room/live_room_tag'
import { CardSurface, HomeAuthorRow, NetworkAvatar, PhotoArea, TopicMetaLine } from './card_pieces'
import css from './cards.module.css'
import type { FeedMotion } from './feed_motion'
import { GamePosterCard } from './game_poster_card'

interface HomeRecommendCardProps {
  readonly card: HomeRecommendCardData
  readonly motion: FeedMotion
}

export function HomeRecommendCard({ card, motion }: HomeRecommendCardProps) {
  switch (card.kind) {
    case 'companionListing':
      return <CompanionListingCard card={card} />
    case 'imagePost':
      return <ImagePostCard card={card} />
    case 'textPost':
      return <TextPostCard card={card} />
    case 'voiceRoom':
      return <VoiceRoomCard card={card} />
    case 'promo':
      return <PromoCard card={card} />
    // The only kind that moves by itself. `mayTurn` is passed on uncalled: calling it here would
    // read its signals during this render, and the card would be drawn again whenever a scroll
    // starts or ends.
    case 'gamePoster':
      return <GamePosterCard card={card} mayTurn={motion.mayTurn} />
  }
}

const CompanionListingCard = ({ card }: { card: CompanionListingCardData }) => {
  const { id, item } = card
  // HomeAuthorRow wants a name and an avatar in one object, while the item has them as separate
  // fields. An empty name is replaced by a general title.
  const author = { name: item.authorName || '陪玩师', avatarUrl: item.authorAvatarUrl }
  return (
    <CardSurface card={card} class={css.raised}>
      <PhotoArea
        url={item.imageUrl}
        accentColor={item.accentColor}
        placeholderStyle="companion"
        placeholderLabel="陪玩招募"
      >
        <CompanionPriceBanner card={card} />
      </PhotoArea>
      <div class={css.text}>
        <p class={css.content} data-key={`companion_content_${id}`}>
          {item.content}
        </p>
        <TopicMetaLine topic={item.topicLabel} detail={item.detailLabel} />
        <HomeAuthorRow author={author} trailing={item.trailingLabel} />
      </div>
    </CardSurface>
  )
}

/**
 * An empty price text stays empty in firstNumberOf, and then the large price is left out. The
 * small line shows the rate, or the price text if the rate is empty, so an amount can still appear
 * there.
 */
function CompanionPriceBanner({ card: { id, item } }: { card: CompanionListingCardData }) {
  const price = firstNumberOf(item.firstOrderPriceText)
  return (
    <div
      class={css.priceBanner}
      data-key={`companion_price_banner_${id}`}
      style={{ background: item.accentColor }}
    >
      {price && (
        <b class={css.price} data-key={`companion_price_${id}`}>
          {price}
        </b>
      )}
      <span class={css.priceTexts}>
        <span data-key={`companion_game_${id}`}>{item.gameLabel}</span>
        <small data-key={`companion_rate_${id}`}>{item.rateText || item.priceText}</small>
      </span>
    </div>
  )
}

/** "首单9.9元" is 9.9; a text without digits stays whole. */
const firstNumberOf = (text: string): string => /\d+(\.\d+)?/.exec(text)?.[0] ?? text

/**
 * `hasVideo` decides both the badge and the placeholder's label. The badge's view box runs from -5
 * to 19 in both directions, which puts the camera, drawn around 7, in its middle with a margin on
 * all sides.
 */
const ImagePostCard = ({ card }: { card: ImagePostCardData }) => {
  const { id, item } = card
  return (
    <CardSurface card={card} class={`${css.raised} ${css.post}`}>
      <PhotoArea
        url={item.imageUrl}
        placeholderStyle="post"
        placeholderLabel={item.hasVideo ? '视频动态' : '动态图片'}
      >
        {item.hasVideo && (
          <svg class={css.videoBadge} viewBox="-5 -5 24 24" data-key={`image_post_video_badge_${id}`}>
            <path d="M2.5 3h5.6a1.6 1.6 0 0 1 1.6 1.6v4.8A1.6 1.6 0 0 1 8.1 11H2.5A1.6 1.6 0 0 1 .9 9.4V4.6A1.6 1.6 0 0 1 2.5 3zM10.7 6.1l2.4-1.6v5l-2.4-1.6z" />
          </svg>
        )}
      </PhotoArea>
      <div class={css.text}>
        <p class={css.content} data-key={`image_post_content_${id}`}>
          {item.content}
        </p>
        <TopicMetaLine topic={item.topicLabel} detail={item.detailLabel} />
        <HomeAuthorRow
          author={{ name: item.authorName, avatarUrl: item.authorAvatarUrl }}
          trailing={item.trailingLabel}
        />
      </div>
    </CardSurface>
  )
}

/**
 * Has no picture area, so its height depends on the text, and its estimate starts from a fixed
 * number and not from the width.
 */
const TextPostCard = ({ card }: { card: TextPostCardData }) => {
  const { id, item } = card
  return (
    <CardSurface card={card} class={css.textPost}>
      <p class={css.textPostAuthor}>
        <NetworkAvatar url={item.authorAvatarUrl} radius={11} />
        <span class={css.author}>{item.displayName}</span>
      </p>
      <p class={css.content} data-key={`text_post_content_${id}`}>
        {item.content}
      </p>
      <p class={css.textPostSource}>
        <span class={css.author}>{item.sourceName}</span>
        <svg class={css.heart} viewBox="0 0 16 16" aria-hidden="true">
          <path d="M8 13.6 2.9 8.7a3.3 3.3 0 0 1 0-4.8 3.5 3.5 0 0 1 4.8 0l.3.3.3-.3a3.5 3.5 0 0 1 4.8 0 3.3 3.3 0 0 1 0 4.8z" />
        </svg>
        <span class={css.trailing}>{item.likeCountText}</span>
      </p>
      <p class={css.trailing}>{item.timeLabel}</p>
    </CardSurface>
  )
}

/**
 * The avatars are keyed by index because two people may have the same URL or an empty one, and
 * equal keys would clash. With no avatars their container is left out too.
 */
const VoiceRoomCard = ({ card }: { card: VoiceRoomCardData }) => {
  const { id, item } = card
  return (
    <CardSurface card={card} class={css.raised}>
      <PhotoArea url={item.coverUrl} placeholderStyle="voice" placeholderLabel="语音房">
        <span class={css.roomTag}>
          <LiveRoomTag />
        </span>
      </PhotoArea>
      <div class={`${css.text} ${css.roomLine}`}>
        <b class={css.roomTitle} data-key={`recommend_card_voice_room_title_${id}`}>
          {item.title}
        </b>
        {item.avatarSources.length > 0 && (
          <span class={css.avatars} data-key={`recommend_card_voice_room_avatars_${id}`}>
            {item.avatarSources.map((url, index) => (
              <NetworkAvatar key={index} url={url} radius={9} />
            ))}
          </span>
        )}
      </div>
    </CardSurface>
  )
}

/**
 * The picture is the whole card, and estimateCardHeight takes it to be as high as it is wide. Its
 * title serves as the label for screen readers, with a general text if it is empty. Any
 * `entryType` other than `confession_wall` gets the second placeholder label.
 */
const PromoCard = ({ card }: { card: PromoCardData }) => (
  <CardSurface card={card}>
    <HomeNetworkImage
      class={css.square}
      url={card.item.imageUrl}
      borderRadius={14}
      semanticLabel={card.item.title || '活动推荐'}
      dataKey={`promo_image_${card.id}`}
      errorKeySuffix={card.id}
      placeholderStyle="promo"
      placeholderLabel={card.item.entryType === 'confession_wall' ? '告白墙' : '萌新陪玩师'}
      placeholderForBlank
    />
  </CardSurface>
)

/** About how high a card is before it has been drawn. */
export function estimateCardHeight({ kind, item }: HomeRecommendCardData, width: number): number {
  // A Chinese character is as wide as it is high.
  const lines = (text: string, most: number) => Math.min(most, Math.ceil((12 * text.length) / (width - 24)))
  // `kind` and `item` are taken from one union, so each case also narrows `item`. Text counts 12
  // per character over the width less 24, rounded up and capped. For 30 characters at width 174
  // that is 360 / 150 = 2.4, so 3 lines, capped to 2; an image post then comes to 174 + 86 + 34 =
  // 294. Empty text adds nothing. The width must be more than 24, or the division gives no usable
  // number of lines.
  switch (kind) {
    case 'companionListing':
      return width + 80 + 17 * lines(item.content, 2)
    case 'imagePost':
      return width + 86 + 17 * lines(item.content, 2)
    case 'textPost':
      return 120 + 17 * lines(item.content, 4)
    case 'voiceRoom':
      return width + 46
    case 'promo':
      return width
    case 'gamePoster':
      // Higher than wide: a width of 148 gives 200.
      return width / 0.74
  }
}
