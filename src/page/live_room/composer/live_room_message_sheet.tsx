import { useLayoutEffect, useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { assetUrl } from '../../../lib_base/util/asset_url'
import { CrossFade } from '../../../lib_base/widgets/basic/cross_fade'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { keepKeyboard } from '../../../lib_base/widgets/text_field/keep_keyboard'
import type { LiveRoomMessages } from '../../../logic/live_room/live_room'
import { AppEmojiPanel } from '../../common/emoji/app_emoji_panel'
import { AppEmojiTextField } from '../../common/emoji/app_emoji_text_field'
import css from './live_room_message_sheet.module.css'
import { RoomComposer } from './room_composer'

interface MessageSheetOptions {
  /** Opens with the emoji instead of the phone's keyboard. */
  readonly initiallyShowEmojiPanel?: boolean
}

/** Lets the user write on the room's public screen. Done when the sheet is gone. */
export const showLiveRoomMessageSheet = (
  page: Route,
  messages: LiveRoomMessages,
  { initiallyShowEmojiPanel = false }: MessageSheetOptions = {},
): Promise<void> =>
  XDialog.showBottomSheet<void>({
    page,
    barrierLabel: '发送语音厅消息',
    builder: (sheet) => (
      <MessageSheet sheet={sheet} messages={messages} startsWithEmoji={initiallyShowEmojiPanel} />
    ),
  })

interface MessageSheetProps {
  readonly sheet: Route
  readonly messages: LiveRoomMessages
  readonly startsWithEmoji: boolean
}

function MessageSheet({ sheet, messages, startsWithEmoji }: MessageSheetProps) {
  const [composer] = useState(() => new RoomComposer(messages, startsWithEmoji))
  useLayoutEffect(() => () => composer.close(), [composer])
  const { text, isEmojiOpen, isSending } = composer
  const send = async () => {
    if (await composer.send()) sheet.close()
  }
  return (
    <XBottomDialogSheet
      surfaceKey="live_room_message_sheet"
      backgroundColor="#ffffff"
      bodyPadding={{ left: 15, top: 12, right: 15, bottom: 12 }}
      animateSizeMs={180}
    >
      <div class={css.row} onPointerDown={keepKeyboard}>
        <div class={css.pill} data-key="live_room_message_input_pill">
          <AppEmojiTextField
            controller={text}
            class={css.field}
            placeholder="聊聊天吧!"
            label="消息"
            maxLength={50}
            enterKeyHint="send"
            autofocus={!startsWithEmoji}
            onSubmit={() => void send()}
            onTap={() => {
              composer.isEmojiOpen = false
            }}
            fieldRef={(field) => {
              composer.field = field
            }}
            dataKey="live_room_message_input"
          />
          <button
            type="button"
            class={css.emoji}
            aria-label={isEmojiOpen ? '键盘' : '表情'}
            disabled={isSending}
            data-key="live_room_message_emoji_button"
            onClick={() => composer.toggleEmoji()}
          >
            <i
              style={{ '--icon': `url("${assetUrl('assets/live_room/icons/audio_room_emoji_icon.webp')}")` }}
            />
          </button>
        </div>
        <button
          type="button"
          class={css.send}
          disabled={!composer.canSend}
          data-idle={(!composer.canSend && !isSending) || undefined}
          data-key="live_room_message_send_button"
          onClick={() => void send()}
        >
          {isSending ? <Spinner size={16} /> : '发送'}
        </button>
      </div>
      <CrossFade of={isEmojiOpen ? 'emoji' : 'nothing'}>
        {isEmojiOpen ? (
          <div class={css.panel} data-key="live_room_message_emoji_panel_slot">
            <AppEmojiPanel
              onEmoji={(entry) => text.insertEmoji(entry)}
              onDelete={() => text.deleteBeforeSelection()}
            />
          </div>
        ) : (
          <div data-key="live_room_message_emoji_panel_empty" />
        )}
      </CrossFade>
    </XBottomDialogSheet>
  )
}
