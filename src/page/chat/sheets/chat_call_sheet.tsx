import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import css from './chat_sheet.module.css'
import { ChatSheetActionTile } from './chat_sheet_action_tile'

export async function showChatCallSheet({ actions }: ChatDetail): Promise<void> {
  const mode = await XDialog.showBottomSheet<'video' | 'audio'>({
    barrierLabel: '聊天通话入口',
    builder: (route) => (
      <XBottomDialogSheet title="语音/视频">
        <div class={css.tiles}>
          <ChatSheetActionTile
            icon="video"
            title="视频通话"
            subtitle="与 TA 面对面视频沟通"
            onTap={() => route.close('video')}
          />
          <ChatSheetActionTile
            icon="phone"
            title="语音通话"
            subtitle="与 TA 直接发起语音沟通"
            onTap={() => route.close('audio')}
          />
        </div>
      </XBottomDialogSheet>
    ),
  })
  if (mode === 'video') await actions.startVideoCall()
  if (mode === 'audio') await actions.startAudioCall()
}
