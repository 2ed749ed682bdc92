import type { ComponentChildren } from 'preact'
import { containsAppEmojiToken } from '../../../model/common/app_emoji'
import { orderStatusActionButtonForMessage } from '../../../model/im/im_message_action_util'
import { ChatBubbleFrame } from '../../common/chat_bubble/chat_bubble_frame'
import { AppEmojiRichText } from '../../common/emoji/app_emoji_rich_text'
import { CallCard } from './call_card'
import type { MessageProps } from './chat_message_bubble'
import { GiftCard } from './gift_card'
import { ImageMessage } from './image_message'
import css from './message_content.module.css'
import { NoticeText } from './notice_text'
import { VoiceMessage } from './voice_message'

/** What a message says, in its bubble or as a card. */
export function MessageContent({ chat, message }: MessageProps) {
  const { callContent, giftContent, messageType, stableKey, sysNotifyContent } = message
  if (message.isImageLike) return <ImageMessage chat={chat} message={message} />
  if (messageType === 'voice')
    return (
      <WornBubble chat={chat} message={message}>
        <VoiceMessage chat={chat} message={message} />
      </WornBubble>
    )
  if (messageType === 'call' && callContent)
    return <CallCard chat={chat} message={message} call={callContent} />
  if (messageType === 'gift' && giftContent)
    return <GiftCard chat={chat} message={message} gift={giftContent} />
  if (messageType === 'sysNotify' && sysNotifyContent) {
    const { button, extra, previewText } = sysNotifyContent
    return (
      <ChatBubbleFrame messageId={stableKey}>
        <NoticeText
          text={previewText}
          button={button}
          extra={extra}
          dataKey={`chat_message_sys_notify_${stableKey}`}
          buttonKey={`chat_message_sys_notify_button_${stableKey}`}
        />
      </ChatBubbleFrame>
    )
  }
  const text = message.previewText.trim()
  const button = message.message && orderStatusActionButtonForMessage(message.message)
  return (
    <WornBubble chat={chat} message={message}>
      {button ? (
        <NoticeText
          text={text}
          button={button}
          extra={sysNotifyContent?.extra ?? {}}
          dataKey={`chat_message_order_status_${stableKey}`}
          buttonKey={`chat_message_order_status_button_${stableKey}`}
        />
      ) : (
        <p class={css.text} data-selectable="">
          {containsAppEmojiToken(text) ? <AppEmojiRichText text={text} /> : text}
        </p>
      )}
    </WornBubble>
  )
}

const WornBubble = ({ chat, message, children }: MessageProps & { children: ComponentChildren }) => (
  <ChatBubbleFrame
    messageId={message.stableKey}
    isOwn={message.isOutgoing}
    bubble={message.isOutgoing ? chat.selfChatBubbleSnapshot : chat.peerProfile?.chatBubble}
  >
    {children}
  </ChatBubbleFrame>
)
