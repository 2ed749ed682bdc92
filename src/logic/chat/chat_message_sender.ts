import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { errorToastText } from '../../lib_base/net/exception_handle'
import { appNavigator } from '../../lib_base/routers/navigator'
import { countCharacters } from '../../lib_base/util/characters'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { ImSessionManager } from '../../manager/im/im_session_manager'
import type { UserManager } from '../../manager/user/user_manager'
import { buildImLocalMessageExtra } from '../../model/im/im_custom_messages'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import { type Clock, nextMicros } from '../../platform/clock/clock'
import type { ImMessage } from '../../platform/im/im_message'
import type { ChatMediaPickerService, ChatPickedMedia } from '../../service/im/chat_media_picker_service'
import type { ChatMessages, ChatScope, ChatSending } from './chat_detail'
import type { ChatInputDraft } from './chat_input_draft'

const mostCharacters = 500

/** What is said when a message of a kind can't be made, in the log and to the user, and when it isn't delivered. */
const kinds = {
  text: {
    log: '聊天文本消息创建失败',
    notMade: '创建文本消息失败，请稍后重试',
    notSent: '发送失败，请点击重试',
  },
  image: {
    log: '聊天媒体消息创建返回空',
    notMade: '创建图片消息失败，请稍后重试',
    notSent: '发送图片失败，请点击重试',
  },
  gif: {
    log: '聊天媒体消息创建返回空',
    notMade: '创建 GIF 消息失败，请稍后重试',
    notSent: '发送 GIF 失败，请点击重试',
  },
  voice: {
    log: '聊天语音消息创建返回空',
    notMade: '创建语音消息失败，请稍后重试',
    notSent: '发送语音失败，请点击重试',
  },
} as const

export interface ChatMessageSenderParts {
  readonly chat: ChatScope
  readonly messages: ChatMessages
  readonly draft: Pick<ChatInputDraft, 'leave' | 'settle'>
  readonly session: ImSessionManager
  readonly users: UserManager
  readonly mediaPicker: ChatMediaPickerService
  readonly clock: Clock
  readonly markRead: () => void
}

/** Sends what the user writes, picks and records, and keeps each message's row in step until the service has it. */
export class ChatMessageSender implements ChatSending {
  @reactive accessor localSendCounter = 0
  @reactive private accessor sendCount = 0
  readonly #picks = new SingleFlight<boolean>()
  readonly #resends = new SingleFlight<void, string>()

  constructor(private readonly parts: ChatMessageSenderParts) {}

  get isSending(): boolean {
    return this.sendCount > 0
  }

  countLocalSend(): void {
    this.localSendCounter++
  }

  async sendText(text: string): Promise<boolean> {
    const { chat, draft, session } = this.parts
    const content = text.trim()
    if (content === '') {
      logger.info(`聊天文本发送已忽略: 内容为空 ${this.#about}`)
      return false
    }
    // A second tap may come before the button rests.
    if (this.isSending) return false
    const length = countCharacters(content)
    if (length > mostCharacters) {
      logger.warning(`聊天文本发送已拦截: ${this.#about} contentLength=${length} 超出限制`)
      AppToast.show(`消息最多${mostCharacters}字`)
      return false
    }
    if (!this.#maySend('聊天文本发送')) return false
    let isSent = false
    try {
      const create = () => session.createTextMessage(chat.conversation, content)
      isSent = await this.#send('text', create, () => draft.leave(content))
    } catch (error) {
      this.#fail(`聊天文本发送异常: ${this.#about}`, error, kinds.text.notMade)
    }
    draft.settle(content, isSent)
    return isSent
  }

  pickAndSendGalleryImages = (): Promise<boolean> =>
    this.#pickAndSend('gallery', (picker) => picker.pickImages(appNavigator.topPage))

  captureAndSendImage = (): Promise<boolean> =>
    this.#pickAndSend('camera', async (picker) => {
      const photo = await picker.captureImage(appNavigator.topPage)
      return photo ? [photo] : []
    })

  #pickAndSend(
    source: string,
    pick: (picker: ChatMediaPickerService) => Promise<readonly ChatPickedMedia[]>,
  ): Promise<boolean> {
    return this.#picks.run(async () => {
      const about = `${this.#about} source=${source}`
      if (!this.#maySend('聊天图片发送', ` source=${source}`)) return false
      logger.info(`聊天图片选择开始: ${about}`)
      try {
        const picked = await pick(this.parts.mediaPicker)
        if (picked.length === 0) {
          logger.info(`聊天图片选择结果为空: ${about}`)
          return false
        }
        logger.info(`聊天图片选择完成: ${about} count=${picked.length}`)
        return await this.#sendPictures(picked)
      } catch (error) {
        this.#fail(`聊天图片选择/发送异常: ${about}`, error, '发送图片失败，请稍后重试')
        return false
      }
    })
  }

  /** One after another, so that they arrive in the order in which they were picked. */
  async #sendPictures(pictures: readonly ChatPickedMedia[]): Promise<boolean> {
    const { chat, session } = this.parts
    let isAnySent = false
    this.sendCount++
    try {
      for (const { mediaType, path } of pictures) {
        const create = mediaType === 'gif' ? session.createGifMessage : session.createImageMessage
        const isSent = await this.#send(mediaType, () => create(chat.conversation, path.trim()))
        isAnySent ||= isSent
      }
    } finally {
      this.sendCount--
    }
    return isAnySent
  }

  async sendVoiceMessage(durationMs: number, path: string): Promise<boolean> {
    const { chat, session } = this.parts
    const file = path.trim()
    if (file === '') {
      logger.warning(`聊天语音发送已拦截: 文件路径为空 ${this.#about}`)
      AppToast.show('语音文件不存在，请重新录制')
      return false
    }
    if (!this.#maySend('聊天语音发送')) return false
    const seconds = Math.max(1, Math.floor(durationMs / 1000))
    logger.info(`聊天语音消息创建开始: ${this.#about} durationSeconds=${seconds}`)
    try {
      return await this.#send('voice', () => session.createVoiceMessage(chat.conversation, seconds, file))
    } catch (error) {
      this.#fail(`聊天语音发送异常: ${this.#about}`, error, '发送语音失败，请稍后重试')
      return false
    }
  }

  /** A second tap on the same message changes nothing. */
  resendMessage(row: ImChatMessageVm): Promise<void> {
    return this.#resends.run(() => this.#resend(row), row.stableKey)
  }

  async #resend({ message, stableKey }: ImChatMessageVm): Promise<void> {
    if (!message || !this.#maySend('聊天消息重发')) return
    const again: ImMessage = {
      ...message,
      localExtra: message.localExtra?.trim() || buildImLocalMessageExtra(stableKey),
      sentTime: message.sentTime ?? this.parts.clock.now(),
      sentStatus: 'sending',
    }
    this.#follow(again)
    await this.#deliver(again, '聊天消息重发', '重发失败，请稍后再试')
  }

  get #about(): string {
    return `targetUserId=${this.parts.chat.targetUserId}`
  }

  #maySend(name: string, detail = ''): boolean {
    const reason = this.parts.chat.sendUnavailableReason
    if (reason === '') return true
    logger.warning(`${name}已拦截: ${this.#about}${detail} reason=${reason}`)
    AppToast.show(reason)
    return false
  }

  /** Makes a message, shows it and sends it. Whoever asks meanwhile finds `isSending`, from the first moment on. */
  async #send(
    kind: keyof typeof kinds,
    create: () => Promise<ImMessage | undefined>,
    onKept?: () => void,
  ): Promise<boolean> {
    const { log, notMade, notSent } = kinds[kind]
    this.sendCount++
    try {
      const message = await create()
      if (!message) {
        logger.warning(`${log}: ${this.#about} type=${kind}`)
        this.#tell(notMade)
        return false
      }
      const isSent = await this.#deliver(this.#echo(message, kind), '聊天消息发送', notSent, onKept)
      this.parts.markRead()
      return isSent
    } finally {
      this.sendCount--
    }
  }

  /** The message as it stands in the chat at once. */
  #echo(message: ImMessage, kind: string): ImMessage {
    const { chat, clock, messages, users } = this.parts
    const localKey = `${chat.targetUserId}_${kind}_${nextMicros(clock)}`
    const newest = messages.rows.at(-1)?.sentAt ?? 0
    const echo: ImMessage = {
      ...message,
      localExtra: message.localExtra?.trim() || buildImLocalMessageExtra(localKey),
      direction: 'send',
      senderUserId: users.userId,
      // On a phone whose clock is slow it would stand above what it answers.
      sentTime: message.sentTime ?? Math.max(clock.now(), newest + 1),
      sentStatus: 'sending',
    }
    if (chat.isAlive && messages.upsertMessage(messages.rowOf(echo))) this.countLocalSend()
    return echo
  }

  /** True when the service has the message. */
  async #deliver(message: ImMessage, name: string, notSent: string, onKept = () => {}): Promise<boolean> {
    const { localExtra, messageType } = message
    const trace = `traceId=${localExtra}`
    /** With its number, once it has one: who sends it again then sends the same. */
    let newest = message
    let isSent = false
    const follow = (copy: ImMessage) => {
      newest = { ...copy, localExtra: copy.localExtra?.trim() || localExtra }
      this.#follow(newest)
    }
    logger.info(`${name}开始: ${trace}, ${this.#about}, messageType=${messageType}`)
    try {
      await this.parts.session.sendMessage(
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
          if (!isSent) this.#tell(notSent)
        },
      )
    } catch (error) {
      follow({ ...newest, sentStatus: 'failed' })
      this.#fail(`${name}异常: ${trace} ${this.#about}`, error, notSent)
    }
    return isSent
  }

  #follow(message: ImMessage): void {
    const { chat, messages, session } = this.parts
    if (chat.isAlive) {
      messages.updateExistingMessage(messages.rowOf(message))
      messages.applyToConversation(message)
    } else if (message.sentStatus !== 'sending') {
      // The user may have left and come back: the chat as it is open now shows how it ended.
      session.publishLocalMessage(message)
    }
  }

  #fail(log: string, error: unknown, fallback: string): void {
    logger.error(log, { error })
    this.#tell(errorToastText(error, fallback))
  }

  /** Who has left the chat isn't told on another page. */
  #tell(text: string | undefined): void {
    if (text && this.parts.chat.isAlive) AppToast.show(text)
  }
}
