/*
 * Hooks the companion features into a sandbox: the other modules register their own routes first,
 * then the routes for spaces, skill companions, scores and invite notes are added here. The
 * handlers hold little logic and pass the caller's id on to functions that build the reply.
 * Looking at somebody's space also has side effects, a stored visit and perhaps a message to the
 * visitor.
 */
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Visits } from '../social/visits'
import { addCompanionDesk } from './companion_desk'
import { InviteNotes } from './invite_notes'
import { addManagement } from './manage'
import { addOnboardingApi } from './onboarding_api'
import { addOwnSkillApi } from './own_skill_api'
import { serveVoices } from './sample_voices'
import { showScore } from './score'
import { showSkillCompanions } from './skill_list'
import { showSkills, showSpace } from './space'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const inviteNotes = sandbox.service(InviteNotes)
  addManagement(sandbox)
  addOwnSkillApi(sandbox)
  addOnboardingApi(sandbox)
  serveVoices(sandbox)
  addCompanionDesk(sandbox)

  api.user('GET', '/api/v1/users/:userId/space', ({ params: { userId: visited = '' }, userId }) => {
    const space = showSpace(sandbox, visited, userId)
    if (!space) throw new ApiError(404, '用户不存在或已注销')
    // Owners who open their own space leave no visit and get no note. The 404 above comes first,
    // so a space that can't be shown leaves no trace either.
    if (visited !== userId) {
      sandbox.service(Visits).set(userId, visited)
      inviteNotes.greet(visited, userId)
    }
    return space
  })
  api.user('GET', '/api/v1/users/:userId/space/skills', ({ params: { userId: visited = '' }, userId }) => ({
    companion: { skills: showSkills(sandbox, visited, userId) },
  }))

  api.user('GET', '/api/v1/skill-companions', ({ userId, query }) =>
    showSkillCompanions(sandbox, userId, query),
  )

  const manage = '/api/v1/companions/manage'
  api.user('GET', `${manage}/score`, ({ userId, query }) =>
    showScore(sandbox, userId, query.companionSkillId),
  )
  api.user('GET', `${manage}/invite-note`, ({ userId }) => inviteNotes.show(userId))
  api.user('POST', `${manage}/invite-note`, ({ userId, body: { content, autoSendEnabled } }) => {
    // A missing content becomes an empty text, which save refuses with 400, and anything but a
    // literal true turns sending off.
    inviteNotes.save(userId, String(content ?? '').trim(), autoSendEnabled === true)
    return inviteNotes.show(userId)
  })
}
