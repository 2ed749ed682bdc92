/*
 * Draws a gift as a card with its picture, name, count and price, and asks the chat's gift effects
 * to replay it on a tap. Missing values are covered here: a count below one reads as x1, and a
 * price below one gives way to the word for a gift.
 */
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { ImGiftMessageContent } from '../../../model/im/im_gift_message_content'
import { ChatIcon } from '../chat_icon'
import type { MessageProps } from './chat_message_bubble'
import { MessageCard } from './message_card'
import css from './message_card.module.css'

/** A gift that was sent. A tap plays its effect again. */
export function GiftCard({ chat, message, gift }: MessageProps & { gift: ImGiftMessageContent }) {
  const { stableKey } = message
  const price = gift.displayTotalPriceDiamond
  // An address of nothing but blanks counts as none and leads straight to the drawn box, without
  // an attempt to load it.
  const icon = gift.giftIcon.trim()
  return (
    <MessageCard
      message={message}
      class={css.gift}
      label="重播礼物特效"
      tapKey="chat_message_gift_tap"
      cardKey="chat_message_gift"
      onTap={() => chat.giftEffects.replay(message)}
    >
      <span class={css.icon}>
        {icon === '' ? (
          <GiftBox />
        ) : (
          <LoadImage url={icon} width={46} height={46} fit="contain" errorBuilder={GiftBox} />
        )}
      </span>
      <span class={css.words}>
        <strong class={css.name} data-key={`chat_message_gift_name_${stableKey}`}>
          {gift.displayName}
        </strong>
        <span class={css.count} data-key={`chat_message_gift_count_${stableKey}`}>
          x{Math.max(1, gift.giftCount)}
        </span>
        <span class={css.price}>
          <svg width="12" height="12" viewBox="0 0 12 12" fill="currentColor" aria-hidden="true">
            <path d="M3.2 1.5h5.6L11.5 5 6 10.8.5 5Z" />
          </svg>
          {price < 1 ? '礼物' : `${price}钻`}
        </span>
      </span>
    </MessageCard>
  )
}

/**
 * Stands in both when a gift names no picture and when its picture fails to load. It may be
 * defined below the card, since it is read only when a card is drawn.
 */
const GiftBox = () => (
  <span class={css.box}>
    <ChatIcon name="gift" size={26} />
  </span>
)
