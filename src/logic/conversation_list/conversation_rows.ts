import { reactive } from '../../lib_base/controller/reactive'
import type { ImChatProfile } from '../../model/im/im_chat_profile'
import {
  buildImConversationKey,
  normalizeImTargetUserId,
  resolveImConversationType,
} from '../../model/im/im_conversation_identity'
import { isHiddenImMessage } from '../../model/im/im_custom_messages'
import { messageStableId, messageTypeForMessage, previewTextForMessage } from '../../model/im/im_message_util'
import { ImConversationItemVm } from '../../model/im/im_view_models'
import { chatTypes, type ImConversation, type ImConversationId } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'

type Profiles = ReadonlyMap<string, ImChatProfile>

/** The rows of the message tab, in their order. */
export class ConversationRows {
  @reactive accessor items: readonly ImConversationItemVm[] = []
  /** The newest message that has come by in each conversation. The engine may list an older one for a while. */
  readonly #newest = new Map<string, ImMessage>()

  /** Shows what the engine lists. */
  show(conversations: readonly ImConversation[], profiles: Profiles): void {
    this.items = conversations
      .map((listed) => {
        const lastMessage = this.#previewOf(listed)
        return rowOf({ ...listed, lastMessage }, profiles.get(normalizeImTargetUserId(listed.targetId)))
      })
      .sort(inOrder)
  }

  /** A message has come in or was sent. A conversation that isn't there yet comes with the next list. */
  note(message: ImMessage): void {
    if (isHiddenImMessage(message) || !chatTypes.includes(message.conversationType)) return
    const id = keyOf(message)
    const known = this.#newest.get(id)
    if (!known || timeOf(message) >= timeOf(known)) this.#newest.set(id, message)
    if (isNewer(message, this.#find(id)?.conversation.lastMessage)) this.change(id, { lastMessage: message })
  }

  change(id: string, changes: Partial<ImConversation>): void {
    const row = this.#find(id)
    if (!row) return
    const changed = rowOf({ ...row.conversation, ...changes }, row.profile)
    this.items = this.items.map((each) => (each === row ? changed : each)).sort(inOrder)
  }

  remove(id: string): void {
    this.#newest.delete(id)
    this.items = this.items.filter((row) => row.id !== id)
  }

  /** More is known of the people. Rows that look the same stay as they are. */
  introduce(profiles: Profiles): void {
    const items = this.items.map((row) => {
      const profile = profiles.get(row.targetUserId)
      if (profile === row.profile) return row
      return profile && looksOf(profile) !== looksOf(row.profile) ? row.copyWith({ profile }) : row
    })
    if (items.some((row, at) => row !== this.items[at])) this.items = items
  }

  #find(id: string): ImConversationItemVm | undefined {
    return this.items.find((row) => row.id === id)
  }

  /** The last message that people may see. */
  #previewOf(listed: ImConversation): ImMessage | undefined {
    const id = keyOf(listed)
    const { lastMessage } = listed
    const last = isHiddenImMessage(lastMessage) ? this.#find(id)?.conversation.lastMessage : lastMessage
    const newest = this.#newest.get(id)
    if (newest && isNewer(newest, last)) return newest
    this.#newest.delete(id)
    return last
  }
}

/** The row of a conversation whose last message may be seen. */
function rowOf(listed: ImConversation, profile: ImChatProfile | undefined): ImConversationItemVm {
  const { lastMessage, unreadCount = 0, top = false, notificationLevel, draft = '' } = listed
  const sentAt = (lastMessage && timeOf(lastMessage)) || (listed.operationTime ?? 0)
  const conversationType = resolveImConversationType({ conversation: listed })
  const targetUserId = normalizeImTargetUserId(listed.targetId)
  return new ImConversationItemVm({
    conversation: { ...listed, conversationType, targetId: targetUserId, operationTime: sentAt },
    conversationType,
    targetUserId,
    profile,
    lastMessageText: previewTextForMessage(lastMessage),
    unreadCount,
    sentAt,
    isPinned: top,
    isMuted: notificationLevel === 'blocked',
    draftText: draft.trim(),
    lastMessageType: lastMessage ? messageTypeForMessage(lastMessage) : 'unknown',
  })
}

const keyOf = ({ conversationType, targetId }: ImConversationId): string =>
  buildImConversationKey(resolveImConversationType({ conversationType, targetUserId: targetId }), targetId)

const timeOf = ({ sentTime, receivedTime }: ImMessage): number => sentTime ?? receivedTime ?? 0

/** Two copies of one message are equally new: one may have the phone's time, and the other the service's. */
function isNewer(message: ImMessage, other: ImMessage | undefined): boolean {
  if (!other) return true
  if (messageStableId(message) === messageStableId(other)) return false
  const laterBy = timeOf(message) - timeOf(other)
  return laterBy > 0 || (laterBy === 0 && previewTextForMessage(message) !== previewTextForMessage(other))
}

/** Pinned ones first, then the newest. */
const inOrder = (a: ImConversationItemVm, b: ImConversationItemVm): number =>
  Number(b.isPinned) - Number(a.isPinned) || b.sentAt - a.sentAt || (a.id < b.id ? -1 : 1)

const looksOf = (profile: ImChatProfile | undefined): string =>
  profile
    ? JSON.stringify([
        profile.displayName,
        profile.avatar,
        profile.available,
        profile.avatarFrame,
        profile.avatarFrameSnapshot?.displayImageUrl,
      ])
    : ''
