import { randomUUID } from 'node:crypto'
import { EventStream } from '../../src/lib_base/util/event_stream'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { ImService } from '../im/im_service'
import { RtcChannels } from '../rtc/rtc_channels'
import { memberOf, type Room } from './room'
import { RoomView } from './room_view'
import { settleRooms } from './settle_rooms'

export interface RoomEvent {
  readonly type: string
  /** The line that everybody reads. */
  readonly message?: string
  /** The part of the line that stands out: mostly a name. */
  readonly highlightText?: string
  readonly actorUserId?: string
  readonly targetUserId?: string
  readonly applyId?: string
  readonly payload?: object
}

/** The voice rooms, and the one way to change them. */
export class Rooms {
  readonly opened = new EventStream<Room>()
  /** For tests: the phones hear of a change's outcome before they hear what happened. Nothing promises an order. */
  tellsEntriesFirst = false
  readonly #rooms: Table<Room>
  readonly #roomsOf
  readonly #ownedBy
  readonly #inReview
  readonly #liveliest
  readonly #lastOpened
  readonly #sandbox: Sandbox
  readonly #im: ImService
  readonly #rtc: RtcChannels
  readonly #view: RoomView

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#im = sandbox.service(ImService)
    this.#rtc = sandbox.service(RtcChannels)
    this.#view = sandbox.service(RoomView)
    this.#rooms = sandbox.world.table('voice_rooms')
    this.#roomsOf = this.#rooms.index(({ members }) => members.map(({ userId }) => userId))
    this.#ownedBy = this.#rooms.index(({ ownerUserId }) => ownerUserId)
    this.#inReview = this.#rooms.index(({ reviewStatus }) => reviewStatus)
    const openOnes = ({ isOpen }: Room) => (isOpen ? 'open' : [])
    const byHeat = (a: Room, b: Room) => b.heat - a.heat
    this.#liveliest = this.#rooms.index(openOnes, byHeat)
    this.#lastOpened = this.#rooms.index(
      openOnes,
      (a, b) => (b.openedAt ?? 0) - (a.openedAt ?? 0) || byHeat(a, b),
    )
    if (this.#rooms.isNew) settleRooms(sandbox.service(Accounts), (room) => this.add(room))
    this.#im.rooms.admits = (roomId, userId) => {
      const room = this.find(roomId)
      return !room || memberOf(room, userId) !== undefined
    }
  }

  all(): readonly Room[] {
    return this.#rooms.all()
  }

  find(id: string): Room | undefined {
    return this.#rooms.get(id)
  }

  /** The rooms that somebody is in: one at most, but for a moment while they change rooms. */
  roomsOf(userId: string): readonly Room[] {
    return this.#roomsOf(userId)
  }

  ownedBy(userId: string): readonly Room[] {
    return this.#ownedBy(userId)
  }

  inReview(): readonly Room[] {
    return this.#inReview('PENDING_REVIEW')
  }

  /** The open ones, the liveliest first. */
  liveliest(): readonly Room[] {
    return this.#liveliest('open')
  }

  /** The open ones again, the last that was opened first. */
  lastOpened(): readonly Room[] {
    return this.#lastOpened('open')
  }

  add(fields: Omit<Room, 'id'>): Room {
    const id = String(800_000 + this.#rooms.nextNumber())
    const room = { ...fields, id }
    this.#rooms.set(id, room)
    if (room.isOpen) this.#openChatRoom(room)
    return room
  }

  /** An open room, for somebody who is in it. */
  entered(id: string, userId: string): Room {
    const room = this.#rooms.get(id)
    if (!room) throw new ApiError(404, '房间不存在')
    if (!room.isOpen) throw new ApiError(403, '房间已关播')
    if (!memberOf(room, userId)) throw new ApiError(403, '你不在房间内，请重新进入')
    return room
  }

  /**
   * Changes a room. Its revision rises; everybody in it hears what has happened, and then how the room is now; and
   * whoever has lost the seat, the right to speak or the room isn't heard any more.
   */
  change(id: string, changes: Partial<Omit<Room, 'id' | 'revision'>>, event?: RoomEvent) {
    const before = this.#rooms.get(id)
    if (!before) throw new ApiError(404, '房间不存在')
    if (changes.isOpen && !before.isOpen) this.#openChatRoom({ ...before, ...changes })
    const room = this.#rooms.update(id, { ...changes, revision: before.revision + 1 })
    const writeEntries = () => this.#im.writeRoomEntries(id, this.#view.entries(room, changes))
    if (this.tellsEntriesFirst) writeEntries()
    const told = event && this.tell(room, event)
    if (!this.tellsEntriesFirst) writeEntries()
    this.#silence(before, room)
    if (!room.isOpen) this.#im.rooms.close(id)
    return { room, event: told }
  }

  /** What everybody in the room should hear, although it changes nothing there. */
  tell(room: Room, { message = '', highlightText = '', payload, ...event }: RoomEvent): object {
    const told = {
      eventId: randomUUID(),
      ...event,
      message,
      chatroomId: room.id,
      sessionId: room.sessionId,
      sessionRevision: room.revision,
      createdAtMillis: this.#sandbox.now(),
      payload: { highlightText, ...payload },
    }
    this.#im.sendRoomEvent(room.id, told)
    return told
  }

  /** Tells the phones in all rooms that there is another banner to fetch. */
  tellBannerVersion(version: string): void {
    const entry = JSON.stringify({ position: 'LIVE_ROOM_FLOATING', version })
    for (const { id, isOpen } of this.all()) {
      if (isOpen) this.#im.writeRoomEntries(id, { 'vt-live-room-floating-banner-version': entry })
    }
  }

  #openChatRoom(room: Room): void {
    this.#im.rooms.open(room.id)
    this.#im.writeRoomEntries(room.id, this.#view.entries(room))
    this.opened.emit(room)
  }

  #silence(before: Room, after: Room): void {
    const channel = this.#view.channelOf(after)
    const isMuted = (room: Room, userId: string) =>
      room.seats.some((seat) => seat.userId === userId && seat.isMuted)
    const there = new Set(after.members.map(({ userId }) => userId))
    for (const { userId } of before.members) {
      if (!there.has(userId)) {
        this.#rtc.remove(channel, userId)
        this.#sandbox.world.afterCommit(() => this.#im.rooms.leave(after.id, userId))
      }
    }
    for (const { userId } of before.seats) {
      if (userId === '') continue
      if (!after.seats.some((seat) => seat.userId === userId)) this.#rtc.endPublishing(channel, userId)
      if (isMuted(before, userId) !== isMuted(after, userId)) {
        this.#rtc.setMuted(channel, userId, isMuted(after, userId))
      }
    }
  }
}
