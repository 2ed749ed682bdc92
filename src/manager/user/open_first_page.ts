import { appNavigator } from '../../lib_base/routers/navigator'
import { openOnlyPage, type PageName } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { type AuthenticatedEntryTarget, resolveAuthenticatedEntryTarget } from '../../model/user/entry_target'
import type { UserResp } from '../../model/user/user_resp'

/** The page of each target, which takes the place of all others, and what is said after a sign-in. */
export const entryPages = {
  home: { route: '/home', message: '登录成功' },
  profileSetup: { route: '/auth/profile-setup', message: '登录成功，请继续完善资料' },
  youthMode: { route: '/settings/youth-mode', message: '登录成功，请先完成青少年模式验证' },
} as const satisfies Record<AuthenticatedEntryTarget, { route: PageName; message: string }>

/** What every way in ends with. */
export function openFirstPageAfterLogin(user: UserResp): AuthenticatedEntryTarget {
  const target = resolveAuthenticatedEntryTarget(user)
  const { route, message } = entryPages[target]
  AppToast.show(message)
  if (target !== 'home' || appNavigator.topPage?.name !== route) void openOnlyPage(route)
  return target
}
