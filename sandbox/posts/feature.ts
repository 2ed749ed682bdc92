import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { cursorPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { postItem } from './post_item'
import { type Post, Posts } from './posts'
import { addPublishing } from './publish'
import { addTalk } from './talk'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const posts = sandbox.service(Posts)
  const blacklist = sandbox.service(Blacklist)
  addPublishing(sandbox)
  addTalk(sandbox)

  const page = (
    list: readonly Post[],
    query: Readonly<Record<string, string>>,
    viewerId: string,
    isShown?: (post: Post) => boolean,
  ) => {
    const { items, ...rest } = cursorPage(list, query, isShown)
    return { items: items.map((post) => postItem(sandbox, post, viewerId)), ...rest }
  }

  /** Everybody's posts, but for people of whom one has blocked the other. */
  api.user('GET', '/api/v1/dynamics/recommend', ({ query, userId }) => {
    const parted = blacklist.partedFrom(userId)
    return page(posts.newest(), query, userId, ({ authorUserId }) => !parted.has(authorUserId))
  })

  api.user('GET', '/api/v1/dynamics/users/:userId', ({ params: { userId: author = '' }, query, userId }) => {
    if (!sandbox.service(Accounts).find(author)) throw new ApiError(404, '用户不存在')
    return page(posts.by(author), query, userId)
  })

  api.user('GET', '/api/v1/dynamics/:id', ({ params, userId }) => ({
    post: postItem(sandbox, posts.get(params.id), userId),
  }))

  api.user('DELETE', '/api/v1/dynamics/:id', ({ params, userId }) => {
    const { id, authorUserId } = posts.get(params.id)
    if (authorUserId !== userId) throw new ApiError(403, '只能删除自己的动态')
    posts.delete(id)
  })
}
