import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { appNavigator } from '../../lib_base/routers/navigator'
import { countCharacters } from '../../lib_base/util/characters'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import type { ImMessage } from '../../platform/im/im_message'
import type { ChatMediaPickerService, ChatPickedMedia } from '../../service/im/chat_media_picker_service'
import type { ChatSending } from './chat_detail'
import type { ChatInputDraft } from './chat_input_draft'
import { ChatMessageDelivery, type ChatMessageDeliveryParts } from './chat_message_delivery'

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

export interface ChatMessageSenderParts extends ChatMessageDeliveryParts {
  readonly draft: Pick<ChatInputDraft, 'leave' | 'settle'>
  readonly mediaPicker: ChatMediaPickerService
  readonly markRead: () => void
}

/** Sends what the user writes, picks and records. */
export class ChatMessageSender implements ChatSending {
  @reactive accessor localSendCounter = 0
  @reactive private accessor sendCount = 0
  readonly #picks = new SingleFlight<boolean>()
  readonly #resends = new SingleFlight<void, string>()
  readonly #delivery: ChatMessageDelivery

  constructor(private readonly parts: ChatMessageSenderParts) {
    this.#delivery = new ChatMessageDelivery(parts)
  }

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
      this.#delivery.fail(`聊天文本发送异常: ${this.#about}`, error, kinds.text.notMade)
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
        this.#delivery.fail(`聊天图片选择/发送异常: ${about}`, error, '发送图片失败，请稍后重试')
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
      this.#delivery.fail(`聊天语音发送异常: ${this.#about}`, error, '发送语音失败，请稍后重试')
      return false
    }
  }

  /** A second tap on the same message changes nothing. */
  resendMessage({ message, stableKey }: ImChatMessageVm): Promise<void> {
    return this.#resends.run(async () => {
      if (!message || !this.#maySend('聊天消息重发')) return
      const shown = this.#delivery.showAgain(message, stableKey)
      await this.#delivery.deliver(shown, '聊天消息重发', '重发失败，请稍后再试')
    }, stableKey)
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
        AppToast.show(notMade)
        return false
      }
      const shown = this.#delivery.show(message, kind, () => this.countLocalSend())
      const isSent = await this.#delivery.deliver(shown, '聊天消息发送', notSent, onKept)
      this.parts.markRead()
      return isSent
    } finally {
      this.sendCount--
    }
  }
}
