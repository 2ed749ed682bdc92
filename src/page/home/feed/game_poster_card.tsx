/*
 * Draws a card whose content is a carousel of pictures. `mayTurn` is handed on as a function, so
 * the carousel can ask for the current answer whenever it needs one.
 */
import type { GamePosterCardData } from '../../../logic/home/home_recommend_cards'
import { DottedCarousel } from '../../common/carousel/dotted_carousel'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CardSurface } from './card_pieces'
import css from './cards.module.css'

interface GamePosterCardProps {
  readonly card: GamePosterCardData
  readonly mayTurn: () => boolean
}

export function GamePosterCard({ card, mayTurn }: GamePosterCardProps) {
  const { id, item } = card
  const urls = item.slides.map(({ imageUrl }) => imageUrl)
  // Serves as the carousel's key: slides `a` and `b` give `a|b`. Other pictures or another order
  // mount a new carousel, while new objects with the same URLs keep the present one and its
  // position.
  const pictures = urls.join('|')
  return (
    <CardSurface card={card} class={css.poster}>
      <DottedCarousel
        key={pictures}
        dataKey={`game_poster_swiper_${id}_${pictures}`}
        dotKey="game_poster_indicator"
        mayTurn={mayTurn}
        slides={urls.map((url) => (
          <HomeNetworkImage
            key={url}
            url={url}
            height="100%"
            semanticLabel={item.title || '首页推荐轮播'}
            placeholderStyle="promo"
          />
        ))}
      />
    </CardSurface>
  )
}
