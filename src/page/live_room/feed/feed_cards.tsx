/*
 * Draws the rows of a room's public screen and the card of a featured message. FeedLine chooses a
 * card by the line's kind: chat and gift cards share a sender row and a chat bubble, while
 * announcements and events show only their text. No state is kept here; what is drawn follows from
 * the props, and a tap on an avatar hands the whole line back through `onSenderTap`.
 */
import { digitsOf } from '../../../lib_base/util/characters'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import {
  parseLiveRoomGiftMessage,
  receiversInWords,
} from '../../../model/live_room/events/live_room_gift_message_parts'
import type {
  LiveRoomFeaturedMessageData,
  LiveRoomMessageItem,
} from '../../../model/live_room/room/live_room_records'
import { type ChatBubblePart, ChatBubbleShell } from '../../common/chat_bubble/chat_bubble_shell'
import { AppEmojiRichText } from '../../common/emoji/app_emoji_rich_text'
import { LiveRoomAvatar } from '../pieces/live_room_image'
import css from './feed_cards.module.css'
import { LiveRoomGiftIcon } from './live_room_gift_icon'

interface FeedLineProps {
  readonly line: LiveRoomMessageItem
  readonly scale: number
  readonly onSenderTap?: (line: LiveRoomMessageItem) => void
}

/** One line of the public screen, as its kind asks. */
export function FeedLine(props: FeedLineProps) {
  const { line } = props
  if (line.kind === 'publicChat') return <PublicMessageCard {...props} />
  if (line.kind === 'gift') return <GiftMessageCard {...props} />
  if (line.kind === 'announcement') return <AnnouncementCard id={line.id} text={line.text} />
  // A kind that isn't named above, such as `system`, ends up as a chip, so a new kind shows its
  // plain text until it gets a card.
  return <EventChip line={line} />
}

const PublicMessageCard = (props: FeedLineProps) => {
  const { line } = props
  return (
    <div class={css.message} data-key={`live_room_public_message_${line.id}`}>
      <Sender {...props} kind="public" size={26} name={line.senderNickname.trim() || '系统提示'} />
      <ChatBubbleShell
        bubble={line.senderChatBubble}
        class={`${css.bubble} ${css.words}`}
        keyOf={keysOf('live_room_public_message_bubble', line.id)}
      >
        <AppEmojiRichText text={line.text} maxLines={3} />
      </ChatBubbleShell>
    </div>
  )
}

const GiftMessageCard = (props: FeedLineProps) => {
  const { line } = props
  // When this yields nothing, the bubble falls back to the raw text of the line, so a gift message
  // in an unexpected form is still shown.
  const parts = parseLiveRoomGiftMessage(line.text)
  // `||` and not `??`, as a blank nickname is an empty string after trimming and has to give way
  // to the name found in the text. The fixed label serves when the text couldn't be parsed either.
  const name = line.senderNickname.trim() || (parts?.senderName ?? '礼物消息')
  return (
    <div class={`${css.message} ${css.gift}`} data-key={`live_room_gift_message_${line.id}`}>
      <Sender {...props} kind="gift" size={24} name={name} />
      <ChatBubbleShell
        bubble={line.senderChatBubble}
        class={`${css.bubble} ${css.present}`}
        keyOf={keysOf('live_room_gift_message_bubble', line.id)}
      >
        <div class={css.presentRow}>
          <LiveRoomGiftIcon
            icon={line.giftIconAsset}
            class={css.giftIcon}
            keyOf={(part) => `live_room_gift_message_${part}_${line.id}`}
          />
          {parts ? (
            <span class={css.giftText}>
              <b class={css.giver}>{parts.senderName}</b> 送给{' '}
              <b class={css.receiver}>{receiversInWords(parts.receiverName)}</b>{' '}
              <b class={css.giftName}>{parts.giftName}</b>
              <b class={css.quantity}> ×{parts.quantityText}</b>
            </span>
          ) : (
            <AppEmojiRichText text={line.text} maxLines={3} />
          )}
        </div>
      </ChatBubbleShell>
    </div>
  )
}

/**
 * Fixes prefix and id, and returns the function that the bubble asks for the key of each part.
 * With prefix `p` and id `7`, the plain part gets `p_7`, the surface `p_surface_7`, the material
 * `p_asset_7`, and any other part `p_corner_7_` with its own name at the end.
 */
function keysOf(prefix: string, id: string): (part: ChatBubblePart) => string {
  return (part) => {
    if (part === 'plain') return `${prefix}_${id}`
    if (part === 'surface') return `${prefix}_surface_${id}`
    if (part === 'material') return `${prefix}_asset_${id}`
    return `${prefix}_corner_${id}_${part}`
  }
}

interface SenderProps extends FeedLineProps {
  readonly kind: 'public' | 'gift'
  readonly size: number
  readonly name: string
}

const Sender = ({ line, scale, onSenderTap, kind, size, name }: SenderProps) => (
  <div class={css.sender}>
    <SenderAvatar {...{ line, scale, onSenderTap, kind, size, name }} />
    <span class={css.name}>{name}</span>
    <LevelBadge text={line.badgeText} />
  </div>
)

/**
 * Either source is enough: the plain URL or the image of the snapshot. Without a snapshot the
 * optional chain gives undefined, which would differ from an empty string and count as a frame;
 * `?? ''` prevents that.
 */
export const hasAvatarFrame = ({ senderAvatarFrameUrl, senderAvatarFrame }: LiveRoomMessageItem): boolean =>
  senderAvatarFrameUrl.trim() !== '' || (senderAvatarFrame?.displayImageUrl.trim() ?? '') !== ''

function SenderAvatar({ line, scale, onSenderTap, kind, size, name }: SenderProps) {
  // A sender without an id can't be tapped: the blank id disables the button and leaves its key
  // empty.
  const userId = line.senderUserId.trim()
  const isFramed = hasAvatarFrame(line)
  // The space left for the ring on each side, before scaling. Without a frame the picture shrinks
  // by twice that: 26 - 2 × 1.8 = 22.4 for chat, 24 - 2 × 1.6 = 20.8 for gifts. A framed avatar
  // has no ring and keeps its full size.
  const ring = kind === 'public' ? 1.8 : 1.6
  return (
    <button
      type="button"
      class={css.avatar}
      aria-label={name}
      data-ring={isFramed ? undefined : kind}
      data-key={userId && `live_room_${kind}_message_avatar_${line.id}_${userId}`}
      disabled={!onSenderTap || userId === ''}
      onClick={() => onSenderTap?.(line)}
    >
      <LiveRoomAvatar
        size={(isFramed ? size : size - 2 * ring) * scale}
        avatar={line.senderAvatar}
        avatarFrameUrl={line.senderAvatarFrameUrl}
        avatarFrame={line.senderAvatarFrame}
        name={name}
        scene="chatBubbleFullFrame"
      />
    </button>
  )
}

/** A level's number, or a role as it is called. */
function LevelBadge({ text }: { readonly text: string }) {
  // Blank text draws no badge. Otherwise digits come first: `Lv.12` shows 12, while `房主` has no
  // digits and is shown whole.
  const words = text.trim()
  if (words === '') return null
  return (
    <span class={css.badge}>
      <LoadAssetImage url="assets/live_room/icons/audio_room_level_gold_icon.webp" />
      {digitsOf(words) || words}
    </span>
  )
}

interface FeaturedMessageCardProps {
  readonly roomId: string
  readonly message: LiveRoomFeaturedMessageData
  readonly scale: number
}

export function FeaturedMessageCard({ roomId, message, scale }: FeaturedMessageCardProps) {
  // The room's id makes the keys, so they are unique as long as a room shows one featured message
  // at a time.
  const id = `featured_${roomId}`
  const name = message.nickname.trim() || '精选消息'
  return (
    <div class={css.featured} data-key={`live_room_featured_message_${id}`}>
      <span data-key={`live_room_featured_message_avatar_${id}`}>
        <LiveRoomAvatar {...message} size={28 * scale} name={name} scene="chatBubbleFullFrame" />
      </span>
      <div>
        <div class={css.sender}>
          <span class={css.name}>{name}</span>
          <LevelBadge text={message.badgeText} />
        </div>
        <AppEmojiRichText text={message.message.trim()} maxLines={3} />
      </div>
    </div>
  )
}

interface AnnouncementCardProps {
  readonly id: string
  readonly text: string
}

export const AnnouncementCard = ({ id, text }: AnnouncementCardProps) => (
  <div class={css.announcement} data-key={`live_room_announcement_entry_${id}`}>
    <p>{text.trim()}</p>
  </div>
)

function EventChip({ line: { id, text, highlightText = '' } }: Pick<FeedLineProps, 'line'>) {
  // An empty highlight would be found at 0 and draw an empty mark, so it counts as not found. Only
  // the first match is marked: for `小北` in `欢迎 小北 进入房间`, `at` is 3 and `end` is 5, and the slices
  // on both sides keep their spaces.
  const at = highlightText === '' ? -1 : text.indexOf(highlightText)
  const end = at + highlightText.length
  return (
    <div class={css.event} data-key={`live_room_event_chip_${id}`}>
      <p>
        {at < 0 ? (
          text
        ) : (
          <>
            {text.slice(0, at)}
            <mark>{highlightText}</mark>
            {text.slice(end)}
          </>
        )}
      </p>
    </div>
  )
}
