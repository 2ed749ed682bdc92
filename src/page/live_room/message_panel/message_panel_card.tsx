/*
 * Draws one row of the chat list from a single item and reports taps through two callbacks,
 * keeping no state of its own. The row has two buttons side by side, a large one that opens the
 * chat and a small one that invites. Optional parts, such as the unread badge, the tags and the
 * time, are left out of the markup when the item has nothing for them. The picture and the preview
 * each choose between two ways of drawing, by the item's kind and by its text.
 */
import { containsAppEmojiToken } from '../../../model/common/app_emoji'
import type { LiveRoomMessagePanelItem } from '../../../model/live_room/room/live_room_message_panel_item'
import { AppEmojiRichText } from '../../common/emoji/app_emoji_rich_text'
import { LineIcon } from '../../common/icons/line_icon'
import { LiveRoomAvatar } from '../pieces/live_room_image'
import css from './message_panel_card.module.css'

/**
 * Three strokes in one path: the bell's body, the clapper below it and the stem on top.
 */
const bellPath =
  'M18 16H6c1.2-1.3 1.5-3 1.5-5.5a4.5 4.5 0 0 1 9 0c0 2.5.3 4.2 1.5 5.5zM10 19.2a2.2 2.2 0 0 0 4 0M12 3.5V6'

interface MessagePanelCardProps {
  readonly item: LiveRoomMessagePanelItem
  readonly onOpen: () => void
  /**
   * Called on each tap of the invite button, also when the item already says invited. Whoever
   * passes it has to cope with repeats.
   */
  readonly onInvite: () => void
}

/** One chat: a tap opens it, and its button asks the other into the room. */
export function MessagePanelCard({ item, onOpen, onInvite }: MessagePanelCardProps) {
  // `id` goes into the data keys alone; it isn't shown to the user.
  const { id, title, unreadCount, inviteStatus, timestampLabel } = item
  // The invite button stands beside the opening button and not within it: HTML allows no button
  // inside another, and a tap on it would also open the chat. The badge shows 99 as '99' and 100
  // as '99+', and is absent at 0. `data-done` becomes undefined unless invited, which drops the
  // attribute, so a style can select on its mere presence.
  return (
    <li class={css.row}>
      <button type="button" class={css.open} data-key={`live_room_message_panel_item_${id}`} onClick={onOpen}>
        <Avatar item={item} />
        <span class={css.words}>
          <span class={css.titleLine}>
            <b>{title}</b>
            {unreadCount > 0 && (
              <i data-key={`live_room_message_panel_unread_badge_${id}`}>
                <span data-key={`live_room_message_panel_unread_badge_text_${id}`}>
                  {unreadCount > 99 ? '99+' : unreadCount}
                </span>
              </i>
            )}
          </span>
          <Preview item={item} />
          {item.tags.length > 0 && (
            <span class={css.tags}>
              {item.tags.map((tag, at) => (
                <small key={tag} data-key={`live_room_message_panel_tag_${id}_${at}`}>
                  {tag}
                </small>
              ))}
            </span>
          )}
        </span>
      </button>
      <span class={css.side}>
        {timestampLabel !== '' && (
          <time data-key={`live_room_message_panel_time_${id}`}>{timestampLabel}</time>
        )}
        {inviteStatus !== 'hidden' && (
          <button
            type="button"
            data-done={inviteStatus === 'invited' || undefined}
            data-key={`live_room_message_panel_action_${id}`}
            onClick={onInvite}
          >
            {inviteStatus === 'invited' ? '已邀请' : '邀请'}
          </button>
        )}
      </span>
    </li>
  )
}

/**
 * System notices have no person behind them and get the bell; the other kinds get the avatar with
 * its frame, and the title serves as its name.
 */
const Avatar = ({ item }: { readonly item: LiveRoomMessagePanelItem }) =>
  item.kind === 'systemNotice' ? (
    <span class={css.bell}>
      <LineIcon path={bellPath} size={24} />
    </span>
  ) : (
    <LiveRoomAvatar
      size={46}
      avatar={item.avatarUrl}
      avatarFrameUrl={item.avatarFrameUrl}
      avatarFrame={item.avatarFrame}
      name={item.title}
      scene="bubble"
    />
  )

/**
 * Text without an emoji token is put in as it is, which spares it the rich text widget. The limit
 * of two lines is passed to that widget; plain text depends on the style of the span around it.
 */
const Preview = ({ item: { id, preview } }: { readonly item: LiveRoomMessagePanelItem }) => (
  <span class={css.preview}>
    {containsAppEmojiToken(preview) ? (
      <AppEmojiRichText
        text={preview}
        emojiSize={16}
        maxLines={2}
        dataKey={`live_room_message_panel_preview_emoji_${id}`}
      />
    ) : (
      preview
    )}
  </span>
)
