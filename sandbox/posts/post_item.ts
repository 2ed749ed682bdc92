import { Accounts } from '../accounts/accounts'
import { Companions, type PublishedSkill, priceText } from '../companions/companions'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import { findSkill } from '../skills/catalogue'
import { PostLikes } from './post_likes'
import type { Post } from './posts'

/** A post as a user's app reads it. */
export function postItem(sandbox: Sandbox, post: Post, viewerId: string): object {
  const author = sandbox.service(Accounts).profile(post.authorUserId)
  return {
    id: post.id,
    authorUserId: post.authorUserId,
    authorSnapshot: authorSnapshot(author),
    contentType: post.video ? 'VIDEO' : post.imageUrls.length > 0 ? 'IMAGE' : 'TEXT',
    excerpt: post.text,
    media: mediaOf(post),
    ...relatedSkill(sandbox, post),
    publishedAt: localTime(post.publishedAt),
    likeCount: post.likeCount,
    liked: sandbox.service(PostLikes).has(viewerId, post.id),
  }
}

/** The picture that stands for a post; '' for one of words alone. */
export const coverOf = ({ video, imageUrls }: Post): string => video?.coverUrl ?? imageUrls[0] ?? ''

function mediaOf(post: Post): object | undefined {
  const { video, imageUrls, aspectRatio } = post
  const coverUrl = coverOf(post)
  if (coverUrl === '') return undefined
  return {
    coverUrl,
    thumbUrl: coverUrl,
    aspectRatio,
    ...(video
      ? { videoUrl: video.url, mediaCount: 1, hasVideo: true }
      : { sourceUrls: imageUrls, mediaCount: imageUrls.length, hasImage: true }),
  }
}

/** Who wrote a post or a comment. */
export function authorSnapshot({
  nickname,
  avatar,
  avatarFrameSnapshot,
}: Readonly<Record<string, unknown>>): object {
  return { nickname, avatarUrl: avatar, avatarFrame: avatarFrameSnapshot }
}

/** The author's own offer of the skill that the post is about. */
function relatedSkill(sandbox: Sandbox, { authorUserId, skillId }: Post): object {
  const offered = sandbox
    .service(Companions)
    .publishedSkillsOf(authorUserId)
    .find((each) => each.skillId === skillId)
  if (!offered) return {}
  return {
    relatedCompanionSkillId: offered.id,
    relatedCatalogSkillId: skillId,
    relatedSkillSnapshot: skillSnapshot(offered),
  }
}

export function skillSnapshot({ skillId, published }: PublishedSkill): object {
  const skill = findSkill(skillId)
  return { skillName: skill?.name, iconUrl: skill?.iconUrl, priceText: priceText(published) }
}
