/*
 * Shows a bottom sheet with one button for each action it is given, in the given order. The sheet
 * closes with the action whose button was pressed, and that becomes the promise's result for the
 * caller to act on; nothing is carried out here.
 */
import type { Route } from '../../lib_base/routers/route'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import css from './seat_action_sheet.module.css'

const labels = { applyMic: '申请上麦', upMic: '上麦', inviteUser: '抱用户上麦' } as const
/**
 * Derived from the labels, so an action can't exist without a text.
 */
export type LiveRoomSeatActionSheetAction = keyof typeof labels

/**
 * Short names for the buttons' data keys: applyMic gives live_room_seat_action_apply_button. A new
 * action needs an entry here as well as in labels.
 */
const keys = { applyMic: 'apply', upMic: 'up', inviteUser: 'invite' } as const

/** Asks what to do with a seat. Nothing when the user wants nothing. */
export const showLiveRoomSeatActionSheet = (
  page: Route,
  actions: readonly LiveRoomSeatActionSheetAction[],
): Promise<LiveRoomSeatActionSheetAction | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '麦位操作',
    builder: (sheet) => (
      <XBottomDialogSheet surfaceKey="live_room_seat_action_sheet">
        <div class={css.actions}>
          {actions.map((action) => (
            <XButton
              key={action}
              variant="dialogPrimary"
              text={labels[action]}
              width="100%"
              dataKey={`live_room_seat_action_${keys[action]}_button`}
              onPressed={() => sheet.close(action)}
            />
          ))}
        </div>
      </XBottomDialogSheet>
    ),
  })
