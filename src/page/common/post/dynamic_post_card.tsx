/*
 * Draws a post as a card with its author, time, text, media, related skill and likes. It keeps no
 * state: it draws `data` and reports taps through optional callbacks. Author, skill and like go
 * through `Tappable`, which turns into a plain `div` where its callback is missing, so the same
 * card works with or without links. Taps on the media are handled by `DynamicPostMedia`, which
 * gets from here only the way to name its hero tags.
 */
import type { ComponentChild } from 'preact'
import { minuteText } from '../../../lib_base/util/date_time'
import type { DynamicAuthorSnapshot, DynamicDetailPost } from '../../../model/dynamic/dynamic_post'
import { AdaptiveDecoratedAvatar } from '../avatar/adaptive_decorated_avatar'
import css from './dynamic_post_card.module.css'
import { DynamicPostMedia } from './dynamic_post_media'
import { Heart } from './post_marks'

/** What a card shows of a post, whether that stands in a list or on a page of its own. */
export type DynamicPostCardData = Pick<
  DynamicDetailPost,
  | 'id'
  | 'authorSnapshot'
  | 'excerpt'
  | 'media'
  | 'preferredRelatedSkillId'
  | 'relatedSkillSnapshot'
  | 'publishedAt'
  | 'likeCount'
  | 'liked'
>

export interface DynamicPostCardProps {
  readonly data: DynamicPostCardData
  /** Makes the card's pictures unique on the screen, from which they fly into the preview. */
  readonly heroTagPrefix: string
  /**
   * Without it the heart and the count are still drawn but can't be tapped, unless `likePending`
   * is set.
   */
  readonly onLikeTap?: () => void
  readonly onAuthorTap?: () => void
  /**
   * Matters only where the skill is shown, which takes a displayable snapshot and a
   * `preferredRelatedSkillId` that isn't ''.
   */
  readonly onSkillTap?: () => void
  /** Without it there is no such button. */
  readonly onMoreTap?: () => void
  /**
   * Swallows taps on the heart. An empty callback takes the place of `onLikeTap` instead of none,
   * because `Tappable` would otherwise swap its button for a `div` in the meantime and the focus
   * would be lost.
   */
  readonly likePending?: boolean
  /**
   * `false` is turned into undefined, so that the attribute is absent and a style can go by its
   * mere presence.
   */
  readonly bordered?: boolean
}

/** A post in full width. It leads only where its properties say. */
export function DynamicPostCard({ data, heroTagPrefix, ...props }: DynamicPostCardProps) {
  // `skill` and `media` may both be missing. Media without a preview image or a playable video are
  // left out entirely. A hero tag joins the prefix, the post's id and the picture's index, so that
  // posts in one list stay apart: prefix `feed`, id 7 and the second picture give
  // `feed_preview_hero_7_1`.
  const { authorSnapshot: author, relatedSkillSnapshot: skill, media } = data
  return (
    <article class={css.card} data-bordered={props.bordered || undefined}>
      <header class={css.header}>
        <Tappable class={css.avatar} label={`${author.nickname}的空间`} onTap={props.onAuthorTap}>
          <DynamicPostAvatar author={author} />
        </Tappable>
        <div class={css.author}>
          <b>{author.nickname}</b>
          <time>{minuteText(data.publishedAt)}</time>
        </div>
        {props.onMoreTap && (
          <button
            type="button"
            class={css.more}
            data-ink=""
            data-key="dynamic_post_more"
            aria-label="更多"
            title="更多"
            onClick={() => props.onMoreTap?.()}
          >
            <svg width="20" height="20" viewBox="0 0 20 20" fill="currentColor" aria-hidden="true">
              <path d="M4 8.3a1.7 1.7 0 1 1 0 3.4 1.7 1.7 0 0 1 0-3.4zm6 0a1.7 1.7 0 1 1 0 3.4 1.7 1.7 0 0 1 0-3.4zm6 0a1.7 1.7 0 1 1 0 3.4 1.7 1.7 0 0 1 0-3.4z" />
            </svg>
          </button>
        )}
      </header>
      {data.excerpt && <p class={css.text}>{data.excerpt}</p>}
      {media && (media.hasPreviewImage || media.hasPlayableVideo) && (
        <DynamicPostMedia
          media={media}
          title={author.nickname}
          heroTagOf={(index) => `${heroTagPrefix}_preview_hero_${data.id}_${index}`}
        />
      )}
      {skill?.isDisplayable && data.preferredRelatedSkillId !== '' && (
        <Tappable class={css.skill} onTap={props.onSkillTap}>
          {skill.selectionText}
        </Tappable>
      )}
      <Tappable
        class={css.like}
        label={data.liked ? '取消点赞' : '点赞'}
        dataKey="dynamic_post_like"
        onTap={props.likePending ? () => {} : props.onLikeTap}
      >
        <Heart size={20} isFull={data.liked} />
        {data.likeCount}
      </Tappable>
    </article>
  )
}

/**
 * `class` and `children` are passed on to whichever element is drawn. `label` reaches only the
 * button; a `div` is left with its visible content.
 */
interface TappableProps {
  readonly class?: string
  readonly label?: string
  readonly dataKey?: string
  readonly onTap?: () => void
  readonly children: ComponentChild
}

/** A button only where there is something to do. */
const Tappable = ({ label, dataKey, onTap, ...props }: TappableProps) =>
  onTap ? (
    <button
      type="button"
      data-ink=""
      data-key={dataKey}
      aria-label={label}
      onClick={() => onTap()}
      {...props}
    />
  ) : (
    <div data-key={dataKey} {...props} />
  )

/** The small face beside a post or a comment. */
export const DynamicPostAvatar = ({ author }: { readonly author: DynamicAuthorSnapshot }) => (
  <AdaptiveDecoratedAvatar
    scene="micro"
    size={36}
    avatarUrl={author.avatarUrl}
    name={author.nickname || '动'}
    avatarFrameUrl={author.avatarFrameUrl}
    frameSnapshot={author.avatarFrame}
  />
)
