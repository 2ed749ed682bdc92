/*
 * Carries out what a moderator, or a user on their own seat, chooses to do about a person in a
 * room. It shows the action sheet, waits for the choice and calls the room's seats or moderation.
 * A success message appears only if that call reports success. Closing the sheet without a choice
 * matches no case, so nothing happens.
 */
import { openPage } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { LiveRoomModeration, LiveRoomSeats } from '../../../logic/live_room/live_room'
import type { RoomUserCard } from '../../../logic/live_room/room/room_user_card'
import { showLiveRoomUserManageActionSheet } from './user_manage_sheet'

interface ManagedRoom {
  readonly seats: LiveRoomSeats
  readonly moderation: Pick<LiveRoomModeration, 'kickUserFromRoom' | 'addUserToBlacklist'>
}

/** Asks what is to be done about somebody, once more where it can't be taken back, and does it. */
export async function manageUser(
  page: Route,
  { seats, moderation }: ManagedRoom,
  { person, seat }: RoomUserCard,
): Promise<void> {
  const { displayName, avatarAsset: avatar } = person
  const user = { userId: person.userId.trim(), displayName, avatar }
  const isSure = (title: string, message: string) =>
    XDialog.showAlert({ page, title, message, confirmText: '确认', cancelText: '取消' })
  switch (await showLiveRoomUserManageActionSheet(page, person)) {
    case 'openProfile':
      return openPage('/companion/space', { userId: user.userId })
    case 'toggleSeatMute':
      // Without a seat this does nothing. The wording relies on the card's seat still telling the
      // state before the switch: `muted` there means that the microphone has just been opened.
      if (seat && (await seats.toggleSeatMute(seat))) {
        AppToast.show(seat.status === 'muted' ? '开麦成功' : '闭麦成功')
      }
      return
    case 'downSeat':
      if (seat && (await seats.downSeat(seat))) AppToast.show(person.isSelf ? '已下麦' : '已抱下麦')
      return
    case 'kickUser': {
      // Somebody on a seat loses that as well, so the warning says so.
      const message = seat ? '对方将失去当前麦位并退出房间。' : '对方将退出当前房间。'
      if (!(await isSure('你确认要将Ta踢出房间吗？', message))) return
      if (await moderation.kickUserFromRoom(user)) AppToast.show('已踢出房间')
      return
    }
    case 'blacklistUser':
      if (!(await isSure('你确认要将Ta加入黑名单吗？', '对方将无法再进入你管理的语音房间。'))) return
      if (await moderation.addUserToBlacklist(user)) AppToast.show('已加入黑名单')
  }
}
