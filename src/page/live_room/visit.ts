import type { Route } from '../../lib_base/routers/route'
import type { LiveRoom } from '../../logic/live_room/live_room'
import type { LiveRoomPageLogic } from '../../logic/live_room/live_room_page_logic'

/** What the parts of a room's page read and call. */
export interface VisitProps {
  readonly page: LiveRoomPageLogic
  readonly room: LiveRoom
  readonly route: Route
}
