import { createWebViewLogic, WebViewContents } from '../../../lib_base/page/web_view/web_view_page'
import { definePage } from '../../../lib_base/routers/page_entry'
import css from './banner.module.css'

/** What a room's advertisement tells, over the room. Going back goes through the web pages first. */
export const liveRoomBannerWebViewSheet = definePage({
  create: createWebViewLogic,
  view: (page) => (
    <div class={css.webPage} data-key="live_room_banner_web_view_sheet">
      <WebViewContents {...page} titleKey="live_room_banner_web_view_title" />
    </div>
  ),
})
