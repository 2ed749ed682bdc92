import { logger } from '../../lib_base/log/x_log'
import { buildImConversationKey } from '../../model/im/im_conversation_identity'
import type { Clock } from '../../platform/clock/clock'
import { chatTypes, type ImConversation } from '../../platform/im/im_conversation'
import { conversationLogKey } from '../../service/im/im_engine_calls'
import type { ImUserEngine } from './im_user_engine'

const pageSize = 50

/** The message tab's conversations. The record that a caller hands in is kept in step with each change. */
export class ImConversations {
  constructor(
    private readonly engine: ImUserEngine,
    private readonly clock: Clock,
    private readonly refreshUnread: () => Promise<void>,
    private readonly notifyChanged: () => void,
  ) {}

  /** All conversations; none while there is no engine. */
  async fetch(): Promise<readonly ImConversation[]> {
    if (!this.engine.isReady) {
      logger.info(`IM 会话列表拉取跳过: SDK 未创建 types=[${chatTypes.join(', ')}]`)
      return []
    }
    const found = new Map<string, ImConversation>()
    let startTime = 0
    do {
      const page = await this.engine.gateway.getConversations(startTime)
      const before = found.size
      for (const conversation of page.filter((each) => chatTypes.includes(each.conversationType))) {
        // One whose last message got an earlier time meanwhile stands on a later page, too.
        const key = buildImConversationKey(conversation.conversationType, conversation.targetId)
        if (!found.has(key)) found.set(key, conversation)
      }
      const isLast = page.length < pageSize || found.size === before
      startTime = isLast ? 0 : Math.min(...page.map(({ operationTime = 0 }) => operationTime))
    } while (startTime > 0)
    return [...found.values()]
  }

  async remove(conversation: ImConversation): Promise<void> {
    await this.engine.gateway.removeConversation(conversation)
    await this.refreshUnread()
    this.notifyChanged()
  }

  async setMuted(conversation: ImConversation, muted: boolean): Promise<void> {
    await this.engine.gateway.changeConversationNotificationLevel(conversation, muted)
    conversation.notificationLevel = muted ? 'blocked' : 'none'
    this.notifyChanged()
  }

  async setPinned(conversation: ImConversation, pinned: boolean): Promise<void> {
    await this.engine.gateway.changeConversationTopStatus(conversation, pinned)
    conversation.top = pinned
    this.notifyChanged()
  }

  markRead(conversation: ImConversation): Promise<void> {
    return this.clearUnread(conversation, conversation.lastMessage?.sentTime ?? this.clock.now())
  }

  /** Everything up to the time is read, here and on the user's other devices. Never fails. */
  async clearUnread(conversation: ImConversation, timestamp: number): Promise<void> {
    const about = `${conversationLogKey(conversation)} timestamp=${timestamp}`
    const attempt = async (failure: string, run: () => Promise<void>) => {
      try {
        await run()
        return true
      } catch (error) {
        logger.error(`${failure}: ${about}`, { error })
        return false
      }
    }
    const isCleared = await attempt('IM 清除会话未读失败', () =>
      this.engine.gateway.clearUnreadCount(conversation, timestamp),
    )
    const isSynced = await attempt('IM 同步会话已读失败', () =>
      this.engine.gateway.syncConversationReadStatus(conversation, timestamp),
    )
    if (!isCleared && !isSynced) return
    conversation.unreadCount = 0
    await this.refreshUnread()
    this.notifyChanged()
  }

  async getDraft(conversation: ImConversation): Promise<string> {
    const draft = await this.engine.gateway.getDraftMessage(conversation)
    conversation.draft = draft
    return draft
  }

  async saveDraft(conversation: ImConversation, draft: string): Promise<void> {
    await this.engine.gateway.saveDraftMessage(conversation, draft)
    conversation.draft = draft
    this.notifyChanged()
  }

  async clearDraft(conversation: ImConversation): Promise<void> {
    await this.engine.gateway.clearDraftMessage(conversation)
    conversation.draft = ''
    this.notifyChanged()
  }
}
