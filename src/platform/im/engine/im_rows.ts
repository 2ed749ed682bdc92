import type { ImConversation, ImConversationId } from '../im_conversation'
import type { ImMessage } from '../im_message'
import type { ImMark } from './im_transport'

/** A message as it is stored, with what the indexes need. */
export type MessageRow = ImMessage & {
  readonly place: string
  /** Set until the service has the message. */
  readonly unsent?: 1
}

export interface ConversationRow extends ImConversation {
  readonly place: string
  /** Everything up to here is read. */
  readTime?: number
  /** Everything that was sent since then is on this device. */
  completeFrom?: number
}

export const placeOf = ({ conversationType, targetId }: ImConversationId): string =>
  `${conversationType}:${targetId}`

export function toMessage({ place: _, unsent: __, ...message }: MessageRow): ImMessage {
  return message
}

export function toConversation(row: ConversationRow): ImConversation {
  const { place: _, readTime: __, completeFrom: ___, ...conversation } = row
  return conversation
}

export const newConversation = (id: ImConversationId): ConversationRow => ({
  place: placeOf(id),
  conversationType: id.conversationType,
  targetId: id.targetId,
})

/** A conversation as the service lists it. */
export const toRow = (conversation: ImConversation): ConversationRow => ({
  ...conversation,
  place: placeOf(conversation),
})

/** The conversation after a message was sent or received in it. */
export function withMessage(row: ConversationRow, message: ImMessage): ConversationRow {
  const { sentTime = 0 } = message
  const isNewest = sentTime >= (row.lastMessage?.sentTime ?? 0)
  const isUnread = message.direction === 'receive' && sentTime > (row.readTime ?? 0)
  return {
    ...row,
    lastMessage: isNewest ? message : row.lastMessage,
    operationTime: Math.max(sentTime, row.operationTime ?? 0),
    unreadCount: (row.unreadCount ?? 0) + (isUnread ? 1 : 0),
  }
}

/** Nothing in it is worth a line in the list. */
export const isBare = (row: ConversationRow): boolean => !row.lastMessage && !row.draft && !row.top

/** What is left of a conversation that goes from the list: one that was muted comes back muted. */
export const bareRow = (row: ConversationRow): ConversationRow => ({
  ...newConversation(row),
  notificationLevel: row.notificationLevel,
  readTime: row.readTime,
})

export const markOf = ({ conversationType, targetId }: ImConversationId, marks: ImMark['marks']): ImMark => ({
  conversationType,
  targetId,
  marks,
})

/** What the service hears of a conversation that is deleted with all that was sent by then. */
export const removalAt = (time: number): ImMark['marks'] => ({
  removedTime: time,
  readTime: time,
  top: false,
})

/** A conversation of the service's list, with what the user did to it and the service hasn't heard yet. */
export function withMark(row: ConversationRow, { marks }: ImMark): ConversationRow {
  const { top = row.top, muted, readTime = 0, removedTime = -1 } = marks
  const { sentTime = 0 } = row.lastMessage ?? {}
  if (sentTime <= removedTime) return { ...bareRow(row), draft: row.draft }
  return {
    ...row,
    top,
    notificationLevel: muted === undefined ? row.notificationLevel : muted ? 'blocked' : 'none',
    unreadCount: sentTime <= readTime ? 0 : row.unreadCount,
  }
}
