import { ImService } from '../../sandbox/im/im_service'
import { previewTextForMessage } from '../../src/model/im/im_message_util'
import type { ImChatMessageVm } from '../../src/model/im/im_view_models'
import type { ImMessage } from '../../src/platform/im/im_message'
import { badWord } from '../support/rongcloud/rongcloud_chats'
import type { ChatPhone } from './chat_phone'
import { disagreements } from './walks'

/** One line of somebody's list of chats. */
interface ChatLine {
  readonly peer: string
  readonly last: string
  readonly unread: number
  readonly isPinned: boolean
  readonly isMuted: boolean
}

/** Who wrote a word that RongCloud has replaced may see it until the chat is read anew. */
export const asSent = (text: string) => text.replaceAll(badWord, '*')

const textOf = (phone: ChatPhone, message: Parameters<ImService['view']>[1]) =>
  asSent(
    previewTextForMessage(phone.town.sandbox.service(ImService).view(phone.userId, message) as ImMessage),
  )

/** What was said in a chat, as the service has it, the first first. */
export const historyOf = (phone: ChatPhone, other: string): readonly string[] =>
  phone.town.sandbox
    .service(ImService)
    .conversations.history(phone.userId, other, 0, 10_000)
    .toReversed()
    .map((message) => textOf(phone, message))

/** The user's chats as the service lists them. */
const trueList = (phone: ChatPhone): readonly ChatLine[] =>
  phone.town.sandbox
    .service(ImService)
    .conversations.list(phone.userId, new Set())
    .sort((one, other) => Number(other.top) - Number(one.top) || other.operationTime - one.operationTime)
    .map(({ targetId, lastMessage, unreadCount, top, notificationLevel }) => ({
      peer: targetId,
      last: textOf(phone, lastMessage),
      unread: unreadCount,
      isPinned: top,
      isMuted: notificationLevel === 'blocked',
    }))

/** The list on the screen. A chat may stand there for its draft alone. */
const shownList = ({ window }: ChatPhone): readonly ChatLine[] =>
  (window?.list?.items ?? [])
    .filter(({ conversation }) => conversation.lastMessage)
    .map(({ targetUserId, lastMessageText, unreadCount, isPinned, isMuted }) => ({
      peer: targetUserId,
      last: asSent(lastMessageText),
      unread: unreadCount,
      isPinned,
      isMuted,
    }))

/** RongCloud deletes a chat with all that has come since. The phone shows that all the same. */
function isRemnant({ deleted, town }: ChatPhone, { peer, last }: ChatLine): boolean {
  return town.messaging === 'rongcloud' && deleted.has(peer) && deleted.get(peer) !== last
}

/** What is unread, pinned or muted and isn't, or the other way round. What wasn't sent is in no list but the phone's. */
export function wrongMarks(phone: ChatPhone): readonly string[] {
  const truth = trueList(phone)
  const marksOf = (lines: readonly ChatLine[]) =>
    lines
      .filter(({ peer }) => truth.some((line) => line.peer === peer))
      .map(({ last: _, ...marks }) => marks)
      .sort((one, other) => Number(one.peer) - Number(other.peer))
  return disagreements(phone.name, { marks: marksOf(shownList(phone)) }, { marks: marksOf(truth) })
}

export function wrongLines(phone: ChatPhone): readonly string[] {
  const truth = trueList(phone)
  const list = shownList(phone).filter(
    (line) => truth.some(({ peer }) => peer === line.peer) || !isRemnant(phone, line),
  )
  return disagreements(phone.name, { list }, { list: truth })
}

export function wrongBadge(phone: ChatPhone): readonly string[] {
  const unread = shownList(phone).reduce((sum, line) => sum + line.unread, 0)
  return disagreements(phone.name, { badge: phone.window?.im.chatUnreadCount }, { badge: unread })
}

const isUnsent = ({ sendState }: ImChatMessageVm) => ['failed', 'sending'].includes(sendState)

/** In the chat that is open and read to its beginning. What seems unsent may have arrived. */
export function wrongMessages(phone: ChatPhone, other: string): readonly string[] {
  const rows = phone.window?.chat?.messages.rows ?? []
  const textOf = ({ previewText }: ImChatMessageVm) => asSent(previewText)
  const unsent = rows.filter(isUnsent).map(textOf)
  const sent = (texts: readonly string[]) => texts.filter((text) => !unsent.includes(text))
  const said = sent(rows.map(textOf))
  return disagreements(`${phone.name} with ${other}`, { said }, { said: sent(historyOf(phone, other)) })
}

export function unsentMessages(phone: ChatPhone): readonly string[] {
  const rows = phone.window?.chat?.messages.rows ?? []
  return rows.filter(isUnsent).map(({ previewText }) => `${phone.name} can’t send “${previewText}”`)
}

export function toldTwice({ name, window }: ChatPhone): readonly string[] {
  const { heard = [] } = window ?? {}
  const twice = heard.filter((uid, at) => heard.indexOf(uid) !== at)
  return twice.length === 0 ? [] : [`${name} was told of ${twice.length} messages twice`]
}
