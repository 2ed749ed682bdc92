import { EventStream } from '../../lib_base/util/event_stream'
import type { DynamicLikeResp } from '../../model/dynamic/dynamic_comment'

export interface PostChange {
  readonly postId: string
  /** Whether the user likes it now; without it the post is gone. */
  readonly like?: Pick<DynamicLikeResp, 'liked' | 'likeCount'>
}

/** What the user does to posts, for lists that lie under the page where it happens. */
export const postChanges = new EventStream<PostChange>()
