import type { LiveRoomRouteArgs } from './live_room_route_args'
import type { MyLiveRoomThemeRouteArgs } from './my_live_room_theme_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/live-room': (args: LiveRoomRouteArgs) => void
    '/live-room/mine': () => void
    '/live-room/mine/theme': (args: MyLiveRoomThemeRouteArgs) => void
  }
}
