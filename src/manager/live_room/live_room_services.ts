/*
 * Pairs each gateway type of the voice rooms with a function that creates it, so that nothing is
 * built on import. The sound gateway also ties itself to the logout.
 */
import { registry } from '../../lib_base/controller/registry'
import { AgoraLiveRoomRtcGateway } from '../../service/live_room/agora_live_room_rtc_gateway'
import { LiveRoomApiGateway } from '../../service/live_room/live_room_api_gateway'
import {
  LiveRoomChatroomGateway,
  RongcloudImLiveRoomChatroomGateway,
} from '../../service/live_room/live_room_chatroom_gateway'
import { LiveRoomRtcGateway } from '../../service/live_room/live_room_rtc_gateway'
import { ImSessionManager } from '../im/im_session_manager'
import { UserManager } from '../user/user_manager'

export const liveRoomApi = { type: LiveRoomApiGateway, create: () => new LiveRoomApiGateway() }

export const liveRoomChatroom = {
  type: LiveRoomChatroomGateway,
  create: () => new RongcloudImLiveRoomChatroomGateway(registry.find(ImSessionManager)),
}

/** The voice rooms' sound, which ends when the user signs out. Its engine loads with the first room. */
export const liveRoomRtc = {
  type: LiveRoomRtcGateway,
  create() {
    // Looks the gateway up at logout instead of keeping this one, which may have been replaced by
    // then; with none registered, nothing happens.
    registry.find(UserManager).hooks.leaveRoomAudio = () => registry.tryFind(LiveRoomRtcGateway)?.leave()
    return new AgoraLiveRoomRtcGateway()
  },
}
