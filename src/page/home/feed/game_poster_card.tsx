import { useState } from 'preact/hooks'
import { Carousel } from '../../../lib_base/widgets/carousel/carousel'
import type { GamePosterCardData } from '../../../logic/home/home_recommend_cards'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CardSurface } from './card_pieces'
import css from './cards.module.css'

const intervalMs = 3000

interface GamePosterCardProps {
  readonly card: GamePosterCardData
  readonly mayTurn: () => boolean
}

export function GamePosterCard({ card, mayTurn }: GamePosterCardProps) {
  const { id, item } = card
  const [current, setCurrent] = useState(0)
  const urls = item.slides.map(({ imageUrl }) => imageUrl)
  return (
    <CardSurface card={card} class={css.poster}>
      <Carousel
        // Other pictures make another carousel.
        key={urls.join('|')}
        dataKey={`game_poster_swiper_${id}`}
        intervalMs={intervalMs}
        mayTurn={mayTurn}
        onSelect={setCurrent}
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
      {urls.length > 1 && (
        <span class={css.dots}>
          {urls.map((url, index) => (
            <i
              key={url}
              data-key={`game_poster_indicator_${index}`}
              data-current={index === current || undefined}
            />
          ))}
        </span>
      )}
    </CardSurface>
  )
}
