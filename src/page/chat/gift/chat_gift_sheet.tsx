/*
 * Opens a bottom sheet with a fixed text that gifts come in a later version; it looks the same for
 * whichever chat it is opened from.
 */
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import { ComingLaterView } from '../../common/coming_later/coming_later_view'

export const showChatGiftSheet = (_chat: ChatDetail) =>
  XDialog.showBottomSheet({
    builder: () => (
      <XBottomDialogSheet bodyPadding={{ top: 24, bottom: 40 }}>
        <ComingLaterView title="礼物还在布置" text="给 TA 送礼物，会在之后的版本中开放。" />
      </XBottomDialogSheet>
    ),
  })
