import { untracked } from '@preact/signals'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { parseLiveRoomGiftMessage } from '../../model/live_room/events/live_room_gift_message_parts'
import type { LiveRoomMessageItem } from '../../model/live_room/room/live_room_records'
import type { Clock } from '../../platform/clock/clock'

export interface GiftCombo {
  /** The line of the first of these gifts. */
  readonly line: LiveRoomMessageItem
  readonly senderName: string
  readonly receiverName: string
  readonly giftName: string
  readonly quantity: number
  /** How often it has grown. */
  readonly revision: number
  readonly updatedAt: number
  readonly isLeaving: boolean
}

const mostShown = 2
const mergeMs = 3_000
const shownMs = 5_200
const leavingMs = 260

/** Announces the gifts of a room's feed. The same gift again counts up; what was there at the start is old. */
export class GiftCombos extends Lifetime {
  /** The oldest first. */
  @reactive accessor shown: readonly GiftCombo[] = []
  readonly #known: Set<string>

  constructor(readFeed: () => readonly LiveRoomMessageItem[], clock?: Clock) {
    super(clock)
    this.#known = new Set(untracked(readFeed).map(({ id }) => id))
    // At once: a hidden window gets no frames, and would announce all of the last hour when it's shown again.
    this.effect(() => {
      const feed = readFeed()
      untracked(() => this.#follow(feed))
    })
  }

  #follow(feed: readonly LiveRoomMessageItem[]): void {
    for (const line of feed) {
      if (line.kind !== 'gift' || this.#known.has(line.id)) continue
      this.#known.add(line.id)
      this.#announce(line)
    }
  }

  #announce(line: LiveRoomMessageItem): void {
    const parts = parseLiveRoomGiftMessage(line.text)
    if (!parts) return
    const { senderName, receiverName, giftName } = parts
    const quantity = Math.max(1, Number(parts.quantityText))
    const updatedAt = this.clock.elapsed()
    const giverOf = (gift: LiveRoomMessageItem, name: string) => gift.senderUserId.trim() || name
    const combo = this.shown.find(
      (each) =>
        updatedAt - each.updatedAt <= mergeMs &&
        giverOf(each.line, each.senderName) === giverOf(line, senderName) &&
        each.receiverName === receiverName &&
        each.giftName === giftName,
    )
    if (combo) {
      const grown = { quantity: combo.quantity + quantity, revision: combo.revision + 1, updatedAt }
      this.#leaveLater(this.#change(combo, { ...combo, ...grown }))
      return
    }
    const fresh = {
      line,
      senderName,
      receiverName,
      giftName,
      quantity,
      revision: 0,
      updatedAt,
      isLeaving: false,
    }
    this.shown = [...this.shown, fresh].slice(-mostShown)
    this.#leaveLater(fresh)
  }

  #change(combo: GiftCombo, next: GiftCombo): GiftCombo {
    this.shown = this.shown.map((each) => (each === combo ? next : each))
    return next
  }

  /** Takes the announcement away after its time, unless the same gift counts up meanwhile. */
  #leaveLater(combo: GiftCombo): void {
    this.after(shownMs, () => {
      const leaving = this.#change(combo, { ...combo, isLeaving: true })
      this.after(leavingMs, () => {
        this.shown = this.shown.filter((each) => each !== leaving)
      })
    })
  }
}
