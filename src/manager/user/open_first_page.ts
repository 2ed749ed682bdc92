import { navigator } from '../../lib_base/routers/navigator'
import { showToast } from '../../lib_base/widgets/basic/app_toast'
import { type AuthenticatedEntryTarget, resolveAuthenticatedEntryTarget } from '../../model/user/entry_target'
import type { UserResp } from '../../model/user/user_resp'

/** The page of each target, which takes the place of all others, and what is said after a sign-in. */
export const entryPages: Readonly<Record<AuthenticatedEntryTarget, { route: string; message: string }>> = {
  home: { route: '/home', message: '登录成功' },
  profileSetup: { route: '/auth/profile-setup', message: '登录成功，请继续完善资料' },
  youthMode: { route: '/settings/youth-mode', message: '登录成功，请先完成青少年模式验证' },
}

/** What every way in ends with. */
export function openFirstPageAfterLogin(user: UserResp): AuthenticatedEntryTarget {
  const target = resolveAuthenticatedEntryTarget(user)
  const { route, message } = entryPages[target]
  showToast(message)
  if (target !== 'home' || navigator.topPage?.name !== route) void navigator.replaceAll(route)
  return target
}
