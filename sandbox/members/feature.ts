import type { Sandbox } from '../core/sandbox'
import { Members } from './members'

export function install(sandbox: Sandbox): void {
  const members = sandbox.service(Members)
  sandbox.api.user('GET', '/api/v1/users/member-level', ({ userId }) => members.show(userId))
}
