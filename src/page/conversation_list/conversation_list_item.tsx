import type { ConversationListLogic } from '../../logic/conversation_list/conversation_list_logic'
import { containsAppEmojiToken } from '../../model/common/app_emoji'
import { formatConversationTime } from '../../model/im/im_time_util'
import type { ImConversationItemVm } from '../../model/im/im_view_models'
import { ChatAvatar } from '../common/avatar/chat_avatar'
import { AppEmojiRichText } from '../common/emoji/app_emoji_rich_text'
import { ConversationIcon } from './conversation_icon'
import css from './conversation_list_item.module.css'

interface ConversationListItemProps {
  readonly item: ImConversationItemVm
  readonly list: Pick<ConversationListLogic, 'now'>
}

/** Whom one talks to, and what was said last. Until it is known who that is, their id isn't shown for a name. */
export function ConversationListItem({ item, list }: ConversationListItemProps) {
  const { displayName, id, profile } = item
  return (
    <button
      type="button"
      class={css.row}
      data-key={`conversation_item_${id}`}
      data-press={id}
      data-ink=""
      data-unknown={!profile || undefined}
    >
      <ChatAvatar
        size={60}
        avatarUrl={profile?.avatar}
        avatarFrameUrl={profile?.avatarFrame}
        frameSnapshot={profile?.avatarFrameSnapshot}
        name={displayName}
        initialBackgroundColor={profile ? undefined : '#e6eaee'}
        initialTextColor={profile ? undefined : 'transparent'}
      />
      <span class={css.nameLine}>
        <b class={css.name}>{displayName}</b>
        {item.isPinned && (
          <i class={css.pinned} data-key="conversation_pinned_label">
            置顶
          </i>
        )}
      </span>
      <time class={css.time}>{formatConversationTime(item.sentAt, list.now)}</time>
      <Preview item={item} />
      <span class={css.mark}>
        <Mark item={item} />
      </span>
    </button>
  )
}

function Preview({ item }: { readonly item: ImConversationItemVm }) {
  const text = item.hasDraft ? `[草稿] ${item.draftText}` : item.lastMessageText.trim() || '暂无消息'
  return (
    <span class={css.preview} data-draft={item.hasDraft || undefined}>
      {containsAppEmojiToken(text) ? (
        <AppEmojiRichText
          text={text}
          emojiSize={16}
          maxLines={1}
          dataKey={`conversation_preview_emoji_${item.id}`}
        />
      ) : (
        text
      )}
    </span>
  )
}

function Mark({ item: { isMuted, unreadCount } }: { readonly item: ImConversationItemVm }) {
  if (unreadCount > 0) {
    return isMuted ? (
      <i class={css.dot} data-key="conversation_muted_unread_dot" />
    ) : (
      <b class={css.badge}>{unreadCount < 100 ? unreadCount : '99+'}</b>
    )
  }
  return isMuted ? <ConversationIcon name="bellOff" size={16} dataKey="conversation_muted_icon" /> : null
}
