import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'

type Entries = Record<string, string>

/** The chatrooms with their shared state. Who is in one is known only while the sandbox runs. */
export class ChatRooms {
  readonly #slice: Slice<Record<string, Entries>>
  readonly #members = new Map<string, Set<string>>()

  constructor(sandbox: Sandbox) {
    this.#slice = sandbox.world.slice('im_chat_rooms', () => ({}))
  }

  open(roomId: string): void {
    this.#slice.data[roomId] ??= {}
    this.#slice.save()
  }

  close(roomId: string): void {
    delete this.#slice.data[roomId]
    this.#members.delete(roomId)
    this.#slice.save()
  }

  exists(roomId: string): boolean {
    return Object.hasOwn(this.#slice.data, roomId)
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

  entries(roomId: string): Readonly<Entries> {
    return this.#slice.data[roomId] ?? {}
  }

  /** Texts replace an entry's value, null removes the entry. */
  write(roomId: string, changes: Readonly<Record<string, string | null>>): void {
    const entries = this.#slice.data[roomId]
    if (!entries) return
    for (const [key, value] of Object.entries(changes)) {
      if (value === null) delete entries[key]
      else entries[key] = value
    }
    this.#slice.save()
  }
}
