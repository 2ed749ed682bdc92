import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/live-room', load: async () => (await import('./live_room_page')).liveRoomPage },
  {
    name: '/live-room/web-page',
    load: async () => (await import('./banner/banner_web_view_sheet')).bannerWebViewSheet,
    barrierLabel: '活动详情',
    enableDrag: false,
  },
]
