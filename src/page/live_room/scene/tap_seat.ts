import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomSeatData } from '../../../model/live_room/live_room_records'
import { showLiveRoomSeatActionSheet } from '../seat_action_sheet'
import type { VisitProps } from '../visit'

/** An empty seat can be taken or asked for; on any other sits somebody to get to know. */
export async function tapSeat({ room, route }: VisitProps, seat: LiveRoomSeatData): Promise<void> {
  const { rights, mic, state } = room
  if (rights.isSelfSeat(seat)) {
    if ((await showLiveRoomSeatActionSheet(route, ['downMic'])) && rights.isSelfSeat(seat)) {
      await mic.handleApplyMicTap()
    }
    return
  }
  if (seat.status !== 'idle') {
    const userId = seat.userId.trim()
    if (userId === '') return AppToast.show('缺少用户信息')
    return void openPage('/companion/space', { userId })
  }
  const canApply = !seat.isHost && state.canApplyMic
  if (!canApply && !rights.canDirectSelfUpToSeat(seat)) {
    if (seat.isHost || rights.isCurrentUserModerator) AppToast.show('暂无操作权限')
    return
  }
  const action = await showLiveRoomSeatActionSheet(route, [canApply ? 'applyMic' : 'upMic'])
  if (!route.isOpen) return
  if (action === 'applyMic') await mic.applyMicToSeat(seat)
  if (action === 'upMic') await mic.upSeatSelf(seat.seatIndex)
}
