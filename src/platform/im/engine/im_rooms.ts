import { type Clock, systemClock } from '../../clock/clock'
import type { ImEntriesOperation } from '../im_sdk'
import { type ImEntries, type ImTransport, type ImTransportOwner, noAnswer } from './im_transport'

type ReportEntries = ImTransportOwner['onEntries']

/** How long a request about a room may take. Whoever asked has given up by then. */
const limitMs = 30_000
/** The pause before a closed room is tried again: a service may close a quiet one, and open it for the next who comes. */
const closedMs = 30_000

/** The chatrooms that a user is in. They outlive the connection, and the engine: the next one enters them again. */
export class ImRooms {
  static readonly #ofUsers = new Map<string, ImRooms>()

  static of(this: void, userId: string): ImRooms {
    const rooms = ImRooms.#ofUsers.get(userId) ?? new ImRooms()
    ImRooms.#ofUsers.set(userId, rooms)
    return rooms
  }

  static leaveAll(): void {
    ImRooms.#ofUsers.clear()
  }

  /** Each with the keys of the entries that the app has heard of. */
  readonly #rooms = new Map<string, Set<string>>()
  /** The rooms that were found closed, each with what will try it again: over the latest connection. */
  readonly #closed = new Map<string, () => void>()

  constructor(private readonly clock: Pick<Clock, 'after'> = systemClock) {}

  async join(transport: ImTransport, roomId: string): Promise<number> {
    // The room counts from now on, so that a leave that comes before the answer takes it out.
    const keys = new Set(this.#rooms.get(roomId))
    this.#rooms.set(roomId, keys)
    const code = await transport.join(roomId, limitMs)
    if (code !== 0 && this.#rooms.get(roomId) === keys) this.#rooms.delete(roomId)
    return code
  }

  leave(transport: ImTransport, roomId: string): Promise<number> {
    this.#rooms.delete(roomId)
    return transport.leave(roomId, limitMs)
  }

  async entriesOf(transport: ImTransport, roomId: string): ReturnType<ImTransport['entries']> {
    const answer = await transport.entries(roomId, limitMs)
    if (answer.code === 0) {
      this.#rooms.get(roomId)?.clear()
      this.note('update', roomId, answer.entries ?? {})
    }
    return answer
  }

  /** Keeps up with what the app is told. */
  note(operation: ImEntriesOperation, roomId: string, entries: ImEntries): void {
    const keys = this.#rooms.get(roomId)
    for (const key of Object.keys(entries)) {
      if (operation === 'update') keys?.add(key)
      else keys?.delete(key)
    }
  }

  enterAgain(transport: ImTransport, report: ReportEntries): void {
    for (const roomId of this.#rooms.keys()) void this.#enterAgain(transport, roomId, report)
  }

  /** The room may have changed meanwhile, so its whole state is reported again, and what is no longer in it. */
  async #enterAgain(transport: ImTransport, roomId: string, report: ReportEntries): Promise<void> {
    const code = await transport.join(roomId, limitMs)
    if (code !== 0 && code !== noAnswer) this.#awaitOpening(transport, roomId, report)
    if (code !== 0) return
    const known = [...(this.#rooms.get(roomId) ?? [])]
    const { code: answered, entries = {} } = await this.entriesOf(transport, roomId)
    if (answered !== 0 || !this.#rooms.has(roomId)) return
    const gone = known.filter((key) => !Object.hasOwn(entries, key))
    if (gone.length > 0) report('remove', roomId, Object.fromEntries(gone.map((key) => [key, ''])))
    report('update', roomId, entries)
  }

  /** A closed room may open again: it is tried after a pause, for as long as the user wants to be in it. */
  #awaitOpening(transport: ImTransport, roomId: string, report: ReportEntries): void {
    const isAwaited = this.#closed.has(roomId)
    this.#closed.set(roomId, () => {
      if (this.#rooms.has(roomId) && !transport.isStopped) void this.#enterAgain(transport, roomId, report)
    })
    if (isAwaited) return
    this.clock.after(closedMs, () => {
      const tryAgain = this.#closed.get(roomId)
      this.#closed.delete(roomId)
      tryAgain?.()
    })
  }
}
