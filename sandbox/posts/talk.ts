/*
 * Serves likes and comments on posts. Liking and commenting go through openPost, which refuses
 * whoever the post's author has blocked; taking a like back and reading comments only look the
 * post up. A like stands in two places, as an entry for user and post and as a count on the post,
 * and both handlers change the two together. Comments leave through show, which adds how their
 * authors look.
 */
import { isLongerThan } from '../../src/lib_base/util/characters'
import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError, type UserCall } from '../core/api'
import { localTime } from '../core/local_time'
import { cursorPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { type Comment, Comments } from './comments'
import { authorSnapshot } from './post_item'
import { PostLikes } from './post_likes'
import { type Post, Posts } from './posts'

const COMMENT_LENGTH = 140

/** Lets people like posts, and talk below them. */
export function addTalk(sandbox: Sandbox): void {
  const { api } = sandbox
  const posts = sandbox.service(Posts)
  const comments = sandbox.service(Comments)
  const likes = sandbox.service(PostLikes)
  const blacklist = sandbox.service(Blacklist)

  /** Who is blocked can read, but not answer. */
  const openPost = ({ params, userId }: UserCall): Post => {
    const post = posts.get(params.id)
    if (blacklist.has(post.authorUserId, userId)) throw new ApiError(403, '暂时无法与对方互动')
    return post
  }

  // Reads the post again, because the likeCount a handler took out before countLikes is the old
  // number.
  const likeState = (postId: string, userId: string) => ({
    postId,
    liked: likes.has(userId, postId),
    likeCount: posts.get(postId).likeCount,
  })
  api.user('POST', '/api/v1/dynamics/:id/like', (call) => {
    const { id, likeCount } = openPost(call)
    // A repeated like changes nothing: a count of 4 becomes 5 at the first call and stays 5 at the
    // second.
    if (!likes.has(call.userId, id)) {
      likes.set(call.userId, id)
      posts.countLikes(id, likeCount + 1)
    }
    return likeState(id, call.userId)
  })
  // There is no block check here, so somebody blocked after liking can still take the like back.
  api.user('DELETE', '/api/v1/dynamics/:id/like', ({ params, userId }) => {
    const { id, likeCount } = posts.get(params.id)
    if (likes.has(userId, id)) {
      likes.delete(userId, id)
      posts.countLikes(id, likeCount - 1)
    }
    return likeState(id, userId)
  })

  const snapshot = (userId: string) => authorSnapshot(sandbox.service(Accounts).profile(userId))
  const show = ({ id, postId, userId, text, parentId, publishedAt }: Comment): object => {
    // The three reply fields appear only if the parent is found, since spreading undefined adds
    // nothing.
    const answered = comments.find(parentId)
    return {
      id,
      postId,
      userId,
      userSnapshot: snapshot(userId),
      content: text,
      createdAt: localTime(publishedAt),
      ...(answered && {
        parentCommentId: parentId,
        replyToUserId: answered.userId,
        replyToUserSnapshot: snapshot(answered.userId),
      }),
    }
  }
  api.user('GET', '/api/v1/dynamics/:id/comments', ({ params, query }) => {
    const { items, ...rest } = cursorPage(comments.below(posts.get(params.id).id), query)
    return { items: items.map(show), ...rest }
  })
  api.user('POST', '/api/v1/dynamics/:id/comments', (call) => {
    const { id: postId } = openPost(call)
    const [text, parentId] = [readText(call.body.content), readText(call.body.parentCommentId)]
    if (text === '') throw new ApiError(400, '请输入评论内容')
    if (isLongerThan(text, COMMENT_LENGTH)) throw new ApiError(400, `评论最多${COMMENT_LENGTH}字`)
    // A parent below another post is refused like a missing one, so an answer stays within its own
    // post.
    if (parentId !== '' && comments.find(parentId)?.postId !== postId) throw new ApiError(404, '评论已删除')
    return show(comments.add({ postId, userId: call.userId, text, parentId }))
  })
}
