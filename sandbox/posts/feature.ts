import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { cursorPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { postItem } from './post_item'
import { Posts } from './posts'
import { addPublishing } from './publish'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const posts = sandbox.service(Posts)
  addPublishing(sandbox)

  api.user('GET', '/api/v1/dynamics/users/:userId', ({ params: { userId = '' }, query }) => {
    if (!sandbox.service(Accounts).find(userId)) throw new ApiError(404, '用户不存在')
    const { items, ...rest } = cursorPage(posts.by(userId), query)
    return { items: items.map((post) => postItem(sandbox, post)), ...rest }
  })

  api.user('DELETE', '/api/v1/dynamics/:id', ({ params: { id = '' }, userId }) => {
    const post = posts.find(id)
    if (!post) throw new ApiError(404, '动态已删除')
    if (post.authorUserId !== userId) throw new ApiError(403, '只能删除自己的动态')
    posts.delete(id)
  })
}
