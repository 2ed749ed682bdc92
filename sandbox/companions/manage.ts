/*
 * Registers the routes with which a user switches between player and companion, and a companion
 * sets their status and the order and visibility of their skills. The two status switches go
 * through one helper that merges the change into the approved companion's record, while the skills
 * are left to OwnSkills. Status changes and reordering answer with the same overview as the GET
 * route, so the app has the new state without asking again.
 */
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { type Companion, Companions } from './companions'
import { showOwnSkill } from './own_skill_view'
import { OwnSkills } from './own_skills'

/** What companions decide about themselves, and about the skills that they sell. */
export function addManagement(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const companions = sandbox.service(Companions)
  const ownSkills = sandbox.service(OwnSkills)
  const manage = '/api/v1/companions/manage'

  api.user('POST', '/api/v1/users/switch-identity', ({ userId, body: { targetIdentity }, session }) => {
    if (targetIdentity !== 'PLAYER' && targetIdentity !== 'COMPANION') throw new ApiError(400, '身份不正确')
    // Throws for somebody who isn't an approved companion, before the account is changed.
    if (targetIdentity === 'COMPANION') companions.approved(userId)
    accounts.update(userId, { currentIdentity: targetIdentity })
    return accounts.profile(userId, session)
  })

  const overview = (userId: string): object => {
    // The first skill in the companion's own order counts as the primary one below, so reordering
    // can change it too.
    const skills = ownSkills.of(userId)
    const { applicationStatus, acceptsOrders, showsOnline } = companions.approved(userId)
    return {
      applicationStatus,
      canManage: true,
      acceptOrderStatus: acceptsOrders ? 'AVAILABLE' : 'UNAVAILABLE',
      onlineVisibilityStatus: showsOnline ? 'ONLINE' : 'HIDDEN',
      primaryCompanionSkillId: skills[0]?.id,
      skills: skills.map((skill, at) => ({ ...showOwnSkill(skill), sortOrder: at + 1 })),
    }
  }
  const change = (userId: string, changes: Partial<Companion>): object => {
    // set is given a whole record, so the fields that don't change are copied from the current
    // one.
    companions.set({ ...companions.approved(userId), ...changes })
    return overview(userId)
  }
  api.user('GET', manage, ({ userId }) => overview(userId))
  api.user('POST', `${manage}/accept-order-status`, ({ userId, body }) =>
    change(userId, { acceptsOrders: body.acceptOrderStatus === 'AVAILABLE' }),
  )
  // Unlike the order status above, which needs the exact word AVAILABLE, a missing or unknown
  // value here means online.
  api.user('POST', `${manage}/online-visibility`, ({ userId, body }) =>
    change(userId, { showsOnline: body.onlineVisibilityStatus !== 'HIDDEN' }),
  )
  api.user('POST', `${manage}/skills/reorder`, ({ userId, body: { companionSkillIds } }) => {
    ownSkills.reorder(userId, Array.isArray(companionSkillIds) ? companionSkillIds : [])
    return overview(userId)
  })
  // Answers with the one changed skill, not with the overview.
  api.user('POST', `${manage}/skill-visibility`, ({ userId, body: { companionSkillId, visible } }) =>
    showOwnSkill(ownSkills.putOnShelf(userId, String(companionSkillId), visible === true)),
  )
}
