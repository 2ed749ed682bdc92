import { registry } from '../../../lib_base/controller/registry'
import { ImSessionManager } from '../../../manager/im/im_session_manager'
import type { Clock } from '../../../platform/clock/clock'
import { LastRoomEntry } from '../../../service/live_room/last_room_entry'
import { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import { LiveRoomChatroomGateway } from '../../../service/live_room/live_room_chatroom_gateway'
import { LiveRoomOperationGate } from '../../../service/live_room/live_room_operation_gate'
import { LiveRoomRtcGateway } from '../../../service/live_room/live_room_rtc_gateway'
import { AppPermissionService } from '../../../service/permission/app_permission_service'

/** What a session works with. It does without what isn't there: a room may have no back end, chatroom or sound. */
export interface LiveRoomSessionServices {
  readonly api?: LiveRoomApiGateway
  readonly chatrooms?: LiveRoomChatroomGateway
  readonly rtc?: LiveRoomRtcGateway
  readonly permissions?: AppPermissionService
  readonly im?: Pick<ImSessionManager, 'connectionStatusStream' | 'receivedMessageStream'>
  readonly clock?: Clock
  /** Shared by all sessions, so that one that ends doesn't disturb the next. */
  readonly gates: { readonly rooms: LiveRoomOperationGate; readonly chatrooms: LiveRoomOperationGate }
  readonly lastEntry?: LastRoomEntry
}

const gates = { rooms: new LiveRoomOperationGate(), chatrooms: new LiveRoomOperationGate() }
const lastEntry = new LastRoomEntry()

export const registeredServices = (): LiveRoomSessionServices => ({
  api: registry.tryFind(LiveRoomApiGateway),
  chatrooms: registry.tryFind(LiveRoomChatroomGateway),
  rtc: registry.tryFind(LiveRoomRtcGateway),
  permissions: registry.tryFind(AppPermissionService),
  im: registry.tryFind(ImSessionManager),
  gates,
  lastEntry,
})
