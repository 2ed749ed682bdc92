import { EventStream } from '../../src/lib_base/util/event_stream'
import { Accounts } from '../accounts/accounts'
import { ApiError, type Session } from '../core/api'
import { firstFew } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Decorations } from '../decorations/decorations'
import { ImService } from '../im/im_service'
import { memberOf, type Room, withoutMember } from './room'
import { RoomView } from './room_view'
import { Rooms } from './rooms'

/** How many seconds a phone may be silent. It sends a heartbeat every 15, in the background every 60. */
const SILENCE_LIMIT = 90
const CHECK_SECONDS = 5
const GREETING_LIMIT_MS = 3_000
const SWITCH_ROOMS = 6

export type GoneReason = 'KICKED' | 'BLACKLISTED' | 'HEARTBEAT_KICK'

/** Who comes into a room, stays there by heartbeats, and goes. */
export class Stays {
  /** Somebody has come into a room, and hears what is said there. */
  readonly entered = new EventStream<{ readonly roomId: string; readonly userId: string }>()
  readonly #sandbox: Sandbox
  readonly #rooms: Rooms
  readonly #view: RoomView
  readonly #accounts: Accounts
  readonly #decorations: Decorations
  readonly #im: ImService
  /** The rooms that somebody has been in, the newest first. */
  readonly #visits: Table<readonly string[]>
  /** Seconds since a phone was last heard of, counted, so that a sandbox that stood still drops nobody. */
  readonly #silence = new Map<string, number>()
  /** Where users have come last, until their phones are in the chatroom. */
  readonly #arrivals = new Map<string, { roomId: string; at: number; isBack?: true; isGreeted?: true }>()
  /** Why somebody is no longer in a room, for a phone that still believes to be. */
  readonly #gone = new Map<string, GoneReason>()

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#rooms = sandbox.service(Rooms)
    this.#view = sandbox.service(RoomView)
    this.#accounts = sandbox.service(Accounts)
    this.#decorations = sandbox.service(Decorations)
    this.#im = sandbox.service(ImService)
    this.#visits = sandbox.world.table('room_visits')
    this.#accounts.changed.listen(({ userId, endedSession }) => {
      if (!endedSession) return
      for (const room of this.#rooms.roomsOf(userId))
        if (memberOf(room, userId)?.deviceId === endedSession.deviceId) this.leave(room.id, userId)
    })
    sandbox.every(200, () => this.#greet())
    sandbox.every(CHECK_SECONDS * 1000, () => this.dropSilent(CHECK_SECONDS))
  }

  /** Lets somebody in. Who comes again, such as after a reload, has their seat still. */
  join(roomId: string, { userId, deviceId }: Session): object {
    const room = this.#seen(roomId, userId)
    if (!room.isOpen) throw new ApiError(403, '房间已关播')
    this.#gone.delete(keyOf(roomId, userId))
    this.#silence.set(keyOf(roomId, userId), 0)
    const visits = this.#visits.get(userId) ?? []
    this.#visits.set(userId, [roomId, ...visits.filter((id) => id !== roomId)].slice(0, 20))
    this.#enter(room, userId, deviceId)
    return this.look(roomId, userId)
  }

  /** The room as somebody sees it, from inside or from the door. */
  look(roomId: string, userId: string): object {
    return this.#view.snapshot(this.#seen(roomId, userId), userId, this.#switchPanel(roomId, userId))
  }

  #seen(roomId: string, userId: string): Room {
    const room = this.#rooms.find(roomId)
    if (!room) throw new ApiError(404, '房间不存在')
    if (!room.isOpen && room.ownerUserId !== userId) throw new ApiError(403, '房间已关播')
    if (room.bannedUserIds.includes(userId)) throw new ApiError(403, '你已被限制进入该房间')
    return room
  }

  leave(roomId: string, userId: string): void {
    const room = this.#rooms.find(roomId)
    if (!room || !memberOf(room, userId)) return
    const name = this.#accounts.find(userId)?.nickname ?? ''
    const event = {
      type: 'LEAVE_ROOM',
      actorUserId: userId,
      message: `${name} 离开了房间`,
      highlightText: name,
    }
    this.#rooms.change(roomId, withoutMember(room, userId), event)
  }

  /** Somebody was put out. Their phone learns it from the event, or else from its next heartbeat. */
  remember(roomId: string, userId: string, reason: GoneReason): void {
    this.#gone.set(keyOf(roomId, userId), reason)
  }

  beat(roomId: string, userId: string, sessionId: string, revision: string): object {
    const room = this.#rooms.find(roomId)
    if (!room) throw new ApiError(404, '房间不存在')
    const isHere = room.isOpen && room.sessionId === sessionId && memberOf(room, userId) !== undefined
    if (isHere) this.#silence.set(keyOf(roomId, userId), 0)
    const reason = this.#gone.get(keyOf(roomId, userId)) ?? 'SESSION_ENDED'
    return {
      roomId,
      chatroomId: roomId,
      serverTimeMillis: this.#sandbox.now(),
      heartbeatIntervalSeconds: 15,
      roomStatus: room.isOpen ? 'ACTIVE' : 'CLOSED',
      sessionRevision: String(room.revision),
      // While a phone shows a change of its own, its revision is no plain number, and it gets the room anew.
      requiresSnapshotRefresh: isHere && !(/^\d+$/.test(revision) && Number(revision) >= room.revision),
      requiresLeave: !isHere,
      terminationReason: isHere ? '' : reason,
    }
  }

  #enter(room: Room, userId: string, deviceId: string): void {
    const known = memberOf(room, userId)
    const arrival = { roomId: room.id, at: this.#sandbox.now() }
    if (known?.deviceId === deviceId) {
      // They may have been on the way elsewhere, and come back.
      if (this.#arrivals.get(userId)?.roomId !== room.id)
        this.#arrivals.set(userId, { ...arrival, isBack: true, isGreeted: true })
      return
    }
    // Who has sat there since the beginning comes in like anybody else once they have a phone.
    const others = withoutMember(room, userId)
    this.#rooms.change(room.id, { ...others, members: [...others.members, { userId, deviceId }] })
    this.#arrivals.set(userId, arrival)
  }

  /**
   * Greets who comes as soon as their phone is in the chatroom, so that they hear it themselves, or else
   * after a while. They leave their earlier room only when their phone is in the new chatroom, however late:
   * who turns back at the door of a slow room is still in the old one.
   */
  #greet(): void {
    for (const [userId, arrival] of this.#arrivals) {
      const { roomId, at, isBack, isGreeted } = arrival
      const room = this.#rooms.find(roomId)
      const isHere = room !== undefined && memberOf(room, userId) !== undefined
      const isListening = this.#im.rooms.members(roomId).has(userId)
      if (!isHere || isListening) this.#arrivals.delete(userId)
      if (!isHere) continue
      if (isListening) {
        this.#leaveOthers(roomId, userId)
        if (!isBack) this.entered.emit({ roomId, userId })
      } else if (this.#sandbox.now() - at < GREETING_LIMIT_MS) continue
      if (isGreeted) continue
      arrival.isGreeted = true
      const name = this.#accounts.find(userId)?.nickname ?? ''
      this.#rooms.tell(room, {
        type: 'JOIN_ROOM',
        actorUserId: userId,
        message: `欢迎 ${name} 进入房间`,
        highlightText: name,
        payload: {
          entryBanner: this.#decorations.wornLook(userId, 'ENTRY_BANNER'),
          mount: this.#decorations.wornLook(userId, 'MOUNT'),
        },
      })
    }
  }

  #leaveOthers(roomId: string, userId: string): void {
    for (const { id } of this.#rooms.roomsOf(userId)) if (id !== roomId) this.leave(id, userId)
  }

  /** Puts out whose phone is silent for too long. So many seconds have passed since the last look. */
  dropSilent(seconds: number): void {
    for (const room of this.#rooms.all()) {
      for (const { userId, deviceId } of room.members) {
        if (deviceId === '') continue
        const key = keyOf(room.id, userId)
        const silence = (this.#silence.get(key) ?? 0) + seconds
        this.#silence.set(key, silence)
        if (silence <= SILENCE_LIMIT) continue
        this.#silence.delete(key)
        this.remember(room.id, userId, 'HEARTBEAT_KICK')
        const event = { type: 'HEARTBEAT_KICK', targetUserId: userId }
        this.#rooms.change(room.id, withoutMember(this.#rooms.find(room.id) ?? room, userId), event)
      }
    }
  }

  /** Where one could go from here. */
  #switchPanel(roomId: string, userId: string): object {
    const recent = (this.#visits.get(userId) ?? []).flatMap((id) => this.#rooms.find(id) ?? [])
    const isOther = ({ id }: Room) => id !== roomId && !recent.some((room) => room.id === id)
    const canEnter = ({ isOpen, bannedUserIds }: Room) => isOpen && !bannedUserIds.includes(userId)
    const show = (rooms: readonly Room[]) => rooms.map((room) => this.#view.card(room))
    return {
      recentRooms: show(firstFew(recent, SWITCH_ROOMS, canEnter)),
      recommendedRooms: show(
        firstFew(this.#rooms.liveliest(), SWITCH_ROOMS, (room) => isOther(room) && canEnter(room)),
      ),
      currentRoomId: roomId,
    }
  }
}

const keyOf = (roomId: string, userId: string) => `${roomId}:${userId}`
