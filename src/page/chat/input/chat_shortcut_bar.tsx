/*
 * Draws the row of shortcuts below the field from one table, in the table's order. A tap passes
 * the chat to the entry's `run`, which opens a sheet or starts sending pictures through the chat.
 * The voice shortcut does both: it waits for its sheet and then sends what was recorded.
 */
import { registry } from '../../../lib_base/controller/registry'
import { openSheet } from '../../../lib_base/routers/open_page'
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import { AppPermissionService } from '../../../service/permission/app_permission_service'
import type { ChatIconName } from '../chat_icon'
import { ChatPictureButton } from '../chat_picture_button'
import { showChatCallSheet } from '../sheets/chat_call_sheet'
import { showChatVoiceInputSheet } from '../voice/chat_voice_input_sheet'
import css from './chat_input_panel.module.css'

interface Shortcut {
  /**
   * Also serves as the list key and as part of the data keys, so no two shortcuts may share one.
   */
  readonly label: string
  readonly icon: ChatIconName
  readonly picture: string
  /**
   * The bar drops the result, so whatever has to follow belongs inside `run` itself.
   */
  readonly run: (chat: ChatDetail) => unknown
}

const shortcuts: readonly Shortcut[] = [
  { label: '语音/视频', icon: 'phone', picture: 'call', run: showChatCallSheet },
  {
    label: '图片',
    icon: 'picture',
    picture: 'image',
    run: (chat) => chat.sending.pickAndSendGalleryImages(),
  },
  {
    label: '礼物',
    icon: 'gift',
    picture: 'gift',
    // The sheet is opened by its route name and gets the chat's own gifts object as its counter.
    run: ({ gifts }) => openSheet('/gift/sheet', { counter: gifts }),
  },
  { label: '相机', icon: 'camera', picture: 'camera', run: (chat) => chat.sending.captureAndSendImage() },
  { label: '语音', icon: 'microphone', picture: 'mic', run: recordAndSend },
]

/**
 * A function declaration, because the table above names it while the module is still loading; a
 * const down here would not be ready by then.
 */
async function recordAndSend(chat: ChatDetail): Promise<void> {
  const { sending, voice } = chat
  // Looked up at the tap and not on import, so the registry is not needed until someone records.
  const permissions = registry.find(AppPermissionService)
  const recorded = await showChatVoiceInputSheet(chat, { media: voice.media, permissions })
  // A sheet that ends without a recording gives nothing, and then nothing is sent.
  if (recorded) await sending.sendVoiceMessage(recorded.durationMs, recorded.path)
}

export const ChatShortcutBar = ({ chat, isEnabled }: { chat: ChatDetail; isEnabled: boolean }) => (
  <div class={css.shortcuts} data-key="chat_detail_shortcut_bar">
    {shortcuts.map(({ label, icon, picture, run }) => (
      <ChatPictureButton
        key={label}
        picture={`figma_icon_${picture}`}
        icon={icon}
        size={34}
        label={label}
        dataKey={`chat_detail_shortcut_${label}`}
        pictureKey={`chat_detail_shortcut_${label}_figma_icon`}
        isEnabled={isEnabled}
        onTap={() => void run(chat)}
      />
    ))}
  </div>
)
