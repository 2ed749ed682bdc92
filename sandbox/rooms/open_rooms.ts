import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { cardOf, type RoomCard } from './room_card'
import { Rooms } from './rooms'

/** The rooms that one can enter now, the liveliest first. Whatever lists rooms reads them here. */
export function openRooms(sandbox: Sandbox): readonly RoomCard[] {
  const accounts = sandbox.service(Accounts)
  return sandbox
    .service(Rooms)
    .all()
    .filter(({ isOpen }) => isOpen)
    .map((room) => cardOf(room, accounts))
    .sort((a, b) => b.heat - a.heat)
}
