/*
 * Sends users out of the room, by a kick or the blacklist, and keeps a list of them for each room.
 * Both measures share one path that checks the refusals and then hands a notice and a session
 * command to the room's actions. The lists change only once that path has returned true, and under
 * the room in which it began. Following a user and taking over edited room info stand apart from
 * this and leave the lists alone.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../../lib_base/widgets/basic/toast_error'
import type { MyLiveRoomInfo } from '../../../model/live_room/mine/my_live_room_info'
import { LiveRoomUserItem } from '../../../model/live_room/people/live_room_user_item'
import {
  AppCompanionSpaceGateway,
  type CompanionSpaceGateway,
} from '../../../service/companion_space/companion_space_gateway'
import type { LiveRoomModeration, LiveRoomRights, LiveRoomTargetUser } from '../live_room'
import type { LiveRoomContext } from '../live_room_context'
import { withManagedInfo } from './managed_room'
import type { RoomActions } from './room_actions'
import { editRoom } from './room_edit'
import type { RoomFeed } from './room_feed'

type Users = readonly LiveRoomUserItem[]

/**
 * Everything in which the two measures differ. The constant types keep each command a literal
 * name, so that it can pick the method from the session's commands.
 */
const measures = {
  kick: {
    words: '已被踢出房间',
    reason: '房管踢出房间',
    fallback: '当前环境未开启踢出房间链路',
    command: 'kickUser',
  },
  blacklist: {
    words: '已被加入黑名单',
    reason: '房管加入黑名单',
    fallback: '当前环境未开启房间黑名单链路',
    command: 'blacklistUser',
  },
} as const

/** Who has to go. Who was sent away is remembered on this device only, and as long as the visit lasts. */
export class RoomModeration implements LiveRoomModeration {
  /**
   * Room id to users, newest first. The maps are replaced and never changed in place, since only
   * an assignment is noticed.
   */
  @reactive private accessor kicked: ReadonlyMap<string, Users> = new Map()
  @reactive private accessor blacklisted: ReadonlyMap<string, Users> = new Map()

  constructor(
    private readonly room: LiveRoomContext,
    private readonly rights: Pick<LiveRoomRights, 'isCurrentUserModerator' | 'isRoomOwnerUserId'>,
    private readonly actions: Pick<RoomActions, 'run'>,
    private readonly feed: Pick<RoomFeed, 'addOwnNotice'>,
    private readonly space: Pick<CompanionSpaceGateway, 'follow'> = new AppCompanionSpaceGateway(),
  ) {}

  get kickedUsers(): Users {
    return this.kicked.get(this.room.state.roomId) ?? []
  }

  get blacklistedUsers(): Users {
    return this.blacklisted.get(this.room.state.roomId) ?? []
  }

  async kickUserFromRoom(user: LiveRoomTargetUser): Promise<boolean> {
    // Read before the wait, so that a user who moves on meanwhile doesn't get the entry filed
    // under the next room.
    const { roomId } = this.room.state
    if (!(await this.#remove(user, 'kick'))) return false
    this.kicked = withNewest(this.kicked, roomId, itemOf(user))
    return true
  }

  async addUserToBlacklist(user: LiveRoomTargetUser): Promise<boolean> {
    const { roomId } = this.room.state
    if (!(await this.#remove(user, 'blacklist'))) return false
    // Whoever is blacklisted has left the room as well and so appears in both lists.
    this.kicked = withNewest(this.kicked, roomId, itemOf(user))
    this.blacklisted = withNewest(this.blacklisted, roomId, itemOf(user))
    return true
  }

  removeBlacklistedUser({ userId }: LiveRoomUserItem): void {
    // Only the list on this device changes; no command is sent. The stored ids are trimmed
    // already, so trimming this one is enough to compare them.
    const left = this.blacklistedUsers.filter((user) => user.userId !== userId.trim())
    // Nobody was taken out, so nothing is assigned and no reader is woken.
    if (left.length === this.blacklistedUsers.length) return
    // The later entry for a key wins in a new Map, so this replaces the room's old list and keeps
    // those of the other rooms.
    this.blacklisted = new Map([...this.blacklisted, [this.room.state.roomId, left]])
  }

  /**
   * Open to everyone: the moderator check belongs to the removals only.
   */
  async followUserById(userId: string): Promise<boolean> {
    const id = userId.trim()
    if (id === '') {
      AppToast.show('缺少用户信息')
      return false
    }
    try {
      await this.space.follow(id)
      AppToast.show('已关注')
      return true
    } catch (error) {
      toastError(error, '关注失败，请稍后重试')
      return false
    }
  }

  applyManagedRoomInfo(info: MyLiveRoomInfo): boolean {
    const edit = editRoom(this.room, (room) => {
      const changed = withManagedInfo(room, info)
      // Without a change there is no room to pass on, and the falsy value is returned as it is.
      return changed && { room: changed }
    })
    return edit !== undefined
  }

  async #remove(user: LiveRoomTargetUser, measure: keyof typeof measures): Promise<boolean> {
    const refusal = this.#refusalOf(user.userId)
    if (refusal !== undefined) {
      AppToast.show(refusal)
      return false
    }
    const { room, feed } = this
    const { userId, displayName } = itemOf(user)
    const { words, reason, fallback, command } = measures[measure]
    // Such as "kick:42": a kick and a blacklisting of the same user have different keys.
    return this.actions.run({
      key: `${measure}:${userId}`,
      // The notice goes under the room that the state names when the edit is made.
      edit: () => feed.addOwnNotice(`${displayName} ${words}`, displayName, room.state.roomId),
      command: () => room.session.commands[command](userId, '', reason),
      fallback,
    })
  }

  #refusalOf(userId: string): string | undefined {
    const { rights, room } = this
    const id = userId.trim()
    // Rights come first, so somebody without them learns nothing about the target. An owner who
    // picks themselves is told about themselves, not about the owner.
    if (!rights.isCurrentUserModerator) return '暂无操作权限'
    if (id === '') return '缺少用户信息'
    if (id === room.state.snapshot?.selfUserId.trim()) return '不可对自己执行该操作'
    return rights.isRoomOwnerUserId(id) ? '不可对房主执行该操作' : undefined
  }
}

/** Who has no name is known by their id. */
function itemOf({ userId, displayName, avatar }: LiveRoomTargetUser): LiveRoomUserItem {
  const name = displayName.trim()
  // The placeholder "匿名用户" counts as no name, since it would make several people look alike in the
  // list.
  const nickname = name === '' || name === '匿名用户' ? userId.trim() : name
  return new LiveRoomUserItem({ userId: userId.trim(), nickname, avatar: avatar.trim() })
}

const withNewest = (lists: ReadonlyMap<string, Users>, roomId: string, user: LiveRoomUserItem) => {
  // Somebody sent away again moves to the front instead of appearing twice: b added to [a, b]
  // gives [b, a], with b's newer name and avatar.
  const others = (lists.get(roomId) ?? []).filter(({ userId }) => userId !== user.userId)
  return new Map([...lists, [roomId, [user, ...others]]])
}
