import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { toastError } from '../../lib_base/widgets/basic/toast_error'
import type { ImSessionManager } from '../../manager/im/im_session_manager'
import type { UserManager } from '../../manager/user/user_manager'
import { normalizeImTargetUserId } from '../../model/im/im_conversation_identity'
import { isHiddenImMessage } from '../../model/im/im_custom_messages'
import { messageStableId } from '../../model/im/im_message_util'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import type { ImMediaMessage, ImMessage } from '../../platform/im/im_message'
import type { ChatMessages, ChatScope } from './chat_detail'
import { chatMessageRow, findSameMessage, mergeRows } from './chat_message_row'

/** How many messages the session gives at a time. */
const pageSize = 20
/** After more new messages than this, only the newest are shown at first. */
const mostMissed = 100

/** The messages of one chat: those that are read here, and those that come meanwhile. */
export class ChatMessageList implements ChatMessages {
  @reactive accessor rows: readonly ImChatMessageVm[] = []
  @reactive accessor hasMoreHistory = true
  @reactive accessor isLoadingMore = false
  /** The pictures on their way to this device. */
  readonly #downloads = new Set<string>()

  constructor(
    private readonly chat: ChatScope,
    private readonly session: ImSessionManager,
    private readonly users: UserManager,
  ) {}

  get imagePreviewMessages(): readonly ImChatMessageVm[] {
    return this.rows.filter((row) => row.isImageLike)
  }

  get #about(): string {
    return `targetUserId=${this.chat.targetUserId}`
  }

  /** Whether the message stands in this chat. */
  shows(message: ImMessage): boolean {
    const { conversation, conversationType, isSystemConversation, targetUserId } = this.chat
    const type = message.conversationType
    const isOfThisType = isSystemConversation
      ? type === conversation.conversationType || type === 'system'
      : type === conversationType
    const isOfThisChat = isOfThisType && normalizeImTargetUserId(message.targetId) === targetUserId
    return isOfThisChat && !isHiddenImMessage(message)
  }

  rowOf(message: ImMessage): ImChatMessageVm {
    if (message.messageType === 'image' || message.messageType === 'gif') void this.#download(message)
    return chatMessageRow(message, this.users.userId)
  }

  upsertMessage(row: ImChatMessageVm): boolean {
    const before = this.rows.length
    this.rows = mergeRows(this.rows, [row])
    return this.rows.length > before
  }

  updateExistingMessage(row: ImChatMessageVm): void {
    if (findSameMessage(this.rows, row)) this.upsertMessage(row)
  }

  applyToConversation(message: ImMessage | undefined): void {
    const { conversation } = this.chat
    // Until the service has a message, its time is this phone's, which may be wrong.
    if (!message?.messageUId || isHiddenImMessage(message)) return
    const { sentTime = message.receivedTime ?? 0 } = message
    if (sentTime < (conversation.lastMessage?.sentTime ?? 0)) return
    conversation.lastMessage = message
    conversation.operationTime = sentTime
    conversation.unreadCount = 0
  }

  /** Reads the newest messages and puts them among those that are there, without leaving any out in between. */
  async loadLatest({ localOnly = false } = {}): Promise<void> {
    logger.info(`聊天消息列表加载开始: ${this.#about}, localOnly=${localOnly}, preserveExistingOnEmpty=true`)
    const before = this.rows
    const known = before.map(({ sentAt }) => sentAt)
    let count = 0
    let oldest = 0
    // Knowing a page's newest message isn't enough: what was said shortly before, on another phone, may be missing here.
    const isJoined = () => known.includes(oldest) || oldest <= Math.min(...known)
    do {
      const fetched = await this.#read(oldest, localOnly)
      if (fetched === undefined) return
      count += fetched.length
      oldest = fetched.length < pageSize ? 0 : (fetched.at(-1)?.sentTime ?? 0)
    } while (!isJoined() && count < mostMissed)
    // The older ones come back when the user goes up to them.
    if (!isJoined()) this.rows = this.rows.filter((row) => !before.includes(row))
    this.applyToConversation(this.#newest)
    logger.info(`聊天消息列表加载完成: ${this.#about}, ${this.#counts(count)}`)
  }

  /** The last one that the service has. */
  get #newest(): ImMessage | undefined {
    return this.rows.findLast(({ message }) => message?.messageUId)?.message
  }

  /** Does what `loadLatest` does, for a chat in use: a failure changes nothing. */
  async refreshLatest(): Promise<void> {
    logger.info(`聊天消息静默刷新开始: ${this.#about}`)
    try {
      await this.loadLatest()
    } catch (error) {
      logger.warning(`聊天消息静默刷新失败: ${this.#about} error=${error}`)
    }
  }

  async loadMoreHistory(): Promise<void> {
    const [oldest] = this.rows
    if (this.isLoadingMore || !this.hasMoreHistory || !oldest) {
      const { isLoadingMore, hasMoreHistory, rows } = this
      const state = `loadingMore=${isLoadingMore}, hasMoreHistory=${hasMoreHistory}, messageCount=${rows.length}`
      logger.info(`聊天历史加载已忽略: ${this.#about}, ${state}`)
      return
    }
    this.isLoadingMore = true
    logger.info(`聊天历史加载开始: ${this.#about}, startTime=${oldest.sentAt}, pageSize=${pageSize}`)
    try {
      const fetched = await this.#read(oldest.sentAt)
      if (fetched === undefined) return
      logger.info(`聊天历史加载成功: ${this.#about}, ${this.#counts(fetched.length)}`)
    } catch (error) {
      logger.error(`聊天历史加载失败: ${this.#about}`, { error })
      if (this.chat.isAlive) toastError(error, '加载历史消息失败')
    } finally {
      this.isLoadingMore = false
    }
  }

  #counts = (fetched: number) =>
    `fetchedCount=${fetched}, messageCount=${this.rows.length}, hasMoreHistory=${this.hasMoreHistory}`

  /** Adds a page to the rows, and gives it; undefined when the chat has closed meanwhile. */
  async #read(startTime: number, localOnly = false): Promise<readonly ImMessage[] | undefined> {
    const before = this.rows
    const isConnected = !localOnly && this.session.isConnected
    const fetched = await this.session.fetchMessages(this.chat.conversation, startTime, { localOnly })
    if (!this.chat.isAlive) return undefined
    const page = fetched.filter((message) => this.shows(message)).map((message) => this.rowOf(message))
    // What has changed since the read began is newer than what was read.
    this.rows = mergeRows(this.rows, page, (known) => !before.includes(known))
    // Without a connection nobody knows whether there is more.
    const isWhole = isConnected && this.session.isConnected
    const isFull = fetched.length >= pageSize && page.length > 0
    this.hasMoreHistory = isFull || (!isWhole && this.hasMoreHistory)
    return fetched
  }

  /** Brings a picture onto this device. One that failed is tried again when its message comes by again. */
  async #download(message: ImMediaMessage): Promise<void> {
    const key = messageStableId(message)
    if (message.local?.trim() || this.#downloads.has(key)) return
    this.#downloads.add(key)
    const ids = `${this.#about} messageId=${message.messageId} messageUId=${message.messageUId}`
    try {
      const downloaded = await this.session.downloadMediaMessage(message)
      if (!downloaded) logger.warning(`聊天媒体自动下载返回空: ${ids}`)
      else if (this.chat.isAlive) this.updateExistingMessage(this.rowOf(downloaded))
    } catch (error) {
      logger.error(`聊天媒体自动下载失败: ${ids}`, { error })
    } finally {
      this.#downloads.delete(key)
    }
  }
}
