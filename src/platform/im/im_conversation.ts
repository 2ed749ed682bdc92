import type { ImMessage } from './im_message'

/** Their positions stand in stored keys, so the order never changes. */
export const imConversationTypes = [
  'invalid',
  'private',
  'group',
  'chatroom',
  'system',
  'ultraGroup',
] as const
export type ImConversationType = (typeof imConversationTypes)[number]

/** Those of the message tab. */
export const chatTypes: readonly ImConversationType[] = ['private', 'system']

/** Blocked means muted: messages arrive and count, but announce nothing. */
export type ImNotificationLevel = 'none' | 'blocked'

/** What names a conversation. */
export interface ImConversationId {
  readonly conversationType: ImConversationType
  readonly targetId: string
  readonly channelId?: string
}

/** A conversation as it was when it was read. Whoever changes the conversation keeps the record in step. */
export interface ImConversation extends ImConversationId {
  unreadCount?: number
  /** Pinned above the others. */
  top?: boolean
  draft?: string
  lastMessage?: ImMessage
  notificationLevel?: ImNotificationLevel
  /** When something last happened in it, in epoch milliseconds. */
  operationTime?: number
}

/**
 * The newest before the start time, which is 0 for the first page. Pinned ones stand first on their page, and only there:
 * on every page, many of them would leave no room for the others.
 */
export function pageOfConversations(
  conversations: readonly ImConversation[],
  types: readonly ImConversationType[],
  startTime: number,
  count: number,
): ImConversation[] {
  const timeOf = (conversation: ImConversation) => conversation.operationTime ?? 0
  return conversations
    .filter((each) => types.includes(each.conversationType) && (startTime === 0 || timeOf(each) < startTime))
    .sort((a, b) => timeOf(b) - timeOf(a))
    .slice(0, count)
    .sort((a, b) => Number(b.top ?? false) - Number(a.top ?? false))
}
