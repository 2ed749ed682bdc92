import { logger } from '../log/x_log'
import { reactive } from './reactive'

/**
 * How a load ended: with a page after which there is more, with the last page, with an error, refused because there is
 * nothing to load or a load is running, or overtaken by a newer one (its page or its error was dropped).
 */
export type RefreshResult = 'success' | 'noMore' | 'fail' | 'refused' | 'stale'

/** Refreshes a list or loads more of it, and says how that ended. */
export type RefreshWork = () => Promise<RefreshResult>

/**
 * The state of a list that can be pulled to refresh and that loads more at its end. The list's view starts the work;
 * what the work gives, such as the outcome of a `PagedList`, decides what the list shows then. Work that throws has
 * failed.
 */
export class RefreshController {
  @reactive accessor header: 'idle' | 'running' = 'idle'
  @reactive accessor footer: 'idle' | 'running' | 'noMore' | 'fail' | 'refused' = 'idle'

  /** A refresh that succeeds starts the list anew, so an end or a failure of the old one no longer counts. */
  async refresh(work: RefreshWork): Promise<void> {
    if (this.header === 'running') return
    this.header = 'running'
    const result = await outcomeOf(work)
    this.header = 'idle'
    if (result === 'noMore') this.footer = 'noMore'
    else if (result === 'success') this.resetFooter()
  }

  async load(work: RefreshWork): Promise<void> {
    if (this.footer === 'running') return
    this.footer = 'running'
    const result = await outcomeOf(work)
    // A refresh may have started the list anew meanwhile.
    if (this.footer !== 'running') return
    const isOver = result === 'noMore' || result === 'fail' || result === 'refused'
    this.footer = isOver ? result : 'idle'
  }

  resetFooter(): void {
    this.footer = 'idle'
  }
}

async function outcomeOf(work: RefreshWork): Promise<RefreshResult> {
  try {
    return await work()
  } catch (error) {
    logger.error('列表加载失败', { error })
    return 'fail'
  }
}
