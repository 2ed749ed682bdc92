/*
 * Lists the named pages under `/live-room`. Each entry carries a loader that imports its module
 * only when called, so reading this list doesn't load the pages themselves.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

/**
 * The theme page and the theme sheet are two exports of one module. A module is evaluated once, so
 * opening both doesn't load it twice.
 */
const themes = () => import('./mine/my_live_room_theme_page')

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
    load: async () => (await import('./banner/live_room_banner_web_view_sheet')).liveRoomBannerWebViewSheet,
    barrierLabel: '活动详情',
    enableDrag: false,
  },
  { name: '/live-room/mine', load: async () => (await import('./mine/my_live_room_page')).myLiveRoomPage },
  { name: '/live-room/mine/theme', load: async () => (await themes()).myLiveRoomThemePage },
  {
    name: '/live-room/mine/theme-sheet',
    load: async () => (await themes()).myLiveRoomThemeSheet,
    barrierLabel: '主题',
  },
]
