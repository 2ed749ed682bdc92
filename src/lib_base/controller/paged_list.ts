import { batch } from '@preact/signals'
import { logger } from '../log/x_log'
import { resolveErrorMessage } from '../net/exception_handle'
import { type Attempt, Attempts } from '../util/attempts'
import { toastError } from '../widgets/basic/toast_error'
import { reactive } from './reactive'
import { RefreshController, type RefreshResult } from './refresh_controller'
import type { ViewState, ViewStateError } from './view_state'

/** What the back end gives for one request. `next` is asked for next; without it the data has ended. */
export interface LoadedPage<Item, Next> {
  readonly items: readonly Item[]
  readonly next?: Next
}

/** A first page that nothing shows yet, a first page behind the rows that are there, or one of the next. */
type Kind = 'first' | 'refresh' | 'more'

const names: Readonly<Record<Kind, string>> = { first: '初始加载', refresh: '刷新', more: '加载更多' }

interface ListFailure {
  /** Which load it was. When the first one fails, the error stands in place of the rows; otherwise they stay. */
  readonly at: Kind
  /** For the user. */
  readonly message: string
  readonly error: unknown
}

export interface PagedListOptions<Item> {
  /** What an item is known by. One that comes again is left out. */
  readonly idOf?: (item: Item) => unknown
  /** What the user reads when an error has no words of its own. */
  readonly fallback?: string | Readonly<Record<Kind, string>>
  /** In place of the log line, and of the toast that tells why a refresh or a next page failed. */
  readonly onFail?: (failure: ListFailure) => void
  /** How the log calls the list, and what else stands in its lines. */
  readonly name?: string
  readonly about?: () => string
  readonly refreshController?: RefreshController
}

/** The number of the next page, for a back end that tells how many records there are. */
export const pageAfter = (
  {
    page,
    total,
    noMore = false,
  }: { readonly page: number; readonly total: number; readonly noMore?: boolean },
  held: number,
): number | undefined => (noMore || held >= total ? undefined : page + 1)

/** An answer that doesn't tell its page reads as the first: then the page that was just asked for would come again. */
const nextAfter = <Next>(asked: Next | undefined, next: Next | undefined): Next | undefined =>
  typeof asked === 'number' && typeof next === 'number' && next <= asked ? ((asked + 1) as Next) : next

/**
 * A list that comes page by page, by number or by cursor, with all that its page shows of that. `load` gets undefined
 * for the first page, and how many items the list has before this one. Only the newest first page counts, and the pages
 * that follow it. A failure leaves the rows as they are now, and the same page can be tried again.
 *
 *   readonly records = new PagedList(
 *     this,
 *     async (page = 1, held) => {
 *       const answer = await service.list(page)
 *       return { items: answer.records, next: pageAfter(answer, held + answer.records.length) }
 *     },
 *     { name: '钻石记录', fallback: '收支记录加载失败' },
 *   )
 *
 *   getPageStateView(logic.records, () => <CommonEasyRefresh controller={logic.records.refreshController} …
 */
export class PagedList<Item, Next = number> {
  @reactive private accessor rows: readonly Item[] = []
  @reactive accessor state: ViewState = 'busy'
  @reactive accessor viewStateError: ViewStateError | undefined
  /** Why the last load failed; '' when it didn't. */
  @reactive accessor errorMessage = ''
  @reactive accessor isRefreshing = false
  @reactive accessor isLoadingMore = false
  @reactive accessor hasMore = true
  readonly refreshController: RefreshController
  readonly #options: PagedListOptions<Item>
  readonly #owner: { readonly isAlive: boolean }
  readonly #attempts: Attempts
  readonly #load: (next: Next | undefined, held: number) => Promise<LoadedPage<Item, Next>>
  #next: Next | undefined
  #hasLoaded = false
  /** The first page that is on its way, also one that nobody wants any more. */
  #first: Attempt | undefined
  #reloadPending = false

  constructor(
    owner: { readonly isAlive: boolean },
    load: (next: Next | undefined, held: number) => Promise<LoadedPage<Item, Next>>,
    options: PagedListOptions<Item> = {},
  ) {
    this.#owner = owner
    this.#attempts = new Attempts(owner)
    this.#load = load
    this.#options = options
    this.refreshController = options.refreshController ?? new RefreshController()
  }

  get items(): readonly Item[] {
    return this.rows
  }

  /** Rows that change by themselves, as after a like, are put in here. */
  set items(items: readonly Item[]) {
    batch(() => {
      this.rows = items
      if (this.hasAnswer) this.state = items.length > 0 ? 'idle' : 'empty'
    })
  }

  /** The list shows what the back end has said. */
  get hasAnswer(): boolean {
    return this.state === 'idle' || this.state === 'empty'
  }

  get isLoading(): boolean {
    return this.isRefreshing || this.isLoadingMore
  }

  /** For a list that comes into view: loads it unless it is there or on its way. */
  readonly loadIfNeeded = async (): Promise<void> => {
    if (!this.#hasLoaded && !this.#first?.isCurrent) await this.load()
  }

  /** Loads the first page, with the loading view until it is there; after the one that is on its way, if one is. */
  readonly load = async (): Promise<RefreshResult> => {
    if (this.#first) {
      this.#reloadPending = true
      return 'refused'
    }
    this.state = 'busy'
    return this.#run('first', undefined)
  }

  /** What pulling the list down does. While something loads, it does nothing. */
  readonly refresh = async (): Promise<RefreshResult> => (this.isLoading ? 'refused' : this.reload())

  /** Loads the first page in the place of all others, behind the answer that shows. What still runs counts no more. */
  readonly reload = (): Promise<RefreshResult> => {
    if (!this.hasAnswer) this.state = 'busy'
    return this.#run('refresh', undefined)
  }

  readonly loadMore = async (): Promise<RefreshResult> => {
    if (this.isLoading) return 'refused'
    if (!this.hasMore) return 'noMore'
    return this.#run(this.#next === undefined ? 'first' : 'more', this.#next)
  }

  /** Takes a first page that came with another answer. What still runs counts no more. */
  put(page: LoadedPage<Item, Next>): void {
    this.#attempts.cancel()
    this.#take('first', page)
  }

  /** Empties the list, for one that shows something else from now on. */
  clear(): void {
    this.#attempts.cancel()
    this.#hasLoaded = false
    batch(() => {
      this.state = 'busy'
      this.errorMessage = ''
      this.#settle([], undefined, true)
    })
  }

  async #run(kind: Kind, next: Next | undefined): Promise<RefreshResult> {
    const attempt = this.#attempts.begin()
    if (kind !== 'more') this.#first = attempt
    batch(() => {
      this.isRefreshing = kind !== 'more'
      this.isLoadingMore = kind === 'more'
      this.errorMessage = ''
    })
    logger.info(this.#line(kind, '开始'))
    const result = await this.#outcomeOf(kind, next, attempt)
    if (this.#first === attempt) {
      this.#first = undefined
      if (this.#reloadPending && this.#owner.isAlive) {
        this.#reloadPending = false
        return this.load()
      }
    }
    return result
  }

  async #outcomeOf(kind: Kind, next: Next | undefined, attempt: Attempt): Promise<RefreshResult> {
    try {
      const page = await this.#load(next, kind === 'more' ? this.items.length : 0)
      if (attempt.isCurrent) return this.#take(kind, { ...page, next: nextAfter(next, page.next) })
    } catch (error) {
      if (attempt.isCurrent) return this.#fail(kind, error)
    }
    logger.info(this.#line(kind, '结果已丢弃'))
    return 'stale'
  }

  #take(kind: Kind, { items, next }: LoadedPage<Item, Next>): RefreshResult {
    const hasMore = next !== undefined
    const before = kind === 'more' ? this.items : []
    this.#hasLoaded = true
    batch(() => {
      this.#settle([...before, ...this.#newIn(items, before)], next, hasMore)
      this.state = this.items.length > 0 ? 'idle' : 'empty'
      if (kind !== 'more') this.refreshController.footer = hasMore ? 'idle' : 'noMore'
    })
    logger.info(this.#line(kind, '成功'))
    return hasMore ? 'success' : 'noMore'
  }

  #newIn(items: readonly Item[], before: readonly Item[]): readonly Item[] {
    const { idOf } = this.#options
    if (!idOf) return items
    const known = new Set(before.map(idOf))
    return items.filter((item) => !known.has(idOf(item)) && known.add(idOf(item)))
  }

  #fail(kind: Kind, error: unknown): RefreshResult {
    const { fallback = '加载失败，请稍后重试', onFail } = this.#options
    const words = typeof fallback === 'string' ? fallback : fallback[kind]
    const message = resolveErrorMessage(error, words)
    const at = this.items.length > 0 ? kind : 'first'
    batch(() => {
      this.#settle(this.items, this.#next, this.hasMore)
      this.errorMessage = message
      this.state = at === 'first' ? 'error' : 'idle'
      this.viewStateError = at === 'first' ? { code: 9999, message } : undefined
    })
    if (at === 'first') this.#hasLoaded = false
    if (onFail) {
      onFail({ at, message, error })
      return 'fail'
    }
    logger.error(this.#line(kind, '失败'), { error })
    if (at !== 'first') toastError(error, words)
    return 'fail'
  }

  #line(kind: Kind, how: string): string {
    const { name = '列表', about } = this.#options
    const facts = [about?.(), `count=${this.items.length}`, `hasMore=${this.hasMore}`].filter(Boolean)
    return `${name}${names[kind]}${how}: ${facts.join(' ')}`
  }

  #settle(items: readonly Item[], next: Next | undefined, hasMore: boolean): void {
    this.rows = items
    this.#next = next
    this.hasMore = hasMore
    this.isRefreshing = false
    this.isLoadingMore = false
  }
}
