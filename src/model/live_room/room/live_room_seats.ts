import type { LiveRoomSeatData } from './live_room_records'
import { Audio11SeatRoomViewData, type LiveRoomViewData } from './live_room_view_data'

/** The host's first; none in a room without any. */
export const seatsOf = (room: LiveRoomViewData | undefined): readonly LiveRoomSeatData[] =>
  room instanceof Audio11SeatRoomViewData ? [room.hostSeat, ...room.seats] : []

/** Somebody sits there. An empty seat has a user id, too: its own. */
export const isTaken = ({ status }: Pick<LiveRoomSeatData, 'status'>): boolean =>
  status === 'occupied' || status === 'muted'

const placeholders = ['主持位', '主持人', '虚位以待', '空位']

/** The name of who sits there; '' where the seat only says what it is. */
export function nameOnSeat({ displayName }: LiveRoomSeatData): string {
  const name = displayName.trim()
  return placeholders.includes(name) ? '' : name
}
