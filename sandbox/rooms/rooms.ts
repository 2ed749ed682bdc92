import { Accounts } from '../accounts/accounts'
import { people } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { sampleRooms } from './sample_rooms'

export interface Room {
  readonly id: string
  readonly ownerUserId: string
  readonly name: string
  /** What goes on in it, in a word. */
  readonly tag: string
  readonly themeId: string
  readonly coverUrl: string
  readonly announcement: string
  /** Who sits where: the host on the first seat, ten more beside; '' where nobody sits. */
  readonly seats: readonly string[]
  readonly heat: number
}

const SEATS = 11

/** The voice rooms that are open. */
export class Rooms {
  readonly #rooms: Table<Room>

  constructor(sandbox: Sandbox) {
    this.#rooms = sandbox.world.table('rooms')
    if (this.#rooms.isNew) settle(this.#rooms, sandbox.service(Accounts))
  }

  all(): readonly Room[] {
    return this.#rooms.all()
  }

  find(id: string): Room | undefined {
    return this.#rooms.get(id)
  }
}

/** Everybody is in one room at most. */
function settle(rooms: Table<Room>, accounts: Accounts): void {
  const dice = new Dice(23)
  const guests = dice
    .shuffle(people)
    .flatMap(({ mobile = '' }) => accounts.findBy('mobile', mobile)?.userId ?? [])
  const hosts = guests.splice(0, sampleRooms.length)
  for (const [at, [name, tag, themeId, , announcement]] of sampleRooms.entries()) {
    const host = hosts[at] ?? ''
    const others = guests.splice(0, dice.roll(1, 2))
    const seats = [host, ...others, ...Array<string>(SEATS).fill('')].slice(0, SEATS)
    const coverUrl = `/media/rooms/${at + 1}.webp`
    const id = String(800_001 + at)
    const heat = Math.round((dice.roll(200, 1300) / 10) ** 2)
    rooms.set(id, { id, ownerUserId: host, name, tag, themeId, coverUrl, announcement, seats, heat })
  }
}
