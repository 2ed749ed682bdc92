import type { Lifetime } from '../../lib_base/controller/lifetime'
import { EventStream } from '../../lib_base/util/event_stream'
import type { DynamicLikeResp } from '../../model/dynamic/dynamic_comment'
import type { DynamicFeedItem } from '../../model/dynamic/dynamic_post'

export interface PostChange {
  readonly postId: string
  /** Whether the user likes it now; without it the post is gone. */
  readonly like?: Pick<DynamicLikeResp, 'liked' | 'likeCount'>
}

/** What the user does to posts, wherever that is. */
export const postChanges = new EventStream<PostChange>()

/** Keeps a list up to date that lies under the page where something changes. */
export const followPostChanges = (
  owner: Pick<Lifetime, 'listen'>,
  list: { items: readonly DynamicFeedItem[] },
): void => {
  owner.listen(postChanges, ({ postId, like }) => {
    list.items = list.items.flatMap((post) => {
      if (post.id !== postId) return post
      return like ? post.copyWith(like) : []
    })
  })
}
