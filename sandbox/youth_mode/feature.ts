import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { addYouthModeDesk } from './youth_mode_desk'

const MOST_FAULTS = 5

export function install(sandbox: Sandbox): void {
  const accounts = sandbox.service(Accounts)
  /** When each user was wrong in the last minute. There are only ten thousand passwords. */
  const faults = new Map<string, readonly number[]>()

  /** On with any password, off with that one. Answers the digest that counts from now on. */
  sandbox.api.user('POST', '/api/v1/users/youth-mode', ({ userId, body: { password } }) => {
    if (typeof password !== 'string' || !/^[\da-f]{32}$/.test(password))
      throw new ApiError(400, '密码格式错误')
    const current = accounts.find(userId)?.youthModePassword
    const now = sandbox.now()
    const latest = (faults.get(userId) ?? []).filter((time) => now - time < 60_000)
    if (latest.length >= MOST_FAULTS) throw new ApiError(429, '密码错误次数过多，请1分钟后再试')
    if (current && current !== password) {
      faults.set(userId, [...latest, now])
      throw new ApiError(403, '密码错误，请重新输入')
    }
    const youthModePassword = current ? '' : password
    accounts.update(userId, { youthModePassword })
    return youthModePassword
  })
  addYouthModeDesk(sandbox)
}
