import type { Account, Accounts } from '../accounts/accounts'
import type { Room, RoomProfile } from './room'

/** A room as lists show it. */
export interface RoomCard {
  readonly id: string
  readonly name: string
  /** What goes on in it, in a word. */
  readonly tag: string
  readonly coverUrl: string
  readonly heat: number
  /** Who sits in it now, the host first. */
  readonly people: readonly Account[]
}

export function cardOf(room: Room, accounts: Accounts): RoomCard {
  const { name, coverUrl } = profileOf(room)
  const people = room.seats.flatMap(({ userId }) => accounts.find(userId) ?? [])
  return { id: room.id, name, tag: room.tag, coverUrl, heat: room.heat, people }
}

/** As the app reads it. */
export const showRoom = ({ id, name, tag, coverUrl, heat, people }: RoomCard): object => ({
  roomId: id,
  roomName: name,
  roomType: 'audio11Seat',
  coverUrl,
  tagText: tag,
  heatText: heatText(heat),
  memberAvatarUrls: people.map(({ avatar }) => avatar),
})

/** What the public sees; before there is that, what it will see. */
export const profileOf = (room: Room): RoomProfile =>
  room.published ?? room.pending ?? { name: '', coverUrl: '', themeId: '', announcement: '' }

/** 9999, and then 1.0w. */
export const heatText = (heat: number): string =>
  heat < 10_000 ? String(heat) : `${(heat / 10_000).toFixed(1)}w`
