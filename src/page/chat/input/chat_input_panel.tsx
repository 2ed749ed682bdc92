/*
 * Draws the place where the user writes: a notice if there is one, the field with its buttons, the
 * shortcuts and the slot for the emoji. Text and emoji state live in the ChatInput, while the
 * draft, the notice and the sending state come from the chat. Typing reports to the draft
 * directly, and emoji reach it through the ChatInput, so both ways keep the draft in step with the
 * field.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import { useRoute } from '../../../lib_base/routers/route_context'
import { keepKeyboard } from '../../../lib_base/widgets/text_field/keep_keyboard'
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import { AppEmojiPanel } from '../../common/emoji/app_emoji_panel'
import { AppEmojiTextField } from '../../common/emoji/app_emoji_text_field'
import { ChatIcon, type ChatIconName } from '../chat_icon'
import type { ChatInput } from './chat_input'
import css from './chat_input_panel.module.css'
import { ChatShortcutBar } from './chat_shortcut_bar'

interface ChatInputPanelProps {
  readonly chat: ChatDetail
  readonly input: ChatInput
}

export function ChatInputPanel({ chat, input }: ChatInputPanelProps) {
  const notice = chat.inputNotice
  // Any notice closes the field itself. A message on its way only stops the buttons and the
  // shortcuts, so the user can go on writing meanwhile.
  const isEnabled = notice === ''
  const isInteractive = isEnabled && !chat.sending.isSending
  // The enter key comes here as well as the button. The field stays open during sending, so the
  // check has to be made here too.
  const send = () => isInteractive && input.send()
  // When a notice closes the field, an open emoji panel or keyboard would be left with nothing to
  // write into, so both are put away.
  useLayoutEffect(() => {
    if (!isEnabled) input.rest()
  }, [isEnabled, input])
  return (
    <div class={css.panel} data-key="chat_detail_input_panel">
      {notice && <p class={css.notice}>{notice}</p>}
      <div class={css.row} onPointerDown={keepKeyboard}>
        <AppEmojiTextField
          controller={input.text}
          class={css.field}
          placeholder="请输入"
          label="消息"
          maxLength={500}
          enterKeyHint="send"
          isKept
          disabled={!isEnabled}
          onChange={(text) => chat.draft.onDraftChanged(text)}
          onSubmit={send}
          onTap={() => input.isEmojiOpen && input.showKeyboard()}
          fieldRef={(field) => {
            // ChatInput focuses and blurs this element, and looks from it for an ancestor marked
            // data-keyboard.
            input.field = field
          }}
          dataKey="chat_detail_input"
        />
        <InputButton
          icon={input.isEmojiOpen ? 'keyboard' : 'smile'}
          label="表情"
          isEnabled={isInteractive}
          onTap={() => input.toggleEmoji()}
        />
        <InputButton icon="send" label="发送" isEnabled={isInteractive} onTap={send} />
      </div>
      <ChatShortcutBar chat={chat} isEnabled={isInteractive} />
      <EmojiSlot input={input} />
    </div>
  )
}

interface InputButtonProps {
  readonly icon: ChatIconName
  readonly label: string
  readonly isEnabled: boolean
  readonly onTap: () => void
}

const InputButton = ({ icon, label, isEnabled, onTap }: InputButtonProps) => (
  <button
    type="button"
    class={css.button}
    data-icon={icon}
    data-ink=""
    title={label}
    aria-disabled={!isEnabled || undefined}
    onClick={() => isEnabled && onTap()}
  >
    <ChatIcon name={icon} size={26} />
  </button>
)

function EmojiSlot({ input }: { input: ChatInput }) {
  const { isEmojiOpen, isForKeyboard } = input
  const route = useRoute()
  const wasOpen = useRef(false)
  // Stays true after the first opening. The emoji panel is therefore not built until it is wanted,
  // and is kept afterwards instead of being built anew each time.
  wasOpen.current ||= isEmojiOpen
  // Going back closes the emoji first, as it does with the phone's keyboard.
  useLayoutEffect(() => {
    // While the emoji are closed nothing is intercepted, and going back leaves the chat as usual.
    if (!isEmojiOpen) return
    // Inside another page it is the outer page that has to be asked. What interceptBack returns
    // becomes the effect's cleanup, so the interception ends when the emoji close.
    return (route?.page ?? route)?.interceptBack(() => {
      input.rest()
      return true
    })
  }, [isEmojiOpen, route, input])
  return (
    <div class={css.slot} data-open={isEmojiOpen || undefined} data-for-keyboard={isForKeyboard || undefined}>
      <div class={css.emoji}>
        {wasOpen.current && (
          <AppEmojiPanel onEmoji={(entry) => input.addEmoji(entry)} onDelete={() => input.deleteLast()} />
        )}
      </div>
    </div>
  )
}
