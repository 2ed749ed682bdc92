import type { LiveRoomUserItem } from './live_room_user_item'

/** What the list of those who are barred from a room, or were kicked out of it, opens with. */
export interface LiveRoomUserListArgs {
  readonly list: 'blacklist' | 'kickedUsers'
  load(): Promise<readonly LiveRoomUserItem[]>
  /** Only those on the blacklist can be taken off. */
  remove?(user: LiveRoomUserItem): Promise<void>
}
