import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { LiveRoomRoleMember } from '../../../model/live_room/people/live_room_role_member'
import { isTaken } from '../../../model/live_room/room/live_room_seats'
import type { LiveRoomManagedRole, LiveRoomRights, LiveRoomRoles } from '../live_room'
import type { LiveRoomContext } from '../live_room_context'

type Members = readonly LiveRoomRoleMember[]

const names = { admin: '主持人', reception: '接待' } as const
const lists = { admin: 'moderators', reception: 'receptions' } as const

const has = (members: Members, { userId }: { readonly userId: string }) =>
  members.some((member) => member.userId.trim() === userId.trim())
const without = (members: Members, { userId }: LiveRoomRoleMember) =>
  members.filter((member) => member.userId.trim() !== userId.trim())

/** Who helps to run the room. Changes last on this device until the back end tells the room anew. */
export class RoomRoles implements LiveRoomRoles {
  constructor(
    private readonly room: LiveRoomContext,
    private readonly rights: Pick<LiveRoomRights, 'canManageRoomRoles'>,
  ) {}

  membersOf(role: LiveRoomManagedRole): Members {
    return this.room.currentAudioRoom?.[lists[role]] ?? []
  }

  candidatesFor(role: LiveRoomManagedRole): Members {
    const known = new Set(this.membersOf(role).map(({ userId }) => userId.trim()))
    const seated = this.room.currentAudioRoom?.seats ?? []
    return seated.flatMap((seat) => {
      const userId = seat.userId.trim()
      if (!isTaken(seat) || userId === '' || known.has(userId)) return []
      known.add(userId)
      return new LiveRoomRoleMember({
        userId,
        nickname: seat.displayName.trim() || `${seat.seatIndex}号麦`,
        avatarAsset: seat.avatar,
        avatarFrameUrl: seat.avatarFrameUrl,
        avatarFrameSnapshot: seat.avatarFrame,
        gender: seat.gender,
      })
    })
  }

  add(role: LiveRoomManagedRole, member: LiveRoomRoleMember): boolean {
    const members = this.membersOf(role)
    if (this.#refuses(member, has(members, member) && `该用户已是${names[role]}`)) return false
    const added = member.copyWith({ userId: member.userId.trim(), nickname: member.displayName })
    const other = role === 'admin' ? 'reception' : 'admin'
    const others = without(this.membersOf(other), member)
    return this.#show({ [lists[role]]: [...members, added], [lists[other]]: others }, `已添加${names[role]}`)
  }

  remove(role: LiveRoomManagedRole, member: LiveRoomRoleMember): boolean {
    const members = this.membersOf(role)
    if (this.#refuses(member, !has(members, member) && `当前${names[role]}不存在`)) return false
    return this.#show({ [lists[role]]: without(members, member) }, `已移除${names[role]}`)
  }

  #refuses({ userId }: LiveRoomRoleMember, reason: string | false): boolean {
    const refusal = !this.rights.canManageRoomRoles
      ? '暂无操作权限'
      : userId.trim() === ''
        ? '当前用户信息不完整'
        : reason
    if (refusal) AppToast.show(refusal)
    return refusal !== false
  }

  #show(changes: { readonly moderators?: Members; readonly receptions?: Members }, told: string): boolean {
    const { room } = this
    if (!room.currentAudioRoom) return false
    room.replaceRoom(room.currentAudioRoom.copyWith(changes))
    AppToast.show(told)
    return true
  }
}
