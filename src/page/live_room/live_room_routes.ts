import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/live-room', load: async () => (await import('./live_room_page')).liveRoomPage },
  {
    name: '/live-room/user-list',
    load: async () => (await import('./people/room_user_list')).roomUserListPage,
  },
  {
    name: '/live-room/user-list-sheet',
    load: async () => (await import('./people/room_user_list')).roomUserListSheet,
  },
  {
    name: '/live-room/web-page',
    load: async () => (await import('./banner/banner_web_view_sheet')).bannerWebViewSheet,
    barrierLabel: '活动详情',
    enableDrag: false,
  },
]
