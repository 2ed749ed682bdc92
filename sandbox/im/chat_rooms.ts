import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import type { World } from '../core/world'

type Entries = Readonly<Record<string, string>>

/** The chatrooms with their shared state. Who is in one is known only while the sandbox runs. */
export class ChatRooms {
  readonly #rooms: Table<Entries>
  readonly #members = new Map<string, Set<string>>()
  readonly #world: World
  /** Set by whoever runs the rooms behind the chatrooms: who may hear what is said there. */
  admits: (roomId: string, userId: string) => boolean = () => true

  constructor(sandbox: Sandbox) {
    this.#world = sandbox.world
    this.#rooms = sandbox.world.table('im_chat_rooms')
  }

  open(roomId: string): void {
    if (!this.exists(roomId)) this.#rooms.set(roomId, {})
  }

  close(roomId: string): void {
    this.#rooms.delete(roomId)
    this.#world.afterCommit(() => this.#members.delete(roomId))
  }

  exists(roomId: string): boolean {
    return this.#rooms.has(roomId)
  }

  isOpenTo(roomId: string, userId: string): boolean {
    return this.exists(roomId) && this.admits(roomId, userId)
  }

  members(roomId: string): ReadonlySet<string> {
    return this.#members.get(roomId) ?? new Set()
  }

  join(roomId: string, userId: string): void {
    const members = this.#members.get(roomId) ?? new Set()
    this.#members.set(roomId, members.add(userId))
  }

  leave(roomId: string, userId: string): void {
    this.#members.get(roomId)?.delete(userId)
  }

  leaveAll(userId: string): void {
    for (const members of this.#members.values()) members.delete(userId)
  }

  entries(roomId: string): Entries {
    return this.#rooms.get(roomId) ?? {}
  }

  /** Texts replace an entry's value, null removes the entry. */
  write(roomId: string, changes: Readonly<Record<string, string | null>>): void {
    if (!this.exists(roomId)) return
    const entries = Object.entries({ ...this.entries(roomId), ...changes })
    const isThere = (entry: [string, string | null]): entry is [string, string] => entry[1] !== null
    this.#rooms.set(roomId, Object.fromEntries(entries.filter(isThere)))
  }
}
