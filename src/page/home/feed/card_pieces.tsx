/*
 * Gives the feed's cards a common frame and common rows. CardSurface goes around a card's content
 * and turns a click or the Enter key into the card's `onTap`; the other pieces take plain data,
 * know nothing of taps and are placed inside it. None of them holds state.
 */
import type { ComponentChild } from 'preact'
import type { HomeRecommendCardData } from '../../../logic/home/home_recommend_cards'
import type { HomeAuthorInfo } from '../../../model/home/home_hot_feed_items'
import type { HomeImagePlaceholderStyle } from '../../common/images/home_image_placeholder_style'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './cards.module.css'

/**
 * The surface is a `div`, which has no focus or key handling of its own, so `tabIndex`, the role
 * and the Enter key are set by hand.
 */
interface CardSurfaceProps {
  readonly card: HomeRecommendCardData
  /**
   * Added to the card's own class, not put in its place.
   */
  readonly class?: string
  readonly children: ComponentChild
}

/** A card, and all of it is a button. */
export const CardSurface = ({ card, class: look = '', children }: CardSurfaceProps) => (
  <div
    class={`${css.card} ${look}`}
    data-key={`recommend_card_${card.id}`}
    data-ink=""
    role="button"
    tabIndex={0}
    onClick={() => card.onTap()}
    onKeyDown={(event) => event.key === 'Enter' && card.onTap()}
  >
    {children}
  </div>
)

interface PhotoAreaProps {
  readonly url: string
  readonly placeholderStyle: HomeImagePlaceholderStyle
  readonly placeholderLabel: string
  /** A rim over the picture. */
  readonly accentColor?: string
  readonly children?: ComponentChild
}

/**
 * The placeholder's style and label are gathered by the rest pattern and passed on as they are.
 * The rim and the children come after the picture, so that they can lie over it.
 */
export const PhotoArea = ({ url, accentColor, children, ...placeholder }: PhotoAreaProps) => (
  <div class={css.photo}>
    <HomeNetworkImage {...placeholder} url={url} height="100%" alignment="top" placeholderForBlank />
    {accentColor && <i class={css.rim} style={{ borderColor: accentColor }} />}
    {children}
  </div>
)

export const TopicMetaLine = ({ topic, detail }: { topic: string; detail: string }) => (
  <p class={css.topicLine}>
    <span class={css.topic}>{topic}</span>
    <span>{detail}</span>
  </p>
)

export const HomeAuthorRow = ({ author, trailing }: { author: HomeAuthorInfo; trailing: string }) => (
  <p class={css.authorRow}>
    <NetworkAvatar url={author.avatarUrl} radius={12} />
    <span class={css.author}>{author.name}</span>
    <span class={css.trailing}>{trailing}</span>
  </p>
)

/**
 * The picture's sides are twice the radius: 12 gives 24 by 24.
 */
export const NetworkAvatar = ({ url, radius }: { url: string; radius: number }) => (
  <HomeNetworkImage
    url={url}
    width={2 * radius}
    height={2 * radius}
    circular
    placeholderStyle="avatar"
    placeholderForBlank
  />
)
