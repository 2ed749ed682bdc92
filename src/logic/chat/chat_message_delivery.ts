import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../lib_base/widgets/basic/toast_error'
import type { ImSessionManager } from '../../manager/im/im_session_manager'
import type { UserManager } from '../../manager/user/user_manager'
import type { UserSession } from '../../manager/user/user_session'
import { buildImLocalMessageExtra } from '../../model/im/im_custom_messages'
import { type Clock, nextMicros } from '../../platform/clock/clock'
import type { ImMessage } from '../../platform/im/im_message'
import type { ChatMessages, ChatScope } from './chat_detail'

export interface ChatMessageDeliveryParts {
  readonly chat: ChatScope
  readonly messages: ChatMessages
  readonly session: ImSessionManager
  readonly users: UserManager
  readonly clock: Clock
  readonly serverNow: () => number
  /** A message didn't get through. */
  readonly onUnsent: () => void
}

/** Brings messages to the service, and keeps each one's row in step until it is there. */
export class ChatMessageDelivery {
  readonly #signIn: UserSession

  constructor(private readonly parts: ChatMessageDeliveryParts) {
    this.#signIn = parts.users.session
  }

  /** Shows a new message at once, as it will be sent. */
  show(message: ImMessage, kind: string, onNewRow: () => void): ImMessage {
    const { chat, clock, messages, serverNow, users } = this.parts
    const localKey = `${chat.targetUserId}_${kind}_${nextMicros(clock)}`
    const newest = messages.rows.at(-1)?.sentAt ?? 0
    const shown: ImMessage = {
      ...message,
      localExtra: message.localExtra?.trim() || buildImLocalMessageExtra(localKey),
      direction: 'send',
      senderUserId: users.userId,
      // By a phone's wrong clock it would stand above what it answers, or, if it fails, below all that follows.
      sentTime: message.sentTime ?? Math.max(serverNow(), newest + 1),
      sentStatus: 'sending',
    }
    if (chat.isAlive && messages.upsertMessage(messages.rowOf(shown))) onNewRow()
    return shown
  }

  /** Shows a message that failed as one that is on its way again. It stays in its place. */
  showAgain(message: ImMessage, stableKey: string): ImMessage {
    const shown: ImMessage = {
      ...message,
      localExtra: message.localExtra?.trim() || buildImLocalMessageExtra(stableKey),
      sentTime: message.sentTime ?? this.parts.serverNow(),
      sentStatus: 'sending',
    }
    this.#follow(shown)
    return shown
  }

  /**
   * True when the service has the message; `notSent` is what the user reads otherwise. `onKept` hears when it is
   * stored on this device.
   */
  async deliver(message: ImMessage, name: string, notSent: string, onKept = () => {}): Promise<boolean> {
    const { chat, session } = this.parts
    const { localExtra, messageType } = message
    const trace = `traceId=${localExtra}`
    /** With its number, once it has one: who sends it again then sends the same. */
    let newest = message
    let isSent = false
    const follow = (copy: ImMessage) => {
      newest = { ...copy, localExtra: copy.localExtra?.trim() || localExtra }
      this.#follow(newest)
    }
    logger.info(`${name}开始: ${trace}, targetUserId=${chat.targetUserId}, messageType=${messageType}`)
    try {
      await session.sendMessage(
        message,
        (saved) => {
          if (!saved) return
          logger.info(`${name}已落本地库: ${trace}, messageId=${saved.messageId ?? 0}`)
          follow({ ...saved, sentStatus: saved.sentStatus ?? 'sending' })
          onKept()
        },
        (code = -1, sent = newest) => {
          isSent = code === 0
          const sentStatus = isSent ? 'sent' : 'failed'
          logger.info(`${name}完成: ${trace}, code=${code}, sentStatus=${sentStatus}`)
          follow({ ...sent, sentStatus })
          if (!isSent && this.#signIn.isCurrent) AppToast.show(notSent)
        },
      )
    } catch (error) {
      follow({ ...newest, sentStatus: 'failed' })
      this.fail(`${name}异常: ${trace} targetUserId=${chat.targetUserId}`, error, notSent)
    }
    if (!isSent) this.parts.onUnsent()
    // In the list the chat may be new, or stand elsewhere now.
    session.notifyConversationChanged()
    return isSent
  }

  #follow(message: ImMessage): void {
    const { chat, messages, session, users } = this.parts
    if (chat.isAlive) {
      messages.updateExistingMessage(messages.rowOf(message))
      messages.applyToConversation(message)
    } else if (message.sentStatus !== 'sending' && message.senderUserId === users.userId) {
      // The user may have left and come back: the chat as it is open now shows how it ended.
      session.publishLocalMessage(message)
    }
  }

  /** Also tells who has left the chat: they take it that the message went out. Who has signed out is told nothing. */
  fail(log: string, error: unknown, fallback: string): void {
    logger.error(log, { error })
    if (this.#signIn.isCurrent) toastError(error, fallback)
  }
}
