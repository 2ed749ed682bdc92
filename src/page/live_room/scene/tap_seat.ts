/*
 * Turns a tap on a seat into a user card, a question or a request. Only an idle seat gets as far
 * as actionsOn, which works out from the user's rights what may be offered, and the sheet then
 * lets the user choose.
 */
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { showLiveRoomMicApplicantsSheet } from '../applicants/live_room_mic_applicants_sheet'
import { openUserCard } from '../people/open_user_card'
import { type LiveRoomSeatActionSheetAction, showLiveRoomSeatActionSheet } from '../seat_action_sheet'
import type { VisitProps } from '../visit'

/** An empty seat can be taken or asked for; on any other sits somebody to get to know. */
export async function tapSeat(visit: VisitProps, seat: LiveRoomSeatData): Promise<void> {
  const { room, route } = visit
  const { rights, mic } = room
  if (seat.status !== 'idle') {
    return openUserCard(visit, LiveRoomUserProfileTarget.fromSeat(seat, rights.isSelfSeat(seat)))
  }
  const actions = actionsOn(seat, room)
  if (actions.length === 0) {
    // Only a tap on the host's seat or by a moderator is answered with a toast; for others the tap
    // passes silently.
    if (seat.isHost || rights.isCurrentUserModerator) AppToast.show('暂无操作权限')
    return
  }
  // A sheet closed without a choice gives undefined, which matches no case, so nothing happens.
  // The two mic requests aren't awaited: tapSeat ends while they still run.
  switch (await showLiveRoomSeatActionSheet(route, actions)) {
    case 'applyMic':
      return void mic.applyMicToSeat(seat)
    case 'upMic':
      return void mic.upSeatSelf(seat.seatIndex)
    case 'inviteUser':
      return showLiveRoomMicApplicantsSheet(route, room, { preferredSeatIndex: seat.seatIndex })
  }
}

function actionsOn(
  seat: LiveRoomSeatData,
  { rights, state }: VisitProps['room'],
): readonly LiveRoomSeatActionSheetAction[] {
  // Applying shuts out the other two actions. Only where it doesn't hold, as on the host's seat,
  // are the direct rights checked, and those may yield none, one or both.
  if (!seat.isHost && state.canApplyMic) return ['applyMic']
  return [
    ...(rights.canDirectSelfUpToSeat(seat) ? (['upMic'] as const) : []),
    ...(rights.canInviteUserToSeat(seat) ? (['inviteUser'] as const) : []),
  ]
}
