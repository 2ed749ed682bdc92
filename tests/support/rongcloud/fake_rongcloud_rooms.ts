/*
 * Keeps the chatrooms this page is in, each with a copy of its entries and two pullers, one for
 * messages and one for entries. After join has started them, a push reaches hear, which only rings
 * the right puller; the pull then fetches the news and hands it to the listener. Losing the line
 * stops the pullers but keeps the rooms, so that onConnected can enter them again, while a final
 * disconnect clears them. Whether a room is still in #rooms also decides if its messages are
 * passed on.
 */
import type { EventListeners, Events } from '@rongcloud/imlib-next'
import type { Clock } from '../../../src/platform/clock/clock'
import type { FakeRongcloudConnection, Frame } from './fake_rongcloud_connection'
import { FakeRongcloudPuller } from './fake_rongcloud_puller'
import type { RongcloudMessage } from './rongcloud_content'

type RoomNews = Parameters<EventListeners[Events.CHATROOM]>[0]

/**
 * These two have to match ChatroomEntryType in the kit, by which the app tells them apart.
 */
const updated = 1
const deleted = 2
/** With these the kit gives a room up. Any other refusal leaves it there, without news. */
const gone = [23409, 23410]

interface Room {
  /**
   * The same map that the entries puller fills, so readers see its latest state without asking the
   * service.
   */
  readonly entries: Map<string, string>
  readonly pullers: readonly [messages: FakeRongcloudPuller, entries: FakeRongcloudPuller]
}

export interface FakeRongcloudRoomsListener {
  onMessages(messages: readonly RongcloudMessage[]): void
  onRoomNews(news: RoomNews): void
}

/** Chatrooms in RongCloud's kit. It goes back into them by itself when it has lost the connection. */
export class FakeRongcloudRooms {
  readonly #rooms = new Map<string, Room>()
  /** What is still pulled every now and then of rooms that the service has closed. */
  #forgotten: readonly Room[] = []

  constructor(
    private readonly connection: FakeRongcloudConnection,
    private readonly clock: Clock,
    private readonly listener: FakeRongcloudRoomsListener,
  ) {}

  async join(roomId: string, count: number): Promise<number> {
    const { code } = await this.connection.ask('join', { roomId })
    // Checked after the wait: of two joins at once, only the first to return opens the room, so no
    // second pair of pullers runs. For a room already joined, count has no effect.
    if (code === 0 && !this.#rooms.has(roomId)) {
      const room = this.#open(roomId, count)
      this.#rooms.set(roomId, room)
      for (const puller of room.pullers) {
        // Has to precede start, whose first pull goes out at once. It makes that pull ask since 0,
        // to which the service answers with the latest messages and the whole of the entries;
        // otherwise it would ask since -1.
        puller.begin()
        puller.start()
      }
    }
    return code
  }

  /** The service hears nothing of a room that the kit doesn't take itself to be in. */
  async quit(roomId: string): Promise<number> {
    if (!this.#rooms.has(roomId)) return 0
    // Left before the service is asked, so pushes during the wait are ignored, and the room is
    // gone here even if the request fails.
    this.#close(roomId)
    return (await this.connection.ask('exit', { roomId })).code
  }

  async entries(roomId: string): Promise<{ readonly code: number; readonly data?: Record<string, string> }> {
    const room = this.#rooms.get(roomId)
    if (room) return { code: 0, data: Object.fromEntries(room.entries) }
    const { code, list = [] } = await this.connection.ask('roomEntries', { roomId, since: 0 })
    return { code, data: Object.fromEntries(list) }
  }

  onConnected(isBack: boolean): void {
    // After a new connection there is nothing to enter, since onDisconnected has emptied the
    // rooms.
    if (isBack) for (const [roomId, room] of this.#rooms) void this.#enterAgain(roomId, room)
  }

  onSuspended(): void {
    // Stopped and not reset: the pullers keep their time, and after coming back they go on from
    // there.
    for (const { pullers } of this.#rooms.values()) for (const puller of pullers) puller.stop()
  }

  onDisconnected(): void {
    for (const { pullers } of [...this.#rooms.values(), ...this.#forgotten])
      for (const puller of pullers) puller.stop()
    this.#rooms.clear()
    this.#forgotten = []
  }

  hear({ push, roomId, time }: Frame): void {
    const room = this.#rooms.get(roomId)
    if (!room) return
    const [messages, entries] = room.pullers
    if (push === 'roomMessage') messages.ring(time)
    if (push === 'roomEntries') entries.ring(time)
    if (push === 'destroyed') {
      this.#rooms.delete(roomId)
      // Its pullers are not stopped here; onDisconnected does that, which is why the room has to
      // be remembered.
      this.#forgotten = [...this.#forgotten, room]
      this.listener.onRoomNews({ chatroomDestroyed: roomId })
    }
    // The app gets no event for this, unlike for a destroyed room.
    if (push === 'blocked') this.#close(roomId)
  }

  #open(roomId: string, count: number): Room {
    const entries = new Map<string, string>()
    let isSynced = false
    const pullMessages = async (since: number) => {
      const { code, list = [], time } = await this.connection.ask('roomMessages', { roomId, since, count })
      if (code !== 0) return undefined
      // What comes for a room that was left meanwhile goes nowhere.
      if (list.length > 0 && this.#rooms.has(roomId)) this.listener.onMessages(list)
      return { time }
    }
    const pullEntries = async (since: number) => {
      const answer = await this.connection.ask('roomEntries', { roomId, since })
      if (answer.code !== 0) return undefined
      const { time, isWhole } = answer
      const list: readonly (readonly [key: string, value: string | null])[] = answer.list
      // A whole answer doesn't name what is gone, so the known keys are first put down as null and
      // the list then overrides them. With a and b known and only b in the list, a is deleted and
      // b is set.
      const before = isWhole ? [...entries].map(([key]) => [key, null] as const) : []
      const changes = new Map([...before, ...list])
      for (const [key, value] of changes) {
        if (value === null) entries.delete(key)
        else entries.set(key, value)
      }
      // Told once for each opened room, after the map is filled, so a listener that asks for the
      // entries gets them complete.
      if (!isSynced) this.listener.onRoomNews({ entriesSynced: roomId })
      isSynced = true
      const updatedEntries = [...changes].map(([key, value]) => ({
        chatroomId: roomId,
        key,
        value: value ?? '',
        type: value === null ? deleted : updated,
        timestamp: time,
      }))
      if (updatedEntries.length > 0) this.listener.onRoomNews({ updatedEntries })
      return { time }
    }
    const puller = (pull: (since: number) => Promise<{ time: number } | undefined>) =>
      new FakeRongcloudPuller(this.clock, pull)
    return { entries, pullers: [puller(pullMessages), puller(pullEntries)] }
  }

  #close(roomId: string): void {
    // Before the deletion, which drops the only way to reach the pullers from here.
    for (const puller of this.#rooms.get(roomId)?.pullers ?? []) puller.stop()
    this.#rooms.delete(roomId)
  }

  async #enterAgain(roomId: string, { pullers }: Room): Promise<void> {
    const { code } = await this.connection.ask('join', { roomId })
    if (code === 0) {
      for (const puller of pullers) {
        // A puller that still has its timer ignores start; stopping it first makes sure of a pull
        // right away.
        puller.stop()
        puller.start()
      }
      this.listener.onRoomNews({ rejoinedRoom: { chatroomId: roomId, count: -1 } as never })
      return
    }
    // With other codes, such as -1 for a timeout, the room stays and is tried again the next time
    // the connection comes back.
    if (gone.includes(code)) this.#rooms.delete(roomId)
    this.listener.onRoomNews({ rejoinedRoom: { chatroomId: roomId, errorCode: code } })
  }
}
