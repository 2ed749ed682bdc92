/*
 * Puts a log with times behind the sandbox's chatrooms and answers the kits from it. The
 * constructor replaces four functions of the sandbox with wrappers, so that events, entries,
 * leaving and closing also lead to rings. An event or a change of entries is logged after the
 * commit and rung to the room's members, whose kits then ask through answer for what came after
 * the time they have. This relies on #time never giving the same time twice.
 */
import { randomUUID } from 'node:crypto'
import type { Sandbox } from '../../../sandbox/core/sandbox'
import type { ChatRooms } from '../../../sandbox/im/chat_rooms'
import { ImService } from '../../../sandbox/im/im_service'
import { SYSTEM } from '../../../sandbox/im/message'
import type { Ring, RongcloudRequest } from './rongcloud_chats'
import { places, type RongcloudMessage } from './rongcloud_content'

/**
 * The kit gives a room up on kicked and noRoom, so these numbers have to agree with its own list.
 */
const codes = { notInRoom: 23406, kicked: 23409, noRoom: 23410 }

/** What has happened in a room, for who asks from some time on. */
interface Log {
  /**
   * Answers a pull from an empty log with a time above 0, so the next one asks for what is new and
   * not for the latest again.
   */
  readonly begunAt: number
  readonly messages: RongcloudMessage[]
  /** By their keys. Null for what is gone. */
  readonly entries: Map<string, { readonly value: string | null; readonly time: number }>
}

/** Chatrooms as RongCloud's service runs them: it tells that there is something new, and the kits pull it. */
export class RongcloudChatrooms {
  readonly #rooms: ChatRooms
  readonly #logs = new Map<string, Log>()
  readonly #leave: ChatRooms['leave']
  #lastTime = 0

  constructor(
    sandbox: Sandbox,
    /** Who is put out of a voice room is kept out of its chatroom as well. */
    private readonly blocks: boolean,
    private readonly now: () => number,
    private readonly ring: Ring,
  ) {
    const im = sandbox.service(ImService)
    const { rooms } = im
    this.#rooms = rooms
    // Bound before it is replaced below, or the wrapper would call itself. Exit needs this one as
    // well, as the wrapper does nothing unless blocks is set.
    this.#leave = rooms.leave.bind(rooms)
    const [say, write, close] = [
      im.sendRoomEvent.bind(im),
      im.writeRoomEntries.bind(im),
      rooms.close.bind(rooms),
    ]
    im.sendRoomEvent = (roomId, event) => {
      say(roomId, event)
      sandbox.world.afterCommit(() => this.#say(roomId, event))
    }
    im.writeRoomEntries = (roomId, changes) => {
      write(roomId, changes)
      sandbox.world.afterCommit(() => this.#write(roomId, changes))
    }
    rooms.leave = (roomId, userId) => {
      if (!blocks || !rooms.members(roomId).has(userId)) return
      this.#leave(roomId, userId)
      // Rung to the user directly, who is no longer among the members that #ring goes through.
      ring(userId, { push: 'blocked', roomId })
    }
    rooms.close = (roomId) => {
      // Copied before closing, because the rings go out only after it.
      const members = [...rooms.members(roomId)]
      close(roomId)
      sandbox.world.afterCommit(() => {
        this.#logs.delete(roomId)
        for (const userId of members) ring(userId, { push: 'destroyed', roomId })
      })
    }
  }

  #time(): number {
    // Strictly rising, even if the clock stands still or goes back: for 1000, 1000 and 990 it
    // gives 1000, 1001 and 1002. With equal times, a pull that asks for later ones could miss a
    // message.
    this.#lastTime = Math.max(this.#lastTime + 1, this.now())
    return this.#lastTime
  }

  #ring(roomId: string, frame: object): void {
    for (const userId of this.#rooms.members(roomId)) this.ring(userId, frame)
  }

  #logOf(roomId: string): Log {
    const log = this.#logs.get(roomId) ?? { begunAt: this.#time(), messages: [], entries: new Map() }
    this.#logs.set(roomId, log)
    return log
  }

  #say(roomId: string, event: object): void {
    const time = this.#time()
    // A copy, as if it had gone over the wire: later changes to the event don't reach the log.
    const content = JSON.parse(JSON.stringify(event))
    const about = {
      uid: randomUUID(),
      from: SYSTEM,
      to: roomId,
      place: places.chatroom,
      type: 'VT:LiveRoomEvent',
    }
    this.#logOf(roomId).messages.push({ ...about, time, content })
    this.#ring(roomId, { push: 'roomMessage', roomId, time })
  }

  #write(roomId: string, changes: Readonly<Record<string, string | null>>): void {
    // One time for the whole write, so a pull gets its changes together.
    const time = this.#time()
    const { entries } = this.#logOf(roomId)
    for (const [key, value] of Object.entries(changes)) entries.set(key, { value, time })
    this.#ring(roomId, { push: 'roomEntries', roomId, time })
  }

  /**
   * Undefined means that the request is not one for chatrooms. Refusals carry a code; the other
   * answers leave it out.
   */
  answer(userId: string, { op, roomId, since, count }: RongcloudRequest): object | undefined {
    switch (op) {
      case 'join':
        if (!this.#rooms.exists(roomId)) return { code: codes.noRoom }
        if (this.blocks && !this.#rooms.isOpenTo(roomId, userId)) return { code: codes.kicked }
        this.#rooms.join(roomId, userId)
        return {}
      case 'exit':
        this.#leave(roomId, userId)
        return {}
      case 'roomMessages':
        return this.#pull(roomId, userId, () => this.#messages(roomId, since, count))
      case 'roomEntries':
        return this.#pull(roomId, userId, () => this.#entries(roomId, since))
    }
    return undefined
  }

  #pull(roomId: string, userId: string, read: () => object): object {
    if (!this.#rooms.exists(roomId)) return { code: codes.noRoom }
    // The log is read only after both checks, because #logOf would otherwise create one for a room
    // that doesn't exist.
    return this.#rooms.members(roomId).has(userId) ? read() : { code: codes.notInRoom }
  }

  /** Who has just come gets so many earlier ones. */
  #messages(roomId: string, since: number, count: number): object {
    const { messages, begunAt } = this.#logOf(roomId)
    // A count of 3 gives the last three, a negative one none, and 0 gives ten; slice(-0) would
    // return the whole log.
    const latest = count < 0 ? [] : messages.slice(-(count || 10))
    const list = since > 0 ? messages.filter(({ time }) => time > since) : latest
    // The last message's time even if the list leaves messages out, so earlier ones are not sent
    // later.
    return { list, time: Math.max(since, messages.at(-1)?.time ?? begunAt) }
  }

  #entries(roomId: string, since: number): object {
    const { entries, begunAt } = this.#logOf(roomId)
    const changes = [...entries].filter(([, { time }]) => time > since)
    // Holds current values only, without what was deleted; isWhole tells the kit to drop the keys
    // it doesn't find here.
    const all = Object.entries(this.#rooms.entries(roomId))
    return {
      list: since > 0 ? changes.map(([key, { value }]) => [key, value]) : all,
      isWhole: since === 0,
      time: Math.max(since, begunAt, ...changes.map(([, { time }]) => time)),
    }
  }
}
