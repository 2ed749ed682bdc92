import type { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { ImSessionManager } from '../../manager/im/im_session_manager'
import { type Clock, nextMicros } from '../../platform/clock/clock'
import type { ImConnectionStatus } from '../../platform/im/im_sdk'
import type { ChatDetail } from './chat_detail'
import type { ChatInputDraft } from './chat_input_draft'
import type { ChatMessageList } from './chat_message_list'
import type { ChatPeer } from './chat_peer'

export interface ChatLoadingParts {
  readonly chat: ChatDetail & Pick<BaseLogic, 'setIdle' | 'setError'>
  readonly messages: ChatMessageList
  readonly draft: ChatInputDraft
  readonly peer: ChatPeer
  readonly session: ImSessionManager
  readonly clock: Clock
  readonly markRead: () => void
}

export interface ChatLoadOptions {
  readonly forceReconnect?: boolean
  /** The user goes on reading and writing meanwhile. */
  readonly silent?: boolean
}

/** Brings a chat onto the screen: first what this device has of it, then what the services know. */
export class ChatLoading {
  /** The user waits for it; from the start on, until the first load has ended. */
  @reactive accessor isInitializing = true
  @reactive accessor errorMessage = ''
  #isRunning = false
  /** The last load had a connection, and learned all that it asked for. */
  #isComplete = false
  /** The connection came while a load ran, too late for some of it. */
  #mayLearnMore = false

  constructor(private readonly parts: ChatLoadingParts) {}

  /** Never fails: the page shows what went wrong. */
  async load({ forceReconnect = false, silent = false }: ChatLoadOptions = {}): Promise<void> {
    const { chat, clock } = this.parts
    const about = `targetUserId=${chat.targetUserId}`
    if (!chat.isAlive || this.#isRunning) {
      logger.info(`聊天详情初始化已忽略: ${about} 原因=${chat.isAlive ? '正在初始化' : 'logic 已关闭'}`)
      return
    }
    const traceId = `chat_detail_init_${nextMicros(clock)}`
    logger.info(
      `聊天详情初始化开始: traceId=${traceId}, ${about}, forceReconnect=${forceReconnect}, silent=${silent}`,
    )
    this.#isRunning = true
    this.#isComplete = false
    this.#mayLearnMore = false
    this.isInitializing = !silent
    try {
      await this.#loadStored()
      if (!chat.isAlive) return
      await this.#loadAll(traceId, forceReconnect)
    } catch (error) {
      if (chat.isAlive) this.#fail(traceId, error)
    } finally {
      this.#isRunning = false
      this.isInitializing = false
    }
    if (chat.isAlive && !this.#isComplete && this.#mayLearnMore) await this.load({ silent: true })
  }

  /**
   * A chat that was without a connection, or is empty, is made good when there is one: the other one may have changed,
   * and another window of this device may have taken their messages.
   */
  follow(status: ImConnectionStatus | undefined): void {
    if (status !== 'connected') this.#isComplete = false
    else if (this.#isRunning) this.#mayLearnMore = true
    else if (!this.#isComplete || this.parts.messages.rows.length === 0) void this.load({ silent: true })
  }

  /** The page is of use before there is a connection. */
  async #loadStored(): Promise<void> {
    const { chat, draft, markRead, messages, session } = this.parts
    const about = `targetUserId=${chat.targetUserId}`
    if (chat.targetUserId === '') throw new Error('缺少聊天对象，暂时无法进入会话')
    logger.info(`聊天详情本地缓存恢复开始: ${about}`)
    try {
      if (session.hasConfig) {
        await session.prepareLocalCache()
        await Promise.all([draft.restore(), messages.loadLatest({ localOnly: true })])
        // The user may be gone again before the services have answered.
        if (messages.rows.length > 0) markRead()
        logger.info(`聊天详情本地缓存恢复成功: ${about}, messageCount=${messages.rows.length}`)
      } else {
        await draft.restore()
        logger.info(`聊天详情本地缓存恢复跳过: ${about}, reason=missing_im_config`)
      }
    } catch (error) {
      logger.warning(`聊天详情本地缓存恢复失败: ${about} error=${error}`)
    }
  }

  async #loadAll(traceId: string, forceReconnect: boolean): Promise<void> {
    const { chat, markRead, messages, peer, session } = this.parts
    const about = `traceId=${traceId}, targetUserId=${chat.targetUserId}`
    const people = Promise.all([peer.loadProfile(), peer.loadInfo()])
    let isConnected = false
    if (session.hasConfig) {
      await session.ensureConnected({ forceReconnect })
      if (!chat.isAlive) return
      if (session.phase === 'failed')
        throw new Error(session.statusText.trim() || '聊天服务连接失败，请稍后重试')
      isConnected = session.isConnected
      if (messages.rows.length > 0) void messages.refreshLatest()
      else await messages.loadLatest()
    } else {
      logger.warning(`聊天详情初始化降级继续: ${about}, reason=missing_im_config`)
      messages.hasMoreHistory = false
    }
    await people
    if (!chat.isAlive) return
    void chat.skills.loadIfNeeded()
    markRead()
    this.#isComplete = isConnected && peer.isInfoKnown
    this.errorMessage = ''
    chat.setIdle()
    const { hasMoreHistory, rows } = messages
    logger.info(`聊天详情初始化成功: ${about}, messageCount=${rows.length}, hasMoreHistory=${hasMoreHistory}`)
  }

  #fail(traceId: string, error: unknown): void {
    const { chat, messages } = this.parts
    logger.error(`聊天详情初始化失败: traceId=${traceId} targetUserId=${chat.targetUserId}`, { error })
    this.errorMessage = resolveErrorMessage(error, '加载聊天详情失败')
    if (messages.rows.length > 0) {
      chat.setIdle()
      AppToast.show(this.errorMessage)
    } else chat.setError(9999, this.errorMessage)
  }
}
