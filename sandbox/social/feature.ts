import { Accounts } from '../accounts/accounts'
import { ApiError, type UserCall } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { Follows } from './follows'
import { Visits } from './visits'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const blacklist = sandbox.service(Blacklist)
  const follows = sandbox.service(Follows)
  const visits = sandbox.service(Visits)

  const someoneElse = ({ params: { userId: other = '' }, userId }: UserCall): string => {
    if (!accounts.find(other) || other === userId) throw new ApiError(404, '用户不存在')
    return other
  }

  api.user('POST', '/api/v1/social/follows/:userId', (call) => {
    const other = someoneElse(call)
    if (blacklist.has(call.userId, other)) throw new ApiError(403, '请先解除拉黑')
    if (blacklist.has(other, call.userId)) throw new ApiError(403, '暂时无法关注对方')
    if (!follows.has(call.userId, other)) follows.set(call.userId, other)
  })
  api.user('DELETE', '/api/v1/social/follows/:userId', ({ params, userId }) =>
    follows.delete(userId, params.userId ?? ''),
  )

  /** Neither goes on following the other. */
  api.user('POST', '/api/v1/social/blacklist/:userId', (call) => {
    const other = someoneElse(call)
    blacklist.set(call.userId, other, true)
    follows.delete(call.userId, other)
    follows.delete(other, call.userId)
  })
  api.user('DELETE', '/api/v1/social/blacklist/:userId', ({ params, userId }) =>
    blacklist.set(userId, params.userId ?? '', false),
  )

  api.user('GET', '/api/v1/social/visit-records/summary', ({ userId }) => ({
    viewedTotal: visits.from(userId).length,
    visitorTotal: visits.to(userId).length,
  }))
}
