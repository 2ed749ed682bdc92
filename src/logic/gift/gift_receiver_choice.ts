import { reactive } from '../../lib_base/controller/reactive'
import type { LiveRoomSeatData } from '../../model/live_room/room/live_room_records'

/** Who gets the gift, among those on a voice room's seats. What is chosen is what the user sees as chosen. */
export class GiftReceiverChoice {
  @reactive accessor selectedIds: readonly string[] = []
  readonly #ids: readonly string[]
  /** Who is chosen when nobody else is. Nobody, when the sheet was opened for one person. */
  readonly #fallback: readonly string[]

  constructor(
    readonly seats: readonly LiveRoomSeatData[],
    initialReceiverId = '',
  ) {
    this.#ids = [...new Set(seats.map(({ userId }) => userId.trim()))].filter((id) => id !== '')
    const initialId = initialReceiverId.trim()
    this.#fallback = initialId === '' ? this.#ids.slice(0, 1) : []
    this.#select([initialId])
  }

  /** False when one person alone is there: the gift is meant for them, not for who sits down meanwhile. */
  get isEveryone(): boolean {
    return this.#ids.length > 1 && this.selectedIds.length === this.#ids.length
  }

  has(userId: string): boolean {
    return this.selectedIds.includes(userId.trim())
  }

  toggle(userId: string): void {
    const id = userId.trim()
    const others = this.selectedIds.filter((selected) => selected !== id)
    this.#select(this.has(id) ? others : [...others, id])
  }

  toggleAll(): void {
    this.#select(this.isEveryone ? [] : this.#ids)
  }

  #select(ids: readonly string[]): void {
    const known = ids.filter((id) => this.#ids.includes(id))
    this.selectedIds = known.length > 0 ? known : this.#fallback
  }
}
