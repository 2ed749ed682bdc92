import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import type { Room } from './room'
import { cardOf, type RoomCard } from './room_card'
import { Rooms } from './rooms'

/** For so long a room that somebody has opened is shown before those that everybody knows. */
const NEWS_MS = 600_000

/** The rooms that one can enter now, new ones and then the liveliest first. Whatever lists rooms reads them here. */
export function openRooms(sandbox: Sandbox): readonly RoomCard[] {
  const accounts = sandbox.service(Accounts)
  const since = sandbox.now() - NEWS_MS
  const newness = ({ openedAt = 0 }: Room) => Math.max(openedAt, since)
  return sandbox
    .service(Rooms)
    .all()
    .filter(({ isOpen }) => isOpen)
    .sort((a, b) => newness(b) - newness(a) || b.heat - a.heat)
    .map((room) => cardOf(room, accounts))
}
