/*
 * Draws a post's marks as inline SVG, with no state: what shows follows from the props alone. The
 * badges read the post's media, and one picture without a video gets no badge element at all. The
 * shapes are hidden from screen readers.
 */
import type { DynamicMedia } from '../../../model/dynamic/dynamic_post'
import css from './post_marks.module.css'

interface HeartProps {
  /**
   * Pixels for both sides. The outline scales along: 1.8 of 24 units is 1.2 px at size 16.
   */
  readonly size: number
  readonly isFull: boolean
}

export const Heart = ({ size, isFull }: HeartProps) => (
  <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
    <path
      d="M12 20.3 4.3 12.8C2.2 10.7 2 7.5 4 5.5c2-2 5.2-1.8 7 .4l1 1.2 1-1.2c1.8-2.2 5-2.4 7-.4s1.8 5.2-.3 7.3z"
      fill={isFull ? '#ff1843' : 'none'}
      stroke={isFull ? '#ff1843' : 'currentColor'}
      stroke-width="1.8"
      stroke-linejoin="round"
    />
  </svg>
)

/** In the middle of a video's picture. */
export const PlayMark = ({ size }: { readonly size: number }) => (
  <span class={css.play} style={{ width: `${size}px`, height: `${size}px` }}>
    <svg width="46%" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
      <path d="M8 5.3c0-1 1.1-1.6 2-1.1l10 6.7c.8.5.8 1.7 0 2.2L10 19.8c-.9.5-2-.1-2-1.1z" />
    </svg>
  </span>
)

/** In the corner of a post's picture: whether it is a video, and whether there are more. */
export const MediaBadges = ({ media: { hasVideo, mediaCount } }: { readonly media: DynamicMedia }) =>
  hasVideo || mediaCount > 1 ? (
    <span class={css.badges}>
      {hasVideo && (
        <Badge path="M4 6h10a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V8c0-1.1.9-2 2-2zm14 4 4-2.5v9L18 14z" />
      )}
      {mediaCount > 1 && (
        <Badge path="M7 3h12a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2V5c0-1.1.9-2 2-2zM2 7h1.5v13.5H17V22H4a2 2 0 0 1-2-2z" />
      )}
    </span>
  ) : null

/**
 * Defined below its user, which works because the name is read when MediaBadges renders, after the
 * module has run.
 */
const Badge = ({ path }: { readonly path: string }) => (
  <svg width="16" height="16" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
    <path d={path} />
  </svg>
)
