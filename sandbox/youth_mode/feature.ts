import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'

export function install(sandbox: Sandbox): void {
  const accounts = sandbox.service(Accounts)

  /** On with any password, off with that one. Answers the digest that counts from now on. */
  sandbox.api.user('POST', '/api/v1/users/youth-mode', ({ userId, body: { password } }) => {
    if (typeof password !== 'string' || !/^[\da-f]{32}$/.test(password))
      throw new ApiError(400, '密码格式错误')
    const current = accounts.find(userId)?.youthModePassword
    if (current && current !== password) throw new ApiError(403, '密码错误，请重新输入')
    const youthModePassword = current ? '' : password
    accounts.update(userId, { youthModePassword })
    return youthModePassword
  })
}
