/*
 * Draws a call as a card with a sign for its kind, a title and a line that depends on which side
 * the message is from. The whole card is one tap target that hands the message to the chat's
 * actions.
 */
import type { ImCallMessageContent } from '../../../model/im/im_call_message_content'
import type { MessageProps } from './chat_message_bubble'
import { MessageCard } from './message_card'
import css from './message_card.module.css'

/**
 * The keys are the values of a call's mediaMode, so a further mode needs a drawing here. Both
 * paths are drawn in a 24 by 24 box and shown at 20.
 */
const signs = {
  audio:
    'M6.6 3.5 9 3a1.4 1.4 0 0 1 1.6.8l1 2.4a1.4 1.4 0 0 1-.4 1.6L9.8 9a11.4 11.4 0 0 0 5.2 5.2l1.2-1.4a1.4 1.4 0 0 1 1.6-.4l2.4 1a1.4 1.4 0 0 1 .8 1.6l-.5 2.4a2 2 0 0 1-2 1.6A14.9 14.9 0 0 1 5 5.5 2 2 0 0 1 6.6 3.5Z',
  video:
    'M5 6h8.5A2.5 2.5 0 0 1 16 8.5v7a2.5 2.5 0 0 1-2.5 2.5H5a2.5 2.5 0 0 1-2.5-2.5v-7A2.5 2.5 0 0 1 5 6Zm12.5 4.3 3-2.1a.7.7 0 0 1 1 .6v6.4a.7.7 0 0 1-1 .6l-3-2.1Z',
}

/** A call that took place, or that came to nothing. A tap calls again. */
export const CallCard = ({ chat, message, call }: MessageProps & { call: ImCallMessageContent }) => (
  <MessageCard
    message={message}
    class={css.call}
    tapKey="chat_message_call"
    cardKey="chat_message_call_card"
    onTap={() => chat.actions.callAgain(message)}
  >
    <span class={css.badge}>
      <svg width="20" height="20" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
        <path d={signs[call.mediaMode]} />
      </svg>
    </span>
    <span class={css.words} data-key={`chat_message_call_content_${message.stableKey}`}>
      <strong class={css.name}>{call.title}</strong>
      <span class={css.about}>{call.bubbleSubtitle(message.isOutgoing)}</span>
    </span>
  </MessageCard>
)
