import type { DynamicFeedItem } from '../../../model/dynamic/dynamic_post'
import { AdaptiveDecoratedAvatar } from '../../common/avatar/adaptive_decorated_avatar'
import { GamePadIcon } from '../../common/icons/game_pad_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { Heart, MediaBadges, PlayMark } from '../../common/post/post_marks'
import css from './dynamic_plaza_card.module.css'

interface DynamicPlazaCardProps {
  readonly post: DynamicFeedItem
  readonly onTap: () => void
}

export function DynamicPlazaCard({ post, onTap }: DynamicPlazaCardProps) {
  const { authorSnapshot: author, media, relatedSkillSnapshot: skill, excerpt } = post
  return (
    <button type="button" class={css.card} data-ink="" data-key={`dynamic_item_${post.id}`} onClick={onTap}>
      {media?.hasPreviewImage && (
        <span class={css.media} style={{ aspectRatio: media.safeAspectRatio }}>
          <HomeNetworkImage
            url={media.displayImageUrl}
            width="100%"
            height="100%"
            placeholderStyle="post"
            placeholderLabel={media.hasVideo ? '视频动态' : '图片动态'}
            placeholderForBlank
          />
          {media.hasVideo && <PlayMark size={40} />}
          <MediaBadges media={media} />
        </span>
      )}
      <span class={css.author}>
        <AdaptiveDecoratedAvatar
          scene="micro"
          size={20}
          avatarUrl={author.avatarUrl}
          name={author.nickname}
          avatarFrameUrl={author.avatarFrameUrl}
          frameSnapshot={author.avatarFrame}
        />
        <span class={css.name}>{author.nickname}</span>
        <span class={css.likes}>
          <Heart size={14} isFull={post.liked} />
          {post.likeCount}
        </span>
      </span>
      {excerpt && <span class={css.text}>{excerpt}</span>}
      {post.hasSkill && skill && (
        <span class={css.skill}>
          {skill.iconUrl ? (
            <HomeNetworkImage url={skill.iconUrl} width={16} height={16} circular placeholderStyle="poster" />
          ) : (
            <GamePadIcon size={16} />
          )}
          <span class={css.name}>{skill.skillName}</span>
          <span class={css.price}>{skill.priceText}</span>
        </span>
      )}
    </button>
  )
}

/** About how high a card is before it has been drawn. */
export function estimatePlazaCardHeight(
  { media, excerpt, hasSkill }: DynamicFeedItem,
  width: number,
): number {
  const picture = media?.hasPreviewImage ? width / media.safeAspectRatio : 0
  const lines = Math.min(2, Math.ceil((13 * excerpt.length) / (width - 20)))
  return picture + 40 + (lines > 0 ? 19 * lines + 8 : 0) + (hasSkill ? 24 : 0)
}
