/*
 * Lists the owner, moderators and receptions of the user's own room from a snapshot, one tab at a
 * time. The room itself belongs to the MyLiveRoomLogic passed in, which also fetches the snapshot
 * and does the entering and opening. Members are worked out from both, so they follow a change of
 * tab, snapshot or room.
 */
import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import type { MyLiveRoomInfo } from '../../../model/live_room/mine/my_live_room_info'
import { isTaken, nameOnSeat } from '../../../model/live_room/room/live_room_seats'
import { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import type { MyLiveRoomLogic } from './my_live_room_logic'

export type MyLiveRoomAdminTab = 'host' | 'reception'

export interface MyLiveRoomAdminMember {
  readonly userId: string
  readonly nickname: string
  readonly avatarUrl: string
  readonly role: 'owner' | 'admin' | 'reception'
}

/** Who helps in the user's own room, to read. They are appointed inside the room. */
export class MyLiveRoomAdminLogic extends BaseLogic {
  @reactive accessor selectedTab: MyLiveRoomAdminTab = 'host'
  /** None when the room has no seats. */
  @reactive private accessor roomView: Audio11SeatRoomViewData | undefined
  readonly mine: MyLiveRoomLogic

  constructor(route: Route, mine: MyLiveRoomLogic) {
    super()
    this.mine = mine
    // Ties the refreshing to this page's lifetime and route, while the refreshed room lands in the
    // shared logic.
    mine.followFrom(this, route)
  }

  protected override onInit(): void {
    void this.loadSnapshot()
  }

  get room(): MyLiveRoomInfo | undefined {
    return this.mine.room
  }

  get isOpen(): boolean {
    return this.room?.status === 'active' || this.room?.canEnter === true
  }

  get members(): readonly MyLiveRoomAdminMember[] {
    const { roomView, room } = this
    // Both are needed: the snapshot names the staff, and the room fills gaps in the owner's entry.
    if (!roomView || !room) return []
    const isHost = this.selectedTab === 'host'
    const staff = isHost ? roomView.moderators : roomView.receptions
    const members = staff.map(({ userId, displayName, avatarAsset }) => ({
      userId,
      nickname: displayName,
      avatarUrl: avatarAsset,
      role: isHost ? ('admin' as const) : ('reception' as const),
    }))
    // The owner stands first on the host tab and isn't listed among the receptions.
    return isHost ? [ownerOf(room, roomView), ...members] : members
  }

  loadSnapshot = async (): Promise<void> => {
    this.setBusy()
    try {
      const { room } = await this.mine.fetchAdminSnapshot(this.room?.id ?? '')
      // A snapshot of another kind of room has no such seats; the list is then empty without an
      // error.
      this.roomView = room instanceof Audio11SeatRoomViewData ? room : undefined
      this.setIdle()
    } catch (error) {
      logger.error('加载语音房角色失败', { error })
      this.setError(-1, '当前未获取到最新房管信息')
    }
  }

  /** Goes on the air first if need be. */
  openRoomManagement(): Promise<void> {
    return this.isOpen ? this.mine.enterRoom() : this.mine.openCurrentRoom()
  }
}

/**
 * Prefers what the host seat shows and falls back to the room. If somebody sits there with a blank
 * user id, the id comes from ownerUserId; with no name on the seat or the room, the fixed label is
 * used.
 */
const ownerOf = (
  room: MyLiveRoomInfo,
  { hostSeat, header }: Audio11SeatRoomViewData,
): MyLiveRoomAdminMember => ({
  userId: (isTaken(hostSeat) && hostSeat.userId.trim()) || room.ownerUserId,
  nickname: nameOnSeat(hostSeat) || room.displayName.trim() || '房主',
  avatarUrl: hostSeat.avatar.trim() || header.ownerAvatar.trim() || room.coverUrl,
  role: 'owner',
})
