import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../lib_base/widgets/basic/toast_error'
import type { ImSessionManager } from '../../manager/im/im_session_manager'
import type { ImConversationItemVm } from '../../model/im/im_view_models'
import type { ConversationRows } from './conversation_rows'

interface Action {
  readonly name: string
  /** For the log. */
  readonly next?: string
  readonly run: () => Promise<void>
  /** What the list shows once it is done. */
  readonly apply: () => void
  readonly done: string
  readonly failed: string
}

/** What the user does with a conversation from the list. None fails: the user reads how it went. */
export class ConversationActions {
  constructor(
    private readonly session: ImSessionManager,
    private readonly rows: ConversationRows,
  ) {}

  togglePinned(item: ImConversationItemVm): Promise<void> {
    const next = !item.isPinned
    return this.#act(item, {
      name: '切换置顶',
      next: ` nextPinned=${next}`,
      run: () => this.session.setConversationPinned(item.conversation, next),
      apply: () => this.rows.change(item.id, { top: next }),
      done: next ? '已置顶会话' : '已取消置顶',
      failed: '设置置顶失败，请稍后重试',
    })
  }

  toggleMuted(item: ImConversationItemVm): Promise<void> {
    const next = !item.isMuted
    return this.#act(item, {
      name: '切换免打扰',
      next: ` nextMuted=${next}`,
      run: () => this.session.setConversationMuted(item.conversation, next),
      apply: () => this.rows.change(item.id, { notificationLevel: next ? 'blocked' : 'none' }),
      done: next ? '已开启消息免打扰' : '已关闭消息免打扰',
      failed: '设置消息免打扰失败，请稍后重试',
    })
  }

  /** The conversation's messages stay, and the next one brings it back. */
  delete(item: ImConversationItemVm): Promise<void> {
    return this.#act(item, {
      name: '删除',
      run: () => this.session.removeConversation(item.conversation),
      apply: () => this.rows.remove(item.id),
      done: '已删除会话',
      failed: '删除会话失败，请稍后重试',
    })
  }

  async #act({ id, targetUserId }: ImConversationItemVm, action: Action): Promise<void> {
    const { name, next = '', run, apply, done, failed } = action
    const about = `conversationKey=${id} targetUserId=${targetUserId}`
    logger.info(`会话列表${name}开始: ${about}${next}`)
    try {
      await run()
      apply()
      logger.info(`会话列表${name}成功: conversationKey=${id}${next}`)
      AppToast.show(done)
    } catch (error) {
      logger.error(`会话列表${name}失败: ${about}`, { error })
      toastError(error, failed)
    }
  }
}
