/*
 * Turns the user's conversations into the few rows of the room's message panel. Conversations are
 * sorted by time, turned into rows or dropped, then cut to the limit with one system notice on
 * top. Names and pictures are added afterwards, row by row, from a profile.
 */
import type { ImChatProfile } from '../../../model/im/im_chat_profile'
import {
  buildImConversationKey,
  normalizeImTargetUserId,
  resolveImConversationType,
} from '../../../model/im/im_conversation_identity'
import { imSystemUserId } from '../../../model/im/im_identifiers'
import { messageStableId, previewTextForMessage } from '../../../model/im/im_message_util'
import { formatConversationTime } from '../../../model/im/im_time_util'
import type { LiveRoomMessagePanelItem } from '../../../model/live_room/room/live_room_message_panel_item'
import type { ImConversation } from '../../../platform/im/im_conversation'

/**
 * The limit includes the notice: with one, five conversations fit; without one, six.
 */
const most = 6

/** The rows as the panel shows them: the newest system notice, and then the latest conversations. */
export function sortMessagePanelItems(
  items: readonly LiveRoomMessagePanelItem[],
): readonly LiveRoomMessagePanelItem[] {
  // Takes the first notice in the given order, so the list must come newest first for this to be
  // the newest. Further notices are dropped.
  const notice = items.find(({ kind }) => kind === 'systemNotice')
  const others = items
    .filter(({ kind }) => kind !== 'systemNotice')
    .sort((a, b) => b.sortTimestampMillis - a.sortTimestampMillis)
  return [...(notice ? [notice] : []), ...others].slice(0, most)
}

/** Rows for what the user has in the message tab, without the people's names and faces. */
export const messagePanelItemsOf = (
  conversations: readonly ImConversation[],
  now?: number,
): readonly LiveRoomMessagePanelItem[] => {
  // `toSorted` leaves the caller's list alone. Sorting before the rows are made is what puts the
  // newest notice first for `sortMessagePanelItems`.
  const newestFirst = conversations.toSorted((a, b) => timeOf(b) - timeOf(a))
  return sortMessagePanelItems(newestFirst.flatMap((conversation) => itemOf(conversation, now) ?? []))
}

/** A new message gives the row a new id, so that it counts as a row that nobody has seen yet. */
function itemOf(conversation: ImConversation, now?: number): LiveRoomMessagePanelItem | undefined {
  const { lastMessage, draft = '', unreadCount = 0 } = conversation
  const type = resolveImConversationType({ conversation })
  const target = normalizeImTargetUserId(conversation.targetId)
  const isNotice = type === 'system'
  // An unsent draft takes precedence over the last message, marked with a prefix.
  const preview = draft.trim() === '' ? previewTextForMessage(lastMessage).trim() : `[草稿] ${draft.trim()}`
  // Without preview text there is no row. Apart from system notices, only private conversations
  // with a known target get one.
  if (preview === '' || (!isNotice && (type !== 'private' || target === ''))) return undefined
  const time = timeOf(conversation)
  // The key goes into the row's id together with the message id, unread count and time. A change
  // in any of them gives a new id, so reading messages (unread 2 to 0) does so as well.
  const key = buildImConversationKey(type, target)
  return {
    id: [key, messageStableId(lastMessage), unreadCount, time].join('_'),
    kind: isNotice ? 'systemNotice' : 'conversation',
    title: isNotice ? '系统通知' : target,
    preview,
    avatarUrl: '',
    avatarFrameUrl: '',
    targetUserId: isNotice ? imSystemUserId : target,
    timestampLabel: formatConversationTime(time, now),
    sortTimestampMillis: time,
    statusLabel: '',
    tags: [],
    unreadCount: Math.max(0, unreadCount),
    inviteStatus: isNotice ? 'hidden' : 'available',
  }
}

/**
 * `||` also skips a time of zero: sent 0 and received 5000 gives 5000. Without a usable message
 * time the conversation's own operation time counts.
 */
const timeOf = ({ lastMessage, operationTime = 0 }: ImConversation): number =>
  lastMessage?.sentTime || lastMessage?.receivedTime || operationTime

/** Says who the row's person is. */
export function introduce(
  item: LiveRoomMessagePanelItem,
  profile: ImChatProfile | undefined,
): LiveRoomMessagePanelItem {
  // Notices keep their fixed title. For people, a blank display name leaves the old title, but the
  // avatar fields are taken from the profile even when empty.
  if (!profile || item.kind === 'systemNotice') return item
  return {
    ...item,
    title: profile.displayName.trim() || item.title,
    avatarUrl: profile.avatar,
    avatarFrameUrl: profile.avatarFrame,
    avatarFrame: profile.avatarFrameSnapshot,
  }
}
