import { type Account, Accounts } from '../../sandbox/accounts/accounts'
import type { Dice } from '../../sandbox/core/dice'
import { ApiClient } from '../../src/lib_base/net/api_client'
import { EventStream } from '../../src/lib_base/util/event_stream'
import { LiveRoomShellLogic } from '../../src/logic/live_room/live_room_shell_logic'
import { RecentKeys } from '../../src/logic/live_room/room/recent_keys'
import { LiveRoomSessionCoordinator } from '../../src/logic/live_room/session/live_room_session_coordinator'
import type { LiveRoomSessionServices } from '../../src/logic/live_room/session/live_room_session_services'
import { ImChatRooms, readEntryChange } from '../../src/manager/im/im_chat_rooms'
import type { ImConnectionState } from '../../src/manager/im/im_connection_state'
import type { ImUserEngine } from '../../src/manager/im/im_user_engine'
import { MediaFloatingOverlayService } from '../../src/manager/media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../../src/manager/media/media_session_coordinator'
import { UserManager } from '../../src/manager/user/user_manager'
import type { ImChatRoomEntryChange, ImReceivedMessage } from '../../src/model/im/im_session'
import { LiveRoomRouteArgs } from '../../src/model/live_room/live_room_route_args'
import { UserResp } from '../../src/model/user/user_resp'
import type { Clock } from '../../src/platform/clock/clock'
import type { AppLifeCycleState } from '../../src/platform/host/app_life_cycle'
import { ImRooms } from '../../src/platform/im/engine/im_rooms'
import { ImSession } from '../../src/platform/im/engine/im_session'
import type { ImStore } from '../../src/platform/im/engine/im_store'
import type { ImConnectionStatus } from '../../src/platform/im/im_sdk'
import { LocalTransport } from '../../src/platform/im/local/local_transport'
import { memoryPreferences } from '../../src/platform/preferences/preferences'
import { AgoraLiveRoomRtcGateway } from '../../src/service/live_room/agora_live_room_rtc_gateway'
import { LastRoomEntry } from '../../src/service/live_room/last_room_entry'
import { LiveRoomApiGateway } from '../../src/service/live_room/live_room_api_gateway'
import { RongcloudImLiveRoomChatroomGateway } from '../../src/service/live_room/live_room_chatroom_gateway'
import { LiveRoomOperationGate } from '../../src/service/live_room/live_room_operation_gate'
import { BadLine } from './bad_line'
import { type NearBackEnd, nearOrigin } from './near_back_end'
import { SilentRtcEngine } from './silent_rtc_engine'

/** Somebody's phone in the voice rooms, without a screen: the app's own controllers, with all that they work with. */
export class RoomGuest {
  line!: BadLine
  readonly userId: string
  /** Undefined while they are in none. */
  room: LiveRoomShellLogic | undefined
  /** The rooms that the back end took them out of, though nobody wanted that. */
  readonly lostRoomIds: string[] = []
  #services!: LiveRoomSessionServices
  #im!: ImSession
  #engines: SilentRtcEngine[] = []
  readonly #lifeCycles = new EventStream<AppLifeCycleState>()
  readonly #preferences = memoryPreferences()
  readonly #tokens: { readonly token: string; readonly imToken: string }

  constructor(
    readonly name: string,
    private readonly backEnd: NearBackEnd,
    private readonly clock: Clock,
    private readonly dice: Dice,
    account: Partial<Account> = {},
  ) {
    const accounts = backEnd.sandbox.service(Accounts)
    const person = accounts.create({ nickname: name, ...account })
    this.userId = person.userId
    const session = accounts.signIn(person, `phone of ${name}`)
    const { imToken } = accounts.profile(person.userId, session) as { imToken: string }
    this.#tokens = { token: session.token, imToken }
    this.start()
  }

  /** The app starts, anew or for the first time. */
  start(): void {
    const { clock } = this
    const { token, imToken } = this.#tokens
    const line = new BadLine(this.backEnd, this.dice, clock)
    this.line = line
    const api = new ApiClient(line.http, clock)
    api.configureBaseUrl(nearOrigin)
    api.configureAuthTokenProvider(() => token)
    this.#engines = []
    this.#services = {
      api: new LiveRoomApiGateway(api),
      rtc: new AgoraLiveRoomRtcGateway({
        config: { cachedConfig: { agoraAppId: 'app' } },
        createEngine: async () => {
          const engine = new SilentRtcEngine(`${nearOrigin}/rtc`, line.openSocket, clock)
          this.#engines.push(engine)
          return engine
        },
        clock,
      }),
      ...this.#connectIm(imToken),
      clock,
      gates: { rooms: new LiveRoomOperationGate(clock), chatrooms: new LiveRoomOperationGate(clock) },
      lastEntry: new LastRoomEntry(this.#preferences),
    }
  }

  #connectIm(token: string): Pick<LiveRoomSessionServices, 'im' | 'chatrooms'> {
    const { clock, line } = this
    const im = {
      connectionStatusStream: new EventStream<ImConnectionStatus | undefined>(),
      receivedMessageStream: new EventStream<ImReceivedMessage>(),
    }
    const chatRoomEntryChanges = new EventStream<ImChatRoomEntryChange>()
    const rooms = new ImRooms(clock)
    const noStore = { syncState: async () => ({}), marks: async () => [], takeIn: async () => {} }
    const session = new ImSession(token, {
      openTransport: (owner) =>
        new LocalTransport(token, owner, {
          naviServer: nearOrigin,
          fileServer: '',
          openSocket: line.openSocket,
          clock,
        }),
      clock,
      network: { isOnline: true, onChange: () => () => {} },
      turn: {
        take: async () => {},
        wait: () => new Promise(() => {}),
        end() {},
        isTaken: async () => false,
        isAwaited: async () => false,
        isUsersOwn: true,
      },
      openStore: async () => noStore as unknown as ImStore,
      roomsOf: () => rooms,
      onStatus: (status) => {
        im.connectionStatusStream.emit(status)
        if (status === 'connected') chatRooms.leaveLate()
      },
      onDeliveries: (deliveries) => {
        for (const { message, offline = false } of deliveries)
          im.receivedMessageStream.emit({ message, offline })
      },
      onEntries: (...report) => {
        const change = readEntryChange(...report)
        if (change) chatRoomEntryChanges.emit(change)
      },
    })
    this.#im = session
    const done = async (work: Promise<number>) => {
      const code = await work
      if (code !== 0) throw new Error(`(${code})`)
    }
    const gateway = {
      joinChatRoom: (roomId: string) => done(rooms.join(session.transport, roomId)),
      leaveChatRoom: (roomId: string) => done(rooms.leave(session.transport, roomId)),
      getChatRoomAllEntries: async (roomId: string) => {
        const { code, entries = {} } = await rooms.entriesOf(session.transport, roomId)
        if (code !== 0) throw new Error(`(${code})`)
        return new Map(Object.entries(entries))
      },
    }
    const state = {
      get phase() {
        return session.status === 'connected' ? 'connected' : 'disconnected'
      },
    }
    const chatRooms = new ImChatRooms(
      { gateway } as unknown as ImUserEngine,
      state as ImConnectionState,
      async () => {},
    )
    void session.connect(10_000)
    return {
      im,
      chatrooms: new RongcloudImLiveRoomChatroomGateway({
        chatRoomEntryChanges,
        joinChatRoom: (roomId) => chatRooms.join(roomId),
        leaveChatRoom: (roomId) => chatRooms.leave(roomId),
        getChatRoomAllEntries: (roomId) => chatRooms.allEntries(roomId),
      }),
    }
  }

  enter(roomId: string): void {
    this.leave()
    const args = new LiveRoomRouteArgs({ roomId })
    const users = new UserManager()
    users.user = UserResp.fromJson({ userId: this.userId, token: this.#tokens.token })
    const session = new LiveRoomSessionCoordinator(args, this.#services)
    session.terminations.listen(({ reason }) => {
      if (reason === 'heartbeatRejected') this.lostRoomIds.push(session.state.roomId)
    })
    const room = new LiveRoomShellLogic(args, {
      session,
      media: new MediaSessionCoordinator(),
      floating: new MediaFloatingOverlayService(() => true),
      bannerApi: { fetchBanners: async () => [] },
      users,
      clock: this.clock,
      lifeCycle: { state: 'resumed', onChange: (listener) => this.#lifeCycles.listen(listener) },
      preferences: this.#preferences,
      knownEvents: new RecentKeys(600),
    })
    this.room = room
    room.open()
    // The page goes when the back end has ended the stay.
    room.exit.roomClosedIntents.listen(() => queueMicrotask(() => this.room === room && this.leave()))
  }

  leave(): void {
    const { room } = this
    this.room = undefined
    room?.exit.exitRoom()
    room?.close()
  }

  /** The window loads anew: nothing of it has time to say anything. */
  reload(): void {
    const { faults } = this.line
    this.line.set('cut')
    this.close()
    this.start()
    this.line.faults = faults
  }

  /** The user turns to another app, or comes back. */
  look(state: AppLifeCycleState): void {
    this.#lifeCycles.emit(state)
    if (state === 'resumed') void this.room?.audio.recoverRtcAfterAppResumed()
  }

  close(): void {
    this.leave()
    this.#im.close()
  }

  get isMicrophoneOn(): boolean {
    return this.#engines.some((engine) => engine.isMicrophoneOn)
  }

  /** The numbers of those whom they hear. */
  get heard(): readonly number[] {
    return this.#engines.flatMap((engine) => engine.heard).toSorted((a, b) => a - b)
  }
}
