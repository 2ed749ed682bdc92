import type { Route } from '../../lib_base/routers/route'
import type { LiveRoomPageLogic } from '../../logic/live_room/live_room_page_logic'
import type { LiveRoomShellLogic } from '../../logic/live_room/live_room_shell_logic'

/** What the parts of a room's page read and call. */
export interface VisitProps {
  readonly page: LiveRoomPageLogic
  readonly room: LiveRoomShellLogic
  readonly route: Route
}
