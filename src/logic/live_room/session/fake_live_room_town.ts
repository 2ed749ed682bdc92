import { LostAnswer } from '../../../lib_base/net/api_result'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { EventStream } from '../../../lib_base/util/event_stream'
import type { ImChatRoomEntryChange } from '../../../model/im/im_session'
import { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import {
  LiveRoomCommandResp,
  LiveRoomHeartbeatResp,
  LiveRoomRtcTokenPayload,
} from '../../../model/live_room/session/live_room_replies'
import { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { ImConnectionStatus } from '../../../platform/im/im_sdk'
import { FakeRtc, type FakeRtcEngine } from '../../../platform/rtc/fake_rtc'
import { AgoraLiveRoomRtcGateway } from '../../../service/live_room/agora_live_room_rtc_gateway'
import type { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import type { LiveRoomChatroomGateway } from '../../../service/live_room/live_room_chatroom_gateway'
import { LiveRoomOperationGate } from '../../../service/live_room/live_room_operation_gate'
import { LiveRoomSessionCoordinator } from './live_room_session_coordinator'
import type { LiveRoomSessionServices } from './live_room_session_services'

interface Seat {
  readonly userId: string
  readonly isMuted: boolean
}

/** A room of the back end, which one phone visits as "me". */
interface Room {
  readonly id: string
  revision: number
  isMeInside: boolean
  /** What has become of the user's application; empty without one. */
  myApplication: string
  seats: readonly Seat[]
  /** Tokens up to this number give no right to speak any more. */
  silencedUpTo: number
}

const nobody: Seat = { userId: '', isMuted: false }
const rtcUserIdOf = (userId: string) => (userId === 'me' ? '7' : userId && '8')

/** For tests: a back end with rooms, chatrooms and sound, as slow and unreliable as the test says. */
export class LiveRoomTown {
  readonly clock = new FakeClock()
  delayMs = (): number => 0
  /** Why the back end refuses the call, or what becomes of its answer. */
  trouble = (_call: string): Error | undefined => undefined
  tellsEntriesFirst = false
  readonly calls: string[] = []
  readonly chatrooms = new Set<string>()
  readonly entryChanges = new EventStream<ImChatRoomEntryChange>()
  readonly connectionStatusStream = new EventStream<ImConnectionStatus | undefined>()
  readonly #rooms = new Map<string, Room>()
  readonly #engines: FakeRtcEngine[] = []
  readonly #rtc = new FakeRtc(this.clock, () => this.delayMs())
  #serial = 0
  /** The IM service keeps the order. */
  #lastNewsAt = 0
  /** What the room's page does about an event that is about the user. */
  onEventAboutMe = (_rtcGrantRequired: boolean): void => {}

  readonly services: LiveRoomSessionServices = {
    clock: this.clock,
    gates: {
      rooms: new LiveRoomOperationGate(this.clock),
      chatrooms: new LiveRoomOperationGate(this.clock),
    },
    api: this.#api() as unknown as LiveRoomApiGateway,
    chatrooms: this.#chatroomGateway() as LiveRoomChatroomGateway,
    rtc: new AgoraLiveRoomRtcGateway({
      config: { cachedConfig: { agoraAppId: 'app' } },
      clock: this.clock,
      createEngine: async () => {
        const engine = await this.#rtc.create()
        this.#engines.push(engine)
        return engine
      },
    }),
    im: { connectionStatusStream: this.connectionStatusStream, receivedMessageStream: new EventStream() },
  }

  open(services = this.services): LiveRoomSessionCoordinator {
    return new LiveRoomSessionCoordinator(new LiveRoomRouteArgs({ roomId: 'a' }), services)
  }

  roomOf(id: string): Room {
    const room = this.#rooms.get(id) ?? {
      id,
      revision: 1,
      isMeInside: false,
      myApplication: '',
      seats: [{ userId: 'host', isMuted: false }, ...Array.from({ length: 10 }, () => nobody)],
      silencedUpTo: 0,
    }
    this.#rooms.set(id, room)
    return room
  }

  /** What the page knows of a room before entering it. */
  previewOf = (id: string) => this.#snapshot(this.roomOf(id)).room

  /** A moderator, or the user's own command, puts "me" on a seat, or off it with -1. */
  seatMe(roomId: string, seatIndex: number, isMuted = false): void {
    const room = this.roomOf(roomId)
    if (!room.isMeInside) return
    const others = room.seats.map((seat) => (seat.userId === 'me' ? nobody : seat))
    room.seats = others.map((seat, at) => (at === seatIndex ? { userId: 'me', isMuted } : seat))
    if (seatIndex >= 0) room.myApplication = ''
    this.#tell(room)
  }

  /** Something happens that has nothing to do with the user. */
  stir(roomId: string): void {
    this.#tell(this.roomOf(roomId), { isAboutMe: false })
  }

  /** Where the back end has the user. */
  get whereabouts(): readonly string[] {
    return [
      ...[...this.#rooms.values()].filter(({ isMeInside }) => isMeInside).map(({ id }) => `room ${id}`),
      ...[...this.chatrooms].map((id) => `chatroom ${id}`),
      ...this.#engines.flatMap(({ channelId }) => channelId ?? []),
      ...(this.isMicrophoneOn ? ['microphone'] : []),
    ]
  }

  get isMicrophoneOn(): boolean {
    return this.#engines.some((engine) => engine.isMicrophoneOn)
  }

  /** The phone plays a room's sound for everybody around. */
  get isLoud(): boolean {
    return this.#engines.some(({ channelId, isLoud }) => channelId !== undefined && isLoud)
  }

  isMeHeardIn(roomId: string): boolean {
    const { silencedUpTo, seats } = this.roomOf(roomId)
    return this.#engines.some(({ isMicrophoneOn, channelId, token }) => {
      const { serial, mayPublish } = JSON.parse(token || '{}')
      const isMuted = seats.find(({ userId }) => userId === 'me')?.isMuted
      return (
        channelId === `sound ${roomId}` && isMicrophoneOn && mayPublish && serial > silencedUpTo && !isMuted
      )
    })
  }

  #tell(room: Room, { isAboutMe = true } = {}): void {
    room.revision++
    if (!room.seats.some(({ userId }) => userId === 'me')) room.silencedUpTo = this.#serial
    const entries = new Map(Object.entries(this.#entries(room)))
    const tellEntries = () => this.tellEntries(room.id, entries)
    const isSeated = this.#self(room).seatIndex !== undefined
    const tellEvent = () => isAboutMe && this.chatrooms.has(room.id) && this.onEventAboutMe(isSeated)
    const news = this.tellsEntriesFirst ? [tellEntries, tellEvent] : [tellEvent, tellEntries]
    for (const tell of news) {
      this.#lastNewsAt = Math.max(this.#lastNewsAt, this.clock.now() + this.delayMs())
      this.clock.after(this.#lastNewsAt - this.clock.now(), tell)
    }
  }

  /** The room as it is now, when no other moment is given. */
  tellEntries(roomId: string, entries = new Map(Object.entries(this.#entries(this.roomOf(roomId))))): void {
    if (this.chatrooms.has(roomId)) this.entryChanges.emit({ operationType: 'update', roomId, entries })
  }

  #entries(room: Room): Record<string, string> {
    const head = { roomId: room.id, rtcRoomId: `sound ${room.id}`, sessionRevision: room.revision }
    return { 'vt-room': JSON.stringify(head), 'vt-seats': JSON.stringify(this.#seats(room)) }
  }

  #seats = (room: Room) =>
    room.seats.map(({ userId, isMuted }, seatIndex) => ({
      seatIndex,
      userId,
      rtcUserId: rtcUserIdOf(userId),
      status: userId === '' ? 'idle' : isMuted ? 'muted' : 'occupied',
    }))

  #self(room: Room) {
    const seatIndex = room.seats.findIndex(({ userId }) => userId === 'me')
    if (seatIndex >= 0) return { role: 'speaker', seatIndex }
    return { role: 'audience', micApplyStatus: room.myApplication }
  }

  #token(room: Room) {
    const mayPublish = this.#self(room).seatIndex !== undefined
    return {
      rtcUserId: '7',
      agoraUid: 7,
      agoraChannelId: `sound ${room.id}`,
      agoraRtcToken: JSON.stringify({ serial: ++this.#serial, mayPublish }),
      publishAudioAllowed: mayPublish,
    }
  }

  #snapshot(room: Room): LiveRoomSessionSnapshot {
    const [hostSeat, ...seats] = this.#seats(room)
    const { role, seatIndex, micApplyStatus } = this.#self(room)
    const json = {
      ...this.#token(room),
      roomId: room.id,
      rtcRoomId: `sound ${room.id}`,
      sessionId: `session ${room.id}`,
      sessionRevision: room.revision,
      selfUserId: 'me',
      selfRole: role,
      selfSeatIndex: seatIndex,
      selfMicApplyStatus: micApplyStatus,
      room: { roomId: room.id, hostSeat, seats, header: { visitorAvatars: ['face'] } },
    }
    return LiveRoomSessionSnapshot.fromJson(json, room.id, 'audio11Seat')
  }

  #wait = () => new Promise<void>((done) => void this.clock.after(this.delayMs(), done))

  /** A refusal changes nothing; anything else has happened by the time that the answer is lost. */
  async #answer<T>(call: string, roomId: string, run: (room: Room) => T): Promise<T> {
    this.calls.push(`${call} ${roomId}`)
    const trouble = this.trouble(call)
    await this.#wait()
    if (trouble && !(trouble instanceof LostAnswer)) throw trouble
    const answer = run(this.roomOf(roomId))
    await this.#wait()
    if (trouble) throw trouble
    return answer
  }

  #api() {
    const command = (name: string, seatOf: (request: { seatIndex?: number }) => number) => {
      return (roomId: string, request: { seatIndex?: number }) =>
        this.#answer(name, roomId, (room) => {
          room.myApplication = name === 'apply' ? 'PENDING' : ''
          this.seatMe(roomId, seatOf(request))
          const { rtcRoomId, sessionRevision } = JSON.parse(this.#entries(room)['vt-room']!)
          return LiveRoomCommandResp.parse({
            roomId,
            sessionRevision,
            roomPatch: { roomId, rtcRoomId, sessionRevision },
            seatPatch: this.#seats(room),
            selfDelta: { userId: 'me', ...this.#self(room) },
            rtcGrant: { roomId, ...this.#token(room) },
          })
        })
    }
    return {
      joinRoom: (roomId: string) =>
        this.#answer('join', roomId, (room) => {
          room.isMeInside = true
          return this.#snapshot(room)
        }),
      leaveRoom: (roomId: string) =>
        this.#answer('leave', roomId, (room) => {
          room.myApplication = ''
          this.seatMe(roomId, -1)
          room.isMeInside = false
        }),
      fetchSnapshot: (roomId: string) => this.#answer('look', roomId, (room) => this.#snapshot(room)),
      fetchRtcToken: (roomId: string) =>
        this.#answer('token', roomId, (room) => LiveRoomRtcTokenPayload.of(this.#token(room), roomId)),
      heartbeat: (roomId: string, { sessionRevision }: { sessionRevision: string }) =>
        this.#answer('beat', roomId, (room) =>
          LiveRoomHeartbeatResp.fromJson({
            sessionRevision: room.revision,
            requiresSnapshotRefresh: !(Number(sessionRevision) >= room.revision),
            requiresLeave: !room.isMeInside,
            terminationReason: 'KICKED',
          }),
        ),
      upSeat: command('up', ({ seatIndex = 1 }) => seatIndex),
      downSeat: command('down', () => -1),
      applyMic: command('apply', () => -1),
      cancelMicApply: command('cancel', () => -1),
    }
  }

  #chatroomGateway(): Pick<LiveRoomChatroomGateway, keyof LiveRoomChatroomGateway> {
    return {
      join: async (chatroomId) => {
        await this.#wait()
        if (!this.roomOf(chatroomId).isMeInside) throw new Error('加入聊天室失败(404)')
        this.chatrooms.add(chatroomId)
        await this.#wait()
      },
      leave: async (chatroomId) => {
        await this.#wait()
        this.chatrooms.delete(chatroomId)
        await this.#wait()
      },
      getAllEntries: async (chatroomId) => {
        await this.#wait()
        const entries = new Map(Object.entries(this.#entries(this.roomOf(chatroomId))))
        await this.#wait()
        return entries
      },
      entryChanges: this.entryChanges,
    }
  }
}
