import { registry } from '../../lib_base/controller/registry'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from './user_manager'

/** What a tap on one's member level does. */
export async function openMemberLevelPage(): Promise<void> {
  if (registry.tryFind(UserManager)?.isLogin) return openPage('/member/level')
  AppToast.show('请先登录')
  await openPage('/auth')
}
