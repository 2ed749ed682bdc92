import type { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import type { ImProfileStore } from '../../service/im/im_profile_store'
import type { ConversationRows } from './conversation_rows'

const rowHeight = 90
/** What stands above the rows, at most. */
const topHeight = 198
const rowsAhead = 6
/** A list on the move passes many whom nobody wants to see. */
const pauseMs = 100

/** Finds out who the people are whose rows can be seen. */
export class ConversationProfiles {
  #range = ''
  #first = 0
  #isWaiting = false

  constructor(
    private readonly owner: Lifetime,
    private readonly rows: ConversationRows,
    private readonly store: Pick<ImProfileStore, 'getCachedProfiles' | 'prefetchProfiles'>,
  ) {}

  /** The list stands at this offset, in a window of this height. */
  follow(scrollTop: number, height: number): void {
    if (height <= 0) return
    this.#first = Math.max(0, Math.floor((scrollTop - topHeight) / rowHeight))
    if (this.#isWaiting) return
    this.#isWaiting = true
    this.owner.after(pauseMs, () => {
      this.#isWaiting = false
      void this.load(this.#first, this.#first + Math.ceil(height / rowHeight) + rowsAhead)
    })
  }

  /** The list is another: what was loaded may not be in it. */
  forget(): void {
    this.#range = ''
  }

  /** Never fails. */
  async load(start: number, end: number): Promise<void> {
    const { items } = this.rows
    const ids = items.slice(Math.min(start, items.length - 1), end).map((row) => row.targetUserId)
    const range = `${start} ${end}`
    if (ids.length === 0 || range === this.#range) return
    this.#range = range
    this.introduceKnown(ids)
    logger.info(`会话列表: 资料预取开始: userCount=${ids.length}`)
    try {
      const profiles = await this.store.prefetchProfiles(ids)
      if (this.owner.isAlive) this.rows.introduce(profiles)
      logger.info(`会话列表: 资料预取完成: userCount=${ids.length}`)
    } catch (error) {
      logger.error(`会话列表: 资料预取失败: userCount=${ids.length}`, { error })
    }
  }

  introduceKnown(ids: readonly string[]): void {
    this.rows.introduce(this.store.getCachedProfiles(ids))
  }
}
