/*
 * Reads one JSON row of the message panel into a typed record and decides whether a finished row
 * may be shown. `readMessagePanelItem` tries several spellings for each value and gives up early
 * when the row has nothing to display, so its caller has to drop the undefined results. `readKind`
 * and `readInviteStatus` turn free text into the two closed sets of names. `isShownInMessagePanel`
 * is a second gate, applied to rows from any source when the panel is read.
 */
import {
  type JsonMap,
  pick,
  readInt,
  readText,
  readTextList,
  readTruth,
  yesNoTruth,
} from '../../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'

export type LiveRoomMessagePanelItemKind = 'conversation' | 'systemNotice'
export type LiveRoomMessagePanelInviteStatus = 'hidden' | 'available' | 'invited'

/** One row of the panel that shows private chats inside a room. */
export interface LiveRoomMessagePanelItem {
  readonly id: string
  readonly kind: LiveRoomMessagePanelItemKind
  readonly title: string
  readonly preview: string
  readonly avatarUrl: string
  readonly avatarFrameUrl: string
  /**
   * Read from the same value as `avatarFrameUrl`, so the two describe one frame.
   */
  readonly avatarFrame?: AvatarFrameSnapshot
  readonly targetUserId: string
  readonly timestampLabel: string
  readonly sortTimestampMillis: number
  readonly statusLabel: string
  readonly tags: readonly string[]
  readonly unreadCount: number
  readonly inviteStatus: LiveRoomMessagePanelInviteStatus
}

/** Whether the panel can show the row: a conversation needs someone to talk to. */
export const isShownInMessagePanel = (row: LiveRoomMessagePanelItem): boolean =>
  [row.id, row.title, row.preview].every((text) => text.trim() !== '') &&
  (row.kind !== 'conversation' || row.targetUserId.trim() !== '')

/** Nothing for a row without a title or a preview. */
export function readMessagePanelItem(json: JsonMap, position: number): LiveRoomMessagePanelItem | undefined {
  const preview = readText(pick(json, 'preview', 'text', 'message', 'content'))
  const title = readText(pick(json, 'title', 'nickname', 'displayName', 'name'))
  if (preview === '' || title === '') return undefined
  const frame = pick(json, 'avatarFrame', 'avatarFrameSnapshot', 'avatarFrameUrl', 'senderAvatarFrame')
  const unread = readInt(pick(json, 'unreadCount', 'unread_count', 'badgeCount', 'messageUnreadCount'))
  // The count only supplies the default for the flag, and a count of 1 or more wins over it below.
  // A count of 0 with `unread: true` ends as 1, a count of 4 with `unread: false` stays 4, and 0
  // without a flag stays 0.
  const hasUnread = readTruth(pick(json, 'unread', 'hasUnread'), unread >= 1, yesNoTruth)
  return {
    id: readText(pick(json, 'id', 'messageId', 'conversationId'), `message_panel_${position}`),
    kind: readKind(pick(json, 'kind', 'type', 'itemType')),
    title,
    preview,
    avatarUrl: readText(pick(json, 'avatarAsset', 'avatar', 'senderAvatar')),
    avatarFrameUrl: AvatarFrameSnapshot.readDisplayUrl(frame),
    avatarFrame: AvatarFrameSnapshot.fromDynamic(frame),
    targetUserId: readText(pick(json, 'targetUserId', 'userId', 'uid')),
    timestampLabel: readText(pick(json, 'timestampLabel', 'timeText', 'time')),
    sortTimestampMillis: readInt(
      pick(
        json,
        'sortTimestampMillis',
        'timestampMillis',
        'latestMessageAtMillis',
        'updatedAtMillis',
        'sentAtMillis',
        'timeMillis',
      ),
    ),
    statusLabel: readText(pick(json, 'statusLabel', 'statusText')),
    tags: readTextList(pick(json, 'tags', 'metaTags')),
    unreadCount: unread >= 1 ? unread : Number(hasUnread),
    inviteStatus: readInviteStatus(pick(json, 'inviteStatus', 'actionStatus', 'inviteState', 'invited')),
  }
}

/**
 * A missing or unfamiliar kind counts as a conversation, which then needs a target user to be
 * shown.
 */
const readKind = (value: unknown): LiveRoomMessagePanelItemKind =>
  ['system_notice', 'systemnotice', 'system'].includes(readText(value).toLowerCase())
    ? 'systemNotice'
    : 'conversation'

/**
 * The last key tried for this value is `invited`, which holds a boolean: true arrives here as the
 * text 'true' and gives 'invited', while false matches nothing and gives 'hidden'.
 */
function readInviteStatus(value: unknown): LiveRoomMessagePanelInviteStatus {
  const text = readText(value).toLowerCase()
  if (['true', 'invited', 'done'].includes(text)) return 'invited'
  return ['invite', 'available', 'pending'].includes(text) ? 'available' : 'hidden'
}
