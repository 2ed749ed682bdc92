import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import type { Room } from './room'
import { Rooms } from './rooms'

/** For so long a room that somebody has opened is shown before those that everybody knows. */
const NEWS_MS = 600_000

/**
 * The rooms that one can enter now, new ones and then the liveliest first. Whatever lists rooms reads them here. Who
 * has parted from a room's owner isn't shown it.
 */
export class OpenRooms implements Iterable<Room> {
  readonly #rooms: Rooms
  readonly #partedIds: ReadonlySet<string>
  readonly #newsFrom: number

  constructor(sandbox: Sandbox, readerId = '') {
    this.#rooms = sandbox.service(Rooms)
    this.#partedIds = sandbox.service(Blacklist).partedFrom(readerId)
    this.#newsFrom = sandbox.now() - NEWS_MS
  }

  get length(): number {
    const hidden = [...this.#partedIds].flatMap((userId) => this.#rooms.ownedBy(userId))
    return this.#rooms.liveliest().length - hidden.filter(({ isOpen }) => isOpen).length
  }

  find(id: string): Room | undefined {
    const room = this.#rooms.find(id)
    return room?.isOpen && this.#isShown(room) ? room : undefined
  }

  slice(start: number, end: number): Room[] {
    const rooms: Room[] = []
    let at = 0
    for (const room of this) {
      if (at >= end) break
      if (at++ >= start) rooms.push(room)
    }
    return rooms
  }

  *[Symbol.iterator](): Iterator<Room> {
    for (const room of this.#rooms.lastOpened()) {
      if (!this.#isNew(room)) break
      if (this.#isShown(room)) yield room
    }
    for (const room of this.#rooms.liveliest()) if (!this.#isNew(room) && this.#isShown(room)) yield room
  }

  #isNew = ({ openedAt = 0 }: Room) => openedAt > this.#newsFrom

  #isShown = ({ ownerUserId }: Room) => !this.#partedIds.has(ownerUserId)
}
