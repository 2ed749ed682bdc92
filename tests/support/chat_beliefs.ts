import { ImService } from '../../sandbox/im/im_service'
import { previewTextForMessage } from '../../src/model/im/im_message_util'
import type { ImChatMessageVm } from '../../src/model/im/im_view_models'
import type { ImMessage } from '../../src/platform/im/im_message'
import type { ChatWindow } from './chat_window'
import type { NearTown } from './near_town'
import { badWord } from './rongcloud_chats'

/** One line of somebody's list of chats. */
export interface ChatLine {
  readonly peer: string
  readonly last: string
  readonly unread: number
  readonly isPinned: boolean
  readonly isMuted: boolean
}

/** Who wrote a word that RongCloud has replaced may see it until the chat is read anew. */
export const asSent = (text: string) => text.replaceAll(badWord, '*')

/** A user's chats as the service has them. */
export class ChatTruth {
  readonly #im: ImService

  constructor(
    town: NearTown,
    private readonly userId: string,
  ) {
    this.#im = town.sandbox.service(ImService)
  }

  get list(): readonly ChatLine[] {
    const rank = ({ top, operationTime }: { readonly top: boolean; readonly operationTime: number }) =>
      operationTime + (top ? Number.MAX_SAFE_INTEGER / 2 : 0)
    return this.#im.conversations
      .list(this.userId, new Set())
      .sort((one, other) => rank(other) - rank(one))
      .map(({ targetId, lastMessage, unreadCount, top, notificationLevel }) => ({
        peer: targetId,
        last: this.#textOf(lastMessage),
        unread: unreadCount,
        isPinned: top,
        isMuted: notificationLevel === 'blocked',
      }))
  }

  /** What was said, the first first. */
  with(other: string): readonly string[] {
    return this.#im.conversations.history(this.userId, other, 0, 10_000).toReversed().map(this.#textOf)
  }

  readonly #textOf = (message: Parameters<ImService['view']>[1]) =>
    asSent(previewTextForMessage(this.#im.view(this.userId, message) as ImMessage))
}

/** The list on the screen. A chat may stand there for its draft alone. */
export const listOn = ({ list }: ChatWindow): readonly ChatLine[] =>
  (list?.items ?? [])
    .filter(({ conversation }) => conversation.lastMessage)
    .map(({ targetUserId, lastMessageText, unreadCount, isPinned, isMuted }) => ({
      peer: targetUserId,
      last: asSent(lastMessageText),
      unread: unreadCount,
      isPinned,
      isMuted,
    }))

/** What the open chat shows, with what isn't sent apart. */
export function chatOn({ chat }: ChatWindow) {
  const rows = chat?.messages.rows ?? []
  const isSent = ({ sendState }: ImChatMessageVm) => !['failed', 'sending'].includes(sendState)
  const textOf = ({ previewText }: ImChatMessageVm) => asSent(previewText)
  return { said: rows.filter(isSent).map(textOf), unsent: rows.filter((row) => !isSent(row)).map(textOf) }
}
