import { batch } from '@preact/signals'
import { Attempts } from '../util/attempts'
import { reactive } from './reactive'

/** What the back end gives for one request. `next` is asked for next; without it the data has ended. */
export interface LoadedPage<Item, Next> {
  readonly items: readonly Item[]
  readonly next?: Next
}

/**
 * How a load ended: with a page after which there is more, with the last page, refused because there is nothing to
 * load or a load is running, or overtaken by a newer refresh (its page or its error was dropped).
 */
export type PageLoad = 'success' | 'noMore' | 'refused' | 'stale'

/**
 * A list that comes page by page, by number or by cursor. `load` gets undefined for the first page. What it throws
 * reaches the caller of `refresh` or `loadMore`; the list stays as it was, and the same page can be tried again.
 *
 *   readonly records = new PagedList(this, async (page = 1) => {
 *     const { items, total } = await service.list(page)
 *     return { items, next: page * 20 < total ? page + 1 : undefined }
 *   })
 */
export class PagedList<Item, Next = number> {
  @reactive accessor items: readonly Item[] = []
  @reactive accessor isRefreshing = false
  @reactive accessor isLoadingMore = false
  @reactive accessor hasMore = true
  readonly #attempts: Attempts
  readonly #load: (next: Next | undefined) => Promise<LoadedPage<Item, Next>>
  #next: Next | undefined

  constructor(
    owner: { readonly isAlive: boolean },
    load: (next: Next | undefined) => Promise<LoadedPage<Item, Next>>,
  ) {
    this.#attempts = new Attempts(owner)
    this.#load = load
  }

  get isLoading(): boolean {
    return this.isRefreshing || this.isLoadingMore
  }

  /** Loads the first page in the place of all others. A load that is still running counts no more. */
  refresh(): Promise<PageLoad> {
    return this.#run(undefined)
  }

  async loadMore(): Promise<PageLoad> {
    if (this.isLoading) return 'refused'
    if (!this.hasMore) return 'noMore'
    return this.#run(this.#next)
  }

  /** Empties the list, for one that now shows something else. */
  clear(): void {
    this.#attempts.cancel()
    this.#settle([], undefined, true)
  }

  async #run(next: Next | undefined): Promise<PageLoad> {
    const attempt = this.#attempts.begin()
    const isFirst = next === undefined
    batch(() => {
      this.isRefreshing = isFirst
      this.isLoadingMore = !isFirst
    })
    try {
      const page = await this.#load(next)
      if (!attempt.isCurrent) return 'stale'
      this.#settle(isFirst ? page.items : [...this.items, ...page.items], page.next, page.next !== undefined)
      return this.hasMore ? 'success' : 'noMore'
    } catch (error) {
      if (!attempt.isCurrent) return 'stale'
      this.#settle(this.items, this.#next, this.hasMore)
      throw error
    }
  }

  #settle(items: readonly Item[], next: Next | undefined, hasMore: boolean): void {
    batch(() => {
      this.items = items
      this.#next = next
      this.hasMore = hasMore
      this.isRefreshing = false
      this.isLoadingMore = false
    })
  }
}
