import { definePage } from '../../lib_base/routers/page_entry'
import { LiveRoomEntryLogic } from '../../logic/live_room/live_room_entry_logic'
import { ComingLaterPage } from '../common/coming_later/coming_later_page'

export const liveRoomPage = definePage({
  create: (route) => new LiveRoomEntryLogic(route),
  view: ({ logic, route }) => (logic.args ? <ComingLaterPage route={route} /> : null),
})
