import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import type { Clock } from '../../platform/clock/clock'
import { ImUnreadRefreshCoordinator } from './im_unread_refresh_coordinator'
import type { ImUserEngine } from './im_user_engine'

/** How many messages the signed-in user has yet to read. */
export class ImUnreadCounters {
  /** In all conversations. */
  @reactive accessor total = 0
  /** In those of the message tab, muted ones included. */
  @reactive accessor chat = 0
  readonly #coordinator: ImUnreadRefreshCoordinator

  constructor(
    private readonly engine: ImUserEngine,
    clock: Clock,
  ) {
    this.#coordinator = new ImUnreadRefreshCoordinator(clock)
  }

  refresh(): Promise<void> {
    return this.#coordinator.refreshNow(this.#read)
  }

  schedule(): void {
    this.#coordinator.schedule(this.#read)
  }

  /** Nobody is signed in any more. */
  reset(): void {
    this.#coordinator.cancelPending()
    this.#write(0, 0)
  }

  close(): void {
    this.#coordinator.dispose()
  }

  readonly #read = async (): Promise<void> => {
    const attempt = this.#coordinator.reads.begin()
    if (!this.engine.isReady) {
      this.#write(0, 0)
      return
    }
    const { gateway } = this.engine
    const total = await count('IM 刷新总未读数失败', () => gateway.getTotalUnreadCount())
    if (!attempt.isCurrent) return
    const chat = await count('IM 刷新聊天 Tab 未读数失败', () => gateway.getUnreadCountByConversationTypes())
    if (attempt.isCurrent) this.#write(total, chat)
  }

  /** What is unknown stays as it was. */
  #write(total = this.total, chat = this.chat): void {
    this.total = total
    this.chat = chat
  }
}

/** Undefined when it failed. */
async function count(failure: string, read: () => Promise<number>): Promise<number | undefined> {
  try {
    return await read()
  } catch (error) {
    logger.error(failure, { error })
    return undefined
  }
}
