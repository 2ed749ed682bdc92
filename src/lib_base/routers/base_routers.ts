import type { PageEntry } from './page_entry'

const notFound: PageEntry = {
  name: '/notFoundPage',
  load: async () => (await import('../page/not_found_page')).notFoundPage,
}

/** Every named page that the navigator knows: the base's own first, then the app's. */
export class BaseRouters {
  static readonly getPages: PageEntry[] = [notFound]

  /** A name that nobody registered opens the page that says so. */
  static find(name: string): PageEntry {
    return BaseRouters.getPages.find((entry) => entry.name === name) ?? notFound
  }
}
