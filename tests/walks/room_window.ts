import { LiveRoomShellLogic } from '../../src/logic/live_room/live_room_shell_logic'
import { RecentKeys } from '../../src/logic/live_room/room/recent_keys'
import { LiveRoomSessionCoordinator } from '../../src/logic/live_room/session/live_room_session_coordinator'
import type { LiveRoomSessionServices } from '../../src/logic/live_room/session/live_room_session_services'
import { MediaFloatingOverlayService } from '../../src/manager/media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../../src/manager/media/media_session_coordinator'
import { LiveRoomRouteArgs } from '../../src/model/live_room/live_room_route_args'
import type { AppLifeCycleState } from '../../src/platform/host/app_life_cycle'
import { ImRooms } from '../../src/platform/im/engine/im_rooms'
import { AgoraLiveRoomRtcGateway } from '../../src/service/live_room/agora_live_room_rtc_gateway'
import { LastRoomEntry } from '../../src/service/live_room/last_room_entry'
import { LiveRoomApiGateway } from '../../src/service/live_room/live_room_api_gateway'
import { RongcloudImLiveRoomChatroomGateway } from '../../src/service/live_room/live_room_chatroom_gateway'
import { LiveRoomOperationGate } from '../../src/service/live_room/live_room_operation_gate'
import { AppWindow } from '../support/near/app_window'
import { here, type NearPage } from '../support/near/near_page'
import { soundOf, type WindowSound } from '../support/near/window_sound'
import type { RoomGuest } from './room_guest'

/** Each page knows only of the chatrooms that it has entered itself. */
const chatroomsOf = new WeakMap<NearPage, ImRooms>()
ImRooms.of = () => {
  const page = here.getStore()!
  const rooms = chatroomsOf.get(page) ?? new ImRooms(page.clock)
  chatroomsOf.set(page, rooms)
  return rooms
}

/** A window of the app in which its user visits voice rooms: the app's own controllers, and all that they work with. */
export class RoomWindow extends AppWindow {
  /** Undefined while they are in none. */
  room: LiveRoomShellLogic | undefined
  readonly sound: WindowSound
  /** The rooms of whose changes the phone was told. */
  readonly changedRoomIds = new Set<string>()
  readonly #services: LiveRoomSessionServices

  constructor(override readonly phone: RoomGuest) {
    super(phone)
    const { page } = this
    const { clock } = page
    this.sound = soundOf(page, page.reach(phone.soundLine), phone.town.agora)
    const { sound } = this
    this.im.chatRoomEntryChanges.listen(({ roomId }) => this.changedRoomIds.add(roomId))
    this.#services = {
      api: new LiveRoomApiGateway(this.api),
      rtc: new AgoraLiveRoomRtcGateway({
        config: { cachedConfig: { agoraAppId: 'app' } },
        createEngine: async () => sound.createEngine(),
        clock,
      }),
      im: this.im,
      chatrooms: new RongcloudImLiveRoomChatroomGateway(this.im),
      clock,
      gates: { rooms: new LiveRoomOperationGate(clock), chatrooms: new LiveRoomOperationGate(clock) },
      lastEntry: new LastRoomEntry(phone.preferencesOf(page)),
    }
  }

  enter(roomId: string): void {
    this.leave()
    this.run(() => {
      const args = new LiveRoomRouteArgs({ roomId })
      const session = new LiveRoomSessionCoordinator(args, this.#services)
      session.terminations.listen(({ reason }) => {
        if (reason === 'heartbeatRejected') this.phone.lostRoomIds.push(session.state.roomId)
      })
      const room = new LiveRoomShellLogic(args, {
        session,
        media: new MediaSessionCoordinator(),
        floating: new MediaFloatingOverlayService(() => true),
        bannerApi: { fetchBanners: async () => [] },
        users: this.users,
        clock: this.page.clock,
        lifeCycle: this.lifeCycle,
        preferences: this.phone.preferencesOf(this.page),
        knownEvents: new RecentKeys(600),
      })
      this.room = room
      room.open()
      room.exit.roomClosedIntents.listen(() => queueMicrotask(() => this.room === room && this.leave()))
    })
  }

  /** As the room's page does. */
  override look(state: AppLifeCycleState): void {
    super.look(state)
    if (state === 'resumed') this.run(() => void this.room?.audio.recoverRtcAfterAppResumed())
  }

  leave(): void {
    const { room } = this
    this.room = undefined
    this.run(() => {
      room?.exit.exitRoom()
      room?.close()
    })
  }
}
