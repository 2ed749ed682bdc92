import type { ImEntriesOperation } from '../im_sdk'
import { type ImAnswer, type ImLink, noAnswer } from './im_link'

export type ImEntries = Readonly<Record<string, unknown>>
export type ReportEntries = (operation: ImEntriesOperation, roomId: string, entries: ImEntries) => void

/** Whoever asked has given up by then. */
const limitMs = 30_000

/** The chatrooms that a user is in. They outlive the connection, which enters them again when it comes back. */
export class ImRooms {
  /** Each with the keys of the entries that the app has heard of. */
  readonly #rooms = new Map<string, Set<string>>()

  async join(link: ImLink, roomId: string): Promise<number> {
    // From now on, so that a leave that comes before the answer counts.
    const keys = new Set(this.#rooms.get(roomId))
    this.#rooms.set(roomId, keys)
    const { code } = await link.ask('join', { roomId }, limitMs)
    if (code !== 0 && this.#rooms.get(roomId) === keys) this.#rooms.delete(roomId)
    return code
  }

  async leave(link: ImLink, roomId: string): Promise<number> {
    this.#rooms.delete(roomId)
    return (await link.ask('leave', { roomId }, limitMs)).code
  }

  async entriesOf(link: ImLink, roomId: string): Promise<ImAnswer> {
    const answer = await link.ask('entries', { roomId }, limitMs)
    if (answer.code === 0) {
      this.#rooms.get(roomId)?.clear()
      this.note('update', roomId, answer.entries as ImEntries)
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

  enterAgain(link: ImLink, report: ReportEntries): void {
    for (const roomId of this.#rooms.keys()) void this.#enterAgain(link, roomId, report)
  }

  /** The room may have changed meanwhile, so its whole state is reported again, and what is no longer in it. */
  async #enterAgain(link: ImLink, roomId: string, report: ReportEntries): Promise<void> {
    const { code } = await link.ask('join', { roomId }, limitMs)
    // It was closed meanwhile.
    if (code !== 0 && code !== noAnswer) this.#rooms.delete(roomId)
    if (code !== 0) return
    const known = [...(this.#rooms.get(roomId) ?? [])]
    const { code: answered, entries = {} } = await this.entriesOf(link, roomId)
    if (answered !== 0 || !this.#rooms.has(roomId)) return
    const gone = known.filter((key) => !Object.hasOwn(entries as ImEntries, key))
    if (gone.length > 0) report('remove', roomId, Object.fromEntries(gone.map((key) => [key, ''])))
    report('update', roomId, entries as ImEntries)
  }

  clear(): void {
    this.#rooms.clear()
  }
}
