import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomSeatData } from '../../../model/live_room/live_room_records'
import { LiveRoomUserProfileTarget } from '../../../model/live_room/live_room_user_profile_target'
import { openUserCard } from '../people/open_user_card'
import { showLiveRoomSeatActionSheet } from '../seat_action_sheet'
import type { VisitProps } from '../visit'

/** An empty seat can be taken or asked for; on any other sits somebody to get to know. */
export async function tapSeat(visit: VisitProps, seat: LiveRoomSeatData): Promise<void> {
  const { room, route } = visit
  const { rights, mic, state } = room
  if (seat.status !== 'idle') {
    return openUserCard(visit, LiveRoomUserProfileTarget.fromSeat(seat, rights.isSelfSeat(seat)))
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
