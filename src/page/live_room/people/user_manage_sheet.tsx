/*
 * Asks what to do about a person in a room and returns the choice, without carrying anything out.
 * `rowsFor` decides which actions fit the person, each row closes the sheet with its action, and
 * that becomes the result of the promise. The cancel button closes it with nothing, so callers
 * must expect `undefined`.
 */
import type { Route } from '../../../lib_base/routers/route'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import css from './user_manage_sheet.module.css'

export type LiveRoomUserManageAction =
  'openProfile' | 'toggleSeatMute' | 'downSeat' | 'kickUser' | 'blacklistUser'

interface Row {
  readonly action: LiveRoomUserManageAction
  readonly label: string
  /**
   * Names the button in its `data-key` and is separate from `action`: `toggleSeatMute` has the key
   * `mute`.
   */
  readonly key: string
  /**
   * Left out for harmless rows, which then carry no `data-destructive` attribute at all.
   */
  readonly isDestructive?: boolean
}

/** Asks what to do about somebody in the room. */
export const showLiveRoomUserManageActionSheet = (
  page: Route,
  person: LiveRoomUserProfileTarget,
): Promise<LiveRoomUserManageAction | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '用户管理操作',
    builder: (sheet) => (
      <XBottomDialogSheet surfaceKey="live_room_user_manage_action_sheet" backgroundColor="#f2f4f7">
        <div class={css.rows}>
          {rowsFor(person).map(({ action, label, key, isDestructive }) => (
            <button
              key={action}
              type="button"
              data-destructive={isDestructive}
              data-key={`live_room_occupied_seat_action_${key}_button`}
              onClick={() => sheet.close(action)}
            >
              {label}
            </button>
          ))}
        </div>
        <div class={css.rows}>
          <button
            type="button"
            data-key="live_room_occupied_seat_action_cancel_button"
            onClick={() => sheet.close()}
          >
            取消
          </button>
        </div>
      </XBottomDialogSheet>
    ),
  })

/**
 * Somebody else on a seat gets five rows, and somebody off the seats gets three, because muting
 * and taking down need a seat. The order here is the order on screen.
 */
function rowsFor({ isSelf, isOnMic, seatStatus }: LiveRoomUserProfileTarget): readonly Row[] {
  // One's own sheet offers only getting up, since kicking or barring oneself makes no sense. It
  // doesn't check for a seat, but `manageUser` does nothing when there is none.
  if (isSelf) return [{ action: 'downSeat', label: '下麦', key: 'down' }]
  const seatRows: readonly Row[] = [
    { action: 'toggleSeatMute', label: seatStatus === 'muted' ? '开麦' : '闭麦', key: 'mute' },
    { action: 'downSeat', label: '抱下麦', key: 'down' },
  ]
  return [
    { action: 'openProfile', label: '查看资料', key: 'profile' },
    ...(isOnMic ? seatRows : []),
    { action: 'kickUser', label: '踢出房间', key: 'kick', isDestructive: true },
    { action: 'blacklistUser', label: '加入黑名单', key: 'blacklist', isDestructive: true },
  ]
}
