import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Logoffs } from './logoffs'

export function install(sandbox: Sandbox): void {
  const logoffs = sandbox.service(Logoffs)
  sandbox.api.user('POST', '/api/v1/user/logoff/check', ({ userId }) => logoffs.check(userId))
  sandbox.api.user('POST', '/api/v1/user/logoff/apply', ({ userId, body }) => {
    if (body.confirmed !== true) throw new ApiError(400, '请先确认注销须知')
    logoffs.apply(userId)
    return true
  })
}
