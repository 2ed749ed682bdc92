import { Accounts } from '../accounts/accounts'
import { people } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'
import { sampleRooms } from './sample_rooms'

export interface Room {
  readonly id: string
  readonly ownerUserId: string
  name: string
  /** What goes on in it, in a word. */
  tag: string
  themeId: string
  coverUrl: string
  announcement: string
  /** Who sits where: the host on the first seat, ten more beside; '' where nobody sits. */
  readonly seats: string[]
  heat: number
}

const SEATS = 11

/** The voice rooms that are open. */
export class Rooms {
  readonly #slice: Slice<{ readonly rooms: Record<string, Room> }>

  constructor(sandbox: Sandbox) {
    this.#slice = sandbox.world.slice('rooms', () => settle(sandbox.service(Accounts)))
  }

  all(): readonly Room[] {
    return Object.values(this.#slice.data.rooms)
  }

  find(id: string): Room | undefined {
    return this.#slice.data.rooms[id]
  }
}

/** Everybody is in one room at most. */
function settle(accounts: Accounts): { readonly rooms: Record<string, Room> } {
  const dice = new Dice(23)
  const guests = dice
    .shuffle(people)
    .flatMap(({ mobile = '' }) => accounts.findBy('mobile', mobile)?.userId ?? [])
  const hosts = guests.splice(0, sampleRooms.length)
  const rooms = sampleRooms.map(([name, tag, themeId, , announcement], at): Room => {
    const host = hosts[at] ?? ''
    const others = guests.splice(0, dice.roll(1, 2))
    const seats = [host, ...others, ...Array<string>(SEATS).fill('')].slice(0, SEATS)
    const coverUrl = `/media/rooms/${at + 1}.webp`
    const id = String(800_001 + at)
    const heat = dice.roll(20, 130) ** 2
    return { id, ownerUserId: host, name, tag, themeId, coverUrl, announcement, seats, heat }
  })
  return { rooms: Object.fromEntries(rooms.map((room) => [room.id, room])) }
}
