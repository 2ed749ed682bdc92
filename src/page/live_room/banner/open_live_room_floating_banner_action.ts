import { openSheet } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { AppBannerItem } from '../../../model/system/app_banner'
import { resolveAppActionLinkTarget } from '../../../routers/app_action_link'
import {
  buildWebViewPageArgumentsForCurrentActionLink,
  openAppActionLink,
} from '../../../routers/app_link_navigation'

/** Opens what a room's advertisement leads to: a web page over the room, anything else as links do. */
export async function openLiveRoomFloatingBannerAction(page: Route, banner: AppBannerItem): Promise<void> {
  const { injectAppTokenCookie } = banner
  const link = banner.linkUrl.trim()
  const title = banner.title.trim() || '活动详情'
  const target = resolveAppActionLinkTarget(link)
  if (target.kind === 'web') {
    const args = buildWebViewPageArgumentsForCurrentActionLink(target.webUrl, injectAppTokenCookie, title)
    await openSheet('/live-room/web-page', args, { page })
  } else if (!(await openAppActionLink(link, { title, injectAppTokenCookie }))) {
    AppToast.show('当前跳转暂不支持')
  }
}
