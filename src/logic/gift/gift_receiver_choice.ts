import { reactive } from '../../lib_base/controller/reactive'
import type { LiveRoomSeatData } from '../../model/live_room/room/live_room_records'

/** Who gets the gift, among those on a voice room's seats. What is chosen is what the user sees as chosen. */
export class GiftReceiverChoice {
  /** Empty once the user has taken everybody out: the next one picked is then the only one. */
  @reactive private accessor picked: readonly string[] = []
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
    this.#pick(initialId === '' ? this.#fallback : [initialId])
  }

  get selectedIds(): readonly string[] {
    return this.picked.length > 0 ? this.picked : this.#fallback
  }

  /** False when one person alone is there: then nobody has chosen everybody. */
  get isEveryone(): boolean {
    return this.#ids.length > 1 && this.selectedIds.length === this.#ids.length
  }

  has(userId: string): boolean {
    return this.selectedIds.includes(userId.trim())
  }

  toggle(userId: string): void {
    const id = userId.trim()
    const others = this.picked.filter((each) => each !== id)
    this.#pick(this.has(id) ? others : [...others, id])
  }

  toggleAll(): void {
    this.#pick(this.isEveryone ? [] : this.#ids)
  }

  #pick(ids: readonly string[]): void {
    this.picked = ids.filter((id) => this.#ids.includes(id))
  }
}
