import {
  type ImConversation,
  type ImConversationType,
  imConversationTypes,
} from '../../platform/im/im_conversation'
import { imSystemUserId } from './im_identifiers'

export const normalizeImTargetUserId = (id: string | undefined): string => id?.trim() ?? ''

export const isImSystemNotificationUserId = (id: string | undefined): boolean =>
  normalizeImTargetUserId(id) === imSystemUserId

export interface ImConversationHints {
  readonly conversation?: ImConversation
  readonly conversationType?: ImConversationType
  readonly targetUserId?: string
}

/** The conversation's own type counts before the given one; the system account's is always "system". */
export function resolveImConversationType(hints: ImConversationHints): ImConversationType {
  const { conversation, conversationType = 'private', targetUserId } = hints
  if (isImSystemNotificationUserId(conversation?.targetId ?? targetUserId)) return 'system'
  return conversation?.conversationType ?? conversationType
}

/** The given conversation when it is sound, else one with the resolved type and the trimmed id. */
export function normalizeImConversation(
  conversationType: ImConversationType,
  targetUserId: string,
  { conversation }: { readonly conversation?: ImConversation } = {},
): ImConversation {
  const targetId = normalizeImTargetUserId(conversation?.targetId ?? targetUserId)
  const type = resolveImConversationType({ conversation, conversationType, targetUserId })
  if (conversation?.conversationType === type && conversation.targetId === targetId) return conversation
  return { ...conversation, conversationType: type, targetId }
}

/** Names a conversation on this device, such as "1:123". */
export const buildImConversationKey = (type: ImConversationType, targetId: string | undefined): string =>
  `${imConversationTypes.indexOf(type)}:${normalizeImTargetUserId(targetId) || 'unknown'}`
