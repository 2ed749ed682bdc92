import type { PagedList } from './paged_list'
import { reactive } from './reactive'

/** Lists side by side, one of which shows. Each is loaded when it is first looked at. */
export class ListTabs<Tab extends string, Item> {
  @reactive accessor current: Tab
  readonly lists: Readonly<Record<Tab, PagedList<Item>>>

  constructor(initial: Tab, lists: Readonly<Record<Tab, PagedList<Item>>>) {
    this.current = initial
    this.lists = lists
  }

  get list(): PagedList<Item> {
    return this.lists[this.current]
  }

  readonly select = (tab: Tab): Promise<void> => {
    this.current = tab
    return this.list.loadIfNeeded()
  }
}
