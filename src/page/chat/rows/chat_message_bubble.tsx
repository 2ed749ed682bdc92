/*
 * Lays out one row: the time if asked for, then the avatar beside the content, with the send state
 * only for the user's own messages. The caller decides about the time, because that depends on the
 * row before.
 */
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import { formatChatTime } from '../../../model/im/im_time_util'
import type { ImChatMessageVm } from '../../../model/im/im_view_models'
import css from './chat_message_bubble.module.css'
import { MessageAvatar } from './message_avatar'
import { MessageContent } from './message_content'
import { SendState } from './send_state'

/**
 * The cards take this by a type-only import, which is gone at run time, so they do not load the
 * bubble in return.
 */
export interface MessageProps {
  readonly chat: ChatDetail
  readonly message: ImChatMessageVm
}

/** A row of a chat: who says it, what, when, and whether it has gone out. */
export const ChatMessageBubble = ({ chat, message, showTime }: MessageProps & { showTime: boolean }) => (
  <article
    class={css.message}
    data-own={message.isOutgoing || undefined}
    data-key={`chat_message_${message.stableKey}`}
  >
    {showTime && (
      <time class={css.time} data-key={`chat_message_time_${message.stableKey}`}>
        {formatChatTime(message.sentAt)}
      </time>
    )}
    <div class={css.row}>
      <MessageAvatar chat={chat} message={message} />
      <div class={css.content}>
        {message.isOutgoing && <SendState chat={chat} message={message} />}
        <MessageContent chat={chat} message={message} />
      </div>
    </div>
  </article>
)
