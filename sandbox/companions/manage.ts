import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { type Companion, Companions } from './companions'

/** What companions decide about themselves. */
export function addManagement(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const companions = sandbox.service(Companions)

  api.user('POST', '/api/v1/users/switch-identity', ({ userId, body: { targetIdentity }, session }) => {
    if (targetIdentity !== 'PLAYER' && targetIdentity !== 'COMPANION') throw new ApiError(400, '身份不正确')
    if (targetIdentity === 'COMPANION') companions.approved(userId)
    accounts.update(userId, { currentIdentity: targetIdentity })
    return accounts.profile(userId, session)
  })

  const change = (userId: string, changes: Partial<Companion>): object => {
    const companion = { ...companions.approved(userId), ...changes }
    companions.set(companion)
    return {
      applicationStatus: companion.applicationStatus,
      canManage: true,
      acceptOrderStatus: companion.acceptsOrders ? 'AVAILABLE' : 'UNAVAILABLE',
      onlineVisibilityStatus: companion.showsOnline ? 'ONLINE' : 'HIDDEN',
      primaryCompanionSkillId: companion.companionSkillIds[0],
    }
  }
  api.user('POST', '/api/v1/companions/manage/accept-order-status', ({ userId, body }) =>
    change(userId, { acceptsOrders: body.acceptOrderStatus === 'AVAILABLE' }),
  )
  api.user('POST', '/api/v1/companions/manage/online-visibility', ({ userId, body }) =>
    change(userId, { showsOnline: body.onlineVisibilityStatus !== 'HIDDEN' }),
  )
}
