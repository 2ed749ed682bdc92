import { Accounts } from '../accounts/accounts'
import { Companions, priceText } from '../companions/companions'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import { findSkill } from '../skills/catalogue'
import type { Post } from './posts'

/** A post as the app's lists read it. */
export function postItem(sandbox: Sandbox, post: Post): object {
  const { imageUrls, text } = post
  const author = sandbox.service(Accounts).profile(post.authorUserId)
  return {
    id: post.id,
    authorUserId: post.authorUserId,
    authorSnapshot: authorSnapshot(author),
    contentType: imageUrls.length > 0 ? 'IMAGE' : 'TEXT',
    excerpt: text,
    media: imageUrls.length > 0 && {
      coverUrl: imageUrls[0],
      thumbUrl: imageUrls[0],
      sourceUrls: imageUrls,
      aspectRatio: 1,
      mediaCount: imageUrls.length,
      hasImage: true,
    },
    ...relatedSkill(sandbox, post),
    publishedAt: localTime(post.publishedAt),
    likeCount: post.likeCount,
  }
}

/** Who wrote a post or a comment. */
export function authorSnapshot(profile: object): object {
  const { nickname, avatar, avatarFrameSnapshot } = profile as Readonly<Record<string, unknown>>
  return { nickname, avatarUrl: avatar, avatarFrame: avatarFrameSnapshot }
}

/** The author's own offer of the skill that the post is about. */
function relatedSkill(sandbox: Sandbox, { authorUserId, skillId }: Post): object {
  const offered = sandbox
    .service(Companions)
    .publishedSkillsOf(authorUserId)
    .find((each) => each.skillId === skillId)
  const skill = findSkill(skillId)
  if (!offered || !skill) return {}
  return {
    relatedCompanionSkillId: offered.id,
    relatedCatalogSkillId: skillId,
    relatedSkillSnapshot: {
      skillName: skill.name,
      iconUrl: skill.iconUrl,
      priceText: priceText(offered.published),
    },
  }
}
