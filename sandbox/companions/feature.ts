import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Visits } from '../social/visits'
import { addManagement } from './manage'
import { addOwnSkillApi } from './own_skill_api'
import { showSkillCompanions } from './skill_list'
import { showSkills, showSpace } from './space'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  addManagement(sandbox)
  addOwnSkillApi(sandbox)

  api.user('GET', '/api/v1/users/:userId/space', ({ params: { userId: visited = '' }, userId }) => {
    const space = showSpace(sandbox, visited, userId)
    if (!space) throw new ApiError(404, '用户不存在')
    if (visited !== userId) sandbox.service(Visits).set(userId, visited)
    return space
  })
  api.user('GET', '/api/v1/users/:userId/space/skills', ({ params: { userId = '' } }) => ({
    companion: { skills: showSkills(sandbox, userId) },
  }))

  api.user('GET', '/api/v1/skill-companions', ({ userId, query }) =>
    showSkillCompanions(sandbox, userId, query),
  )
}
