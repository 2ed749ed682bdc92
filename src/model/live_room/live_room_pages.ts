/*
 * Adds the voice room's routes to the typed maps of pages and sheets in open_page. It is all
 * types, merged at compile time, so it registers no screen at run time.
 */
import type { WebViewPageArguments } from '../../lib_base/model/web_view_page_route_args'
import type { LiveRoomRouteArgs } from './live_room_route_args'
import type { LiveRoomThemeOption } from './mine/my_live_room_info'
import type { MyLiveRoomThemeRouteArgs } from './mine/my_live_room_theme_route_args'
import type { LiveRoomUserListArgs } from './people/live_room_user_list_args'

/**
 * The path and the interface names must match the module that is extended, or the entries merge
 * with nothing.
 */
declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/live-room': (args: LiveRoomRouteArgs) => void
    '/live-room/user-list': (args: LiveRoomUserListArgs) => void
    '/live-room/mine': () => void
    '/live-room/mine/theme': (args: MyLiveRoomThemeRouteArgs) => LiveRoomThemeOption
  }

  interface NamedSheets {
    '/live-room/mine/theme-sheet': (args: MyLiveRoomThemeRouteArgs) => LiveRoomThemeOption
    /** A web page, without leaving the room. */
    '/live-room/web-page': (args: WebViewPageArguments) => void
    '/live-room/user-list-sheet': (args: LiveRoomUserListArgs) => void
  }
}
