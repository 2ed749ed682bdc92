import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import type { Room } from './room'
import { cardOf, type RoomCard } from './room_card'
import { Rooms } from './rooms'

/** For so long a room that somebody has opened is shown before those that everybody knows. */
const NEWS_MS = 600_000

/**
 * The rooms that one can enter now, new ones and then the liveliest first. Whatever lists rooms reads them here. Who
 * has parted from a room's owner isn't shown it.
 */
export function openRooms(sandbox: Sandbox, readerId?: string): readonly RoomCard[] {
  const blacklist = sandbox.service(Blacklist)
  const accounts = sandbox.service(Accounts)
  const since = sandbox.now() - NEWS_MS
  const newness = ({ openedAt = 0 }: Room) => Math.max(openedAt, since)
  return sandbox
    .service(Rooms)
    .all()
    .filter(({ isOpen }) => isOpen)
    .filter(({ ownerUserId }) => readerId === undefined || !blacklist.parts(ownerUserId, readerId))
    .sort((a, b) => newness(b) - newness(a) || b.heat - a.heat)
    .map((room) => cardOf(room, accounts))
}
