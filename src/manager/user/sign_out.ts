import { appNavigator } from '../../lib_base/routers/navigator'
import { openOnlyPage } from '../../lib_base/routers/open_page'
import type { UserManager } from './user_manager'

/** Signs out on this phone and leads to the login page. */
export async function signOut(users: UserManager): Promise<void> {
  await users.clearLogin()
  // Signing out may have taken a moment, in which something else led to the login page, and on.
  if (!users.isLogin && appNavigator.topPage?.name !== '/auth') void openOnlyPage('/auth')
}
