import { type Account, Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { Rooms } from './rooms'

export interface OpenRoom {
  readonly id: string
  readonly name: string
  /** What goes on in it, in a word. */
  readonly tag: string
  readonly coverUrl: string
  readonly heat: number
  /** Who sits in it now, the host first. */
  readonly people: readonly Account[]
}

/** The rooms that one can enter now, the liveliest first. Whatever lists rooms reads them here. */
export function openRooms(sandbox: Sandbox): readonly OpenRoom[] {
  const accounts = sandbox.service(Accounts)
  return sandbox
    .service(Rooms)
    .all()
    .map(({ id, name, tag, coverUrl, heat, seats }) => {
      const people = seats.flatMap((userId) => accounts.find(userId) ?? [])
      return { id, name, tag, coverUrl, heat, people }
    })
    .sort((a, b) => b.heat - a.heat)
}

/** As lists of rooms read it. */
export const showRoom = ({ id, name, tag, coverUrl, heat, people }: OpenRoom): object => ({
  roomId: id,
  roomName: name,
  roomType: 'audio11Seat',
  coverUrl,
  tagText: tag,
  heatText: String(heat),
  memberAvatarUrls: people.map(({ avatar }) => avatar),
})
