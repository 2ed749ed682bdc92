import { Turns } from '../../../lib_base/util/turns'
import type { Clock } from '../../clock/clock'
import type { ImTransport, ImTransportOwner } from '../engine/im_transport'
import type { RongcloudConnection } from './rongcloud_connection'
import { type KitAnswer, KitNews, type RongcloudKit } from './rongcloud_kit'

/** The wait for a room's entries ends then: a service that keeps none never tells that they have come. */
const entriesLimitMs = 3000

/** Chatrooms, and what everybody in them shares. */
export class RongcloudRooms implements Pick<ImTransport, 'join' | 'leave' | 'entries'> {
  /** The rooms that the kit is in. Until a room's entries have come, the kit gives none. */
  readonly #rooms = new Map<string, KitNews>()
  /** The rooms that the user wants to be in. What got no answer is asked again, and they may have left by then. */
  readonly #wanted = new Set<string>()
  readonly #turns = new Map<string, Turns>()

  constructor(
    private readonly connection: RongcloudConnection,
    private readonly onEntries: ImTransportOwner['onEntries'],
    private readonly onLost: ImTransportOwner['onRoomsLost'],
    private readonly clock: Clock,
  ) {}

  listen(kit: RongcloudKit): void {
    const { UPDATE, DELETE } = kit.ChatroomEntryType
    kit.addEventListener(kit.Events.CHATROOM, (news) => {
      const { entriesSynced = '', updatedEntries = [], chatroomDestroyed, rejoinedRoom } = news
      const isRefused = rejoinedRoom !== undefined && 'errorCode' in rejoinedRoom
      const lostRoom = isRefused ? rejoinedRoom.chatroomId : chatroomDestroyed
      // The kit may still take itself to be in a room that it couldn't enter again.
      if (lostRoom) void this.#ask(lostRoom, (kit) => this.#quit(kit, lostRoom)).then(this.onLost)
      this.#rooms.get(entriesSynced)?.note()
      for (const roomId of new Set(updatedEntries.map(({ chatroomId }) => chatroomId))) {
        for (const kind of [DELETE, UPDATE]) {
          const some = updatedEntries.filter(({ chatroomId, type }) => chatroomId === roomId && type === kind)
          const entries = Object.fromEntries(some.map(({ key, value }) => [key, value]))
          if (some.length > 0) this.onEntries(kind === UPDATE ? 'update' : 'remove', roomId, entries)
        }
      }
    })
  }

  /** The kit has left all rooms. */
  forget(): void {
    this.#rooms.clear()
  }

  join: ImTransport['join'] = async (roomId, limitMs) => {
    this.#wanted.add(roomId)
    const request = async (kit: RongcloudKit) => {
      if (!this.#wanted.has(roomId)) return { code: 0 }
      if (!this.#rooms.has(roomId)) this.#rooms.set(roomId, new KitNews(this.clock, entriesLimitMs))
      // Without earlier messages, of which 0 would bring ten.
      const answer = await kit.joinExistChatRoom(roomId, { count: -1 })
      if (answer.code !== 0) this.#rooms.delete(roomId)
      return answer
    }
    return (await this.#ask(roomId, request, limitMs)).code
  }

  leave: ImTransport['leave'] = async (roomId, limitMs) => {
    this.#wanted.delete(roomId)
    const request = async (kit: RongcloudKit) =>
      this.#wanted.has(roomId) ? { code: 0 } : this.#quit(kit, roomId)
    return (await this.#ask(roomId, request, limitMs)).code
  }

  #quit(kit: RongcloudKit, roomId: string) {
    this.#rooms.delete(roomId)
    return kit.quitChatRoom(roomId)
  }

  /** One after another: a kit that is told to leave a room while it still enters it does nothing, and stays. */
  #ask<T>(roomId: string, request: (kit: RongcloudKit) => Promise<KitAnswer<T>>, limitMs?: number) {
    const turns = this.#turns.get(roomId) ?? new Turns()
    this.#turns.set(roomId, turns)
    return this.connection.ask((kit) => turns.run(() => request(kit)), { limitMs })
  }

  entries: ImTransport['entries'] = async (roomId, limitMs) => {
    const request = async (kit: RongcloudKit) => {
      await this.#rooms.get(roomId)?.wait()
      return kit.getAllChatRoomEntries(roomId)
    }
    const { code, data } = await this.connection.ask(request, { limitMs })
    return { code, entries: data }
  }
}
