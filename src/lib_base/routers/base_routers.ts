import type { PageEntry } from './page_entry'

const webView: PageEntry = {
  name: '/webViewPage',
  load: async () => (await import('../page/web_view/web_view_page')).webViewPage,
}

const notFound: PageEntry = {
  name: '/notFoundPage',
  load: async () => (await import('../page/not_found_page')).notFoundPage,
}

/** Every named page that the navigator knows: the base's own first, then the app's. */
export class BaseRouters {
  static readonly getPages: PageEntry[] = [webView, notFound]

  /** A name that nobody registered opens the page that says so. */
  static find(name: string): PageEntry {
    return BaseRouters.getPages.find((entry) => entry.name === name) ?? notFound
  }
}
